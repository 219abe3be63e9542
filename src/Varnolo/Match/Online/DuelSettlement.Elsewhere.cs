using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Settles duels that were won just before their cloud became unavailable, even if the player has switched to another cloud since. As soon as the duel's
/// cloud is back, it receives the player's last moves, before the opponent can report the player as silent.
/// </summary>
public sealed partial class DuelSettlement
{
    /// <summary>
    /// Holds a duel whose win is unconfirmed, but only while the player uses its cloud. On any other cloud, it doesn't
    /// block the next duel, and the player gets back the life that was reserved for it.
    /// </summary>
    private void HoldUnconfirmedWin()
    {
        if (SavedMoves.UnconfirmedWin is not { } win) return;
        if (SavedMoves.IsElsewhere(win)) Stakes.ReleaseAndReturnLife(win.MatchId);
        // The player may have returned to the duel's cloud. Don't replace another duel that they have begun since.
        else if (Player.HeldDuel == null && !Player.IsSettledDuel(win.MatchId)) Player.HeldDuel = new(win.MatchId, MeetsPerson: true);
    }

    /// <summary>Waits for another cloud's result of a duel that the player has won there, and settles it.</summary>
    private async Task SettleWinElsewhere()
    {
        // The current cloud may be the duel's cloud under another address. In that case, it settles the duel itself.
        await LateSettlement;
        if (SavedMoves.UnconfirmedWin is not { } win || !SavedMoves.IsElsewhere(win) || !SavedMoves.CanStillBeConfirmed(win)) return;
        if (OwnCloud.OpenFormer(win.Cloud!) is not { } cloud) return;
        var result = await WaitForResult(win, cloud);
        // Dispose the cloud on a worker thread, because closing the connection may take a moment.
        await Task.Run(((IDisposable)cloud).Dispose);
        if (result == null || _isDisposed) return;
        var outcome = result switch
        {
            { IsVoid: true } => "void",
            _ when result.Winner == PlayerId => "won",
            _ => "lost",
        };
        Log.Info($"[DuelSettlement] {win.MatchId} ended on {win.Cloud}: {outcome}");
        PayUnheldDuel(win.MatchId, result);
    }

    /// <summary>Tries again until the cloud is available. Returns null only if the game ends before that.</summary>
    private async Task<DuelResult?> WaitForResult(UnsentMoves win, ICloud cloud)
    {
        var result = await FindResult(win, cloud);
        while (result == null && !_isDisposed)
        {
            await Task.Delay(Pause, _clock);
            result = await FindResult(win, cloud);
        }
        return result;
    }

    /// <returns>Null while the cloud is unavailable. Void if the cloud has no result or knows the player under another ID.</returns>
    private async Task<DuelResult?> FindResult(UnsentMoves win, ICloud cloud)
    {
        var matches = new PlayerMatches(cloud, PlayerId);
        try
        {
            await cloud.Account.SignInAnonymously();
            await matches.Send(win);
            var match = await matches.LeaveIfOpen(win.MatchId);
            // Otherwise, the match would be settled again when the player returns to that cloud.
            await matches.Forget(win.MatchId);
            return DuelDocument.ReadResult(match) ?? DuelResult.Void;
        }
        catch (Exception exception) when (exception is FormatException or CloudException { Code: CloudError.PermissionDenied or CloudError.Unauthenticated })
        {
            Log.Warning($"[DuelSettlement] Treating the duel won on another server as void: {exception.Message}");
            return DuelResult.Void;
        }
        catch (CloudException)
        {
            return null;
        }
    }
}
