using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Lets a player who won a duel while its cloud was unavailable play on another cloud in the meantime. As soon
/// as the first one is back, it receives the player's last moves, before the opponent can report them as silent.
/// </summary>
public sealed partial class DuelSettlement
{
    /// <summary>How long clouds remember the result of a duel.</summary>
    private static readonly TimeSpan LongestMemory = TimeSpan.FromDays(28);

    private bool IsRemembered(UnsentMoves won) => (_clock.GetUtcNow().UtcDateTime - won.WonAt).Duration() < LongestMemory;

    /// <summary>
    /// Holds the won duel only on its own cloud. On any other one, it doesn't block the next duel, and the player gets its life back.
    /// </summary>
    private void FollowWonDuel()
    {
        if (Player.UnsentMoves is not { Cloud: { } cloud } won) return;
        if (cloud != OnlineOptions.Current.Cloud) Stakes.ReleaseLate(won.MatchId);
        else if (Player.HeldDuelId == "" && Player.LastDuelId != won.MatchId)
        {
            Player.HeldDuelId = won.MatchId;
            Player.HeldDuelMeetsPerson = true;
        }
    }

    private async Task SettleElsewhere()
    {
        // The current cloud may be the same one under another address. In that case it has now settled the duel.
        await LeftMatches;
        if (Player.UnsentMoves is not { Cloud: { } name } won
                || name == OnlineOptions.Current.Cloud
                || !IsRemembered(won)
                || OwnCloud.OpenFormer(name) is not { } cloud)
            return;
        DuelResult? result;
        while ((result = await FindResultElsewhere(cloud, won)) == null && !_hasEnded) await Task.Delay(Pause, _clock);
        // Closing the connection may take a moment.
        await Task.Run(((IDisposable)cloud).Dispose);
        if (result == null || _hasEnded) return;
        Log.Info($"[DuelSettlement] {won.MatchId} ended on {name}: {(result.IsVoid ? "void" : result.Winner == PlayerId ? "won" : "lost")}");
        // The player may have won another duel since.
        if (Player.UnsentMoves?.MatchId == won.MatchId) Player.UnsentMoves = null;
        if (result.IsVoid) ReturnBoosts(won.MatchId);
        // This pays the coins. The trophies are in the other cloud's record.
        if (result.Winner == PlayerId) Stakes.PayWin(result.Of(PlayerId).Total);
        SaveGame.ScheduleSave();
    }

    /// <returns>Null while the cloud is unavailable. Void if it doesn't decide the duel or knows the player under another ID.</returns>
    private async Task<DuelResult?> FindResultElsewhere(ICloud cloud, UnsentMoves won)
    {
        try
        {
            await cloud.Account.SignInAnonymously();
            await Send(cloud, won);
            var match = await ReadMatch(cloud, won.MatchId);
            if (DuelDocument.ReadResult(match) == null) match = await LeaveSeat(cloud, match);
            // Otherwise it would be settled again when the player returns to that cloud.
            await ForgetMatch(cloud, won.MatchId);
            return DuelDocument.ReadResult(match) ?? DuelResult.Void;
        }
        catch (Exception exception) when (exception is FormatException or CloudException { Code: CloudError.PermissionDenied or CloudError.Unauthenticated })
        {
            Log.Warning($"[DuelSettlement] The duel won on another server is invalid: {exception.Message}");
            return DuelResult.Void;
        }
        catch (CloudException)
        {
            return null;
        }
    }
}
