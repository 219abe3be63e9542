using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Whoever has won a duel while its cloud was away may play at another one meanwhile. As soon as the first one is back it hears of his last
/// moves, before his opponent can say that he is silent.
/// </summary>
public sealed partial class DuelSettlement
{
    /// <summary>So long clouds know how a duel has ended.</summary>
    private static readonly TimeSpan LongestMemory = TimeSpan.FromDays(28);

    private bool IsRemembered(UnsentMoves won) => (_clock.GetUtcNow().UtcDateTime - won.WonAt).Duration() < LongestMemory;

    /// <summary>Only its own cloud holds the duel. At any other one it keeps neither the next one nor a life from the player.</summary>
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
        // The cloud here may be the same one under another address, and has settled it then.
        await LeftMatches;
        if (Player.UnsentMoves is not { Cloud: { } name } won
                || name == OnlineOptions.Current.Cloud
                || !IsRemembered(won)
                || OwnCloud.OpenFormer(name) is not { } cloud)
            return;
        DuelResult? result;
        while ((result = await FindResultElsewhere(cloud, won)) == null && !_hasEnded) await Task.Delay(Pause, _clock);
        // To say farewell may take a moment.
        await Task.Run(((IDisposable)cloud).Dispose);
        if (result == null || _hasEnded) return;
        Log.Info($"[DuelSettlement] {won.MatchId} has ended at {name}: {(result.IsVoid ? "void" : result.Winner == PlayerId ? "won" : "lost")}");
        // He may have won another one since.
        if (Player.UnsentMoves?.MatchId == won.MatchId) Player.UnsentMoves = null;
        if (result.IsVoid) ReturnBoosts(won.MatchId);
        // The trophies stand in that cloud's book.
        if (result.Winner == PlayerId) Stakes.PayWin(result.Of(PlayerId).Total);
        SaveGame.ScheduleSave();
    }

    /// <returns>Null while the cloud is away. One that does not decide, or knows the player as somebody else, has had its chance.</returns>
    private async Task<DuelResult?> FindResultElsewhere(ICloud cloud, UnsentMoves won)
    {
        try
        {
            await cloud.Account.SignInAnonymously();
            await Send(cloud, won);
            var match = await ReadMatch(cloud, won.MatchId);
            if (DuelDocument.ReadResult(match) == null) match = await LeaveSeat(cloud, match);
            // Else it would be settled again when he comes back there.
            await ForgetMatch(cloud, won.MatchId);
            return DuelDocument.ReadResult(match) ?? DuelResult.Void;
        }
        catch (Exception exception) when (exception is FormatException or CloudException { Code: CloudError.PermissionDenied or CloudError.Unauthenticated })
        {
            Log.Warning($"[DuelSettlement] The duel that was won elsewhere is none: {exception.Message}");
            return DuelResult.Void;
        }
        catch (CloudException)
        {
            return null;
        }
    }
}
