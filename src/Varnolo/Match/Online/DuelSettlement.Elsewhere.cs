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
    /// <summary>How long clouds remember the result of a duel.</summary>
    private static readonly TimeSpan ResultLifetime = TimeSpan.FromDays(28);

    /// <summary>
    /// Whether the duel's cloud still has its result. If the date is far in the future, the clock was wrong, so the result counts as forgotten.
    /// </summary>
    private bool IsRemembered(UnsentMoves wonDuel) => (_clock.GetUtcNow().UtcDateTime - wonDuel.WonAt).Duration() < ResultLifetime;

    /// <summary>
    /// Keeps the won duel pending only while the player uses its cloud. On any other cloud, it doesn't
    /// block the next duel, and the player gets back the life that was reserved for it.
    /// </summary>
    private void UpdateHeldDuel()
    {
        if (Player.UnsentMoves is not { Cloud: { } cloud } wonDuel) return;
        if (cloud != OnlineOptions.Current.Cloud) Stakes.ReleaseLate(wonDuel.MatchId);
        else if (Player.HeldDuelId == "" && Player.LastDuelId != wonDuel.MatchId)
        {
            Player.HeldDuelId = wonDuel.MatchId;
            Player.HeldDuelMeetsPerson = true;
        }
    }

    private async Task SettleElsewhere()
    {
        // The current cloud may be the duel's cloud under another address. In that case, it settles the duel itself.
        await LeftMatchesSettled;
        if (Player.UnsentMoves is not { Cloud: { } cloudName } wonDuel
                || cloudName == OnlineOptions.Current.Cloud
                || !IsRemembered(wonDuel)
                || OwnCloud.OpenFormer(cloudName) is not { } cloud)
            return;
        DuelResult? result;
        while ((result = await FindResultElsewhere(cloud, wonDuel)) == null && !_isDisposed) await Task.Delay(Pause, _clock);
        // Dispose the cloud on a worker thread, because closing the connection may take a moment.
        await Task.Run(((IDisposable)cloud).Dispose);
        if (result == null || _isDisposed) return;
        Log.Info($"[DuelSettlement] {wonDuel.MatchId} ended on {cloudName}: {(result.IsVoid ? "void" : result.Winner == PlayerId ? "won" : "lost")}");
        // The player may have won another duel since.
        if (Player.UnsentMoves?.MatchId == wonDuel.MatchId) Player.UnsentMoves = null;
        if (result.IsVoid) ReturnBoosts(wonDuel.MatchId);
        // Only pay the coins here: the other cloud keeps its own trophy count.
        if (result.Winner == PlayerId) Stakes.PayWin(result.Of(PlayerId).Total);
        SaveGame.ScheduleSave();
    }

    /// <returns>Null while the cloud is unavailable. Void if the cloud has no result or knows the player under another ID.</returns>
    private async Task<DuelResult?> FindResultElsewhere(ICloud cloud, UnsentMoves wonDuel)
    {
        try
        {
            await cloud.Account.SignInAnonymously();
            await Send(cloud, wonDuel);
            var match = await ReadMatch(cloud, wonDuel.MatchId);
            if (DuelDocument.ReadResult(match) == null) match = await LeaveOpenMatch(cloud, match);
            // Remove the player's link to the match. Otherwise, it would be settled again when they return to that cloud.
            await ForgetMatch(cloud, wonDuel.MatchId);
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
