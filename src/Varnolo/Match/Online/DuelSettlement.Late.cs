using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>
/// Settles matches late: those that an earlier run of the game left unfinished, and those whose result the cloud didn't announce in time.
/// </summary>
public sealed partial class DuelSettlement
{
    /// <summary>Completes when the last attempt to settle matches late has ended, even if the cloud was unavailable.</summary>
    public Task LateSettlement { get; private set; } = Task.CompletedTask;

    /// <summary>The duel that still has to be settled late. Null if there is none, or if a newer one has replaced it in the save.</summary>
    private string? UnsettledMatchId
    {
        get => field is { } matchId && Player.IsHeldDuel(matchId) ? matchId : null;
        set;
    }

    /// <summary>
    /// Settles a duel against a bot that ended just before the game was closed. Doesn't wait for the cloud, because the player's next duel would replace this one
    /// in the save. The cloud records it later, like every duel in <see cref="PlayerProfile.UnbookedDuels"/>.
    /// </summary>
    private void SettleEndedBotDuel()
    {
        if (Player.UnbookedDuels.Find(duel => Player.IsHeldDuel(duel.MatchId)) is not { } ended) return;
        var trophies = Stakes.PredictTrophies(ended.IsWon, ended.OpponentTrophies);
        Stakes.SettleLate(ended.MatchId, ended.IsWon, trophies.Total);
    }

    /// <summary>
    /// Settles an unfinished duel when the cloud is back, if the cloud was unavailable when the game started. The player's last moves
    /// are sent immediately, because the opponent may still be at the board, and their clock resumes at that moment.
    /// </summary>
    private async Task SettleWhenCloudReturns()
    {
        await LateSettlement;
        if (UnsettledMatchId is not { } matchId || !await SendMovesWhenCloudReturns(matchId)) return;
        await WaitWhileInGame();
        if (!_isDisposed) await RetrySettling();
    }

    /// <summary>Tries to send the last moves of a duel until the cloud is available.</summary>
    /// <returns>False if the game closes or the duel has been settled in another way, for example because the player has searched for the next one.</returns>
    private async Task<bool> SendMovesWhenCloudReturns(string matchId)
    {
        while (!_isDisposed && matchId == UnsettledMatchId)
        {
            await Task.Delay(Pause, _clock);
            if (_isDisposed) return false;
            if (await TrySendMoves(matchId)) return true;
        }
        return false;
    }

    /// <returns>False if the cloud is unavailable, or if the player isn't signed in yet.</returns>
    private async Task<bool> TrySendMoves(string matchId)
    {
        if (await Cloud.Check() != CloudStatus.Available) return false;
        try
        {
            await SavedMoves.Send(matchId, Matches);
            return true;
        }
        catch (CloudException exception) when (exception.Code is CloudError.Unavailable or CloudError.Unauthenticated)
        {
            return false;
        }
    }

    /// <summary>Tries again to settle the duels that could not be settled while the cloud was unavailable.</summary>
    private async Task RetrySettling()
    {
        await ReportBotDuels();
        var isAlreadySettling = !LateSettlement.IsCompleted;
        if (isAlreadySettling || UnsettledMatchId is not { } matchId) return;
        LateSettlement = LogIfCloudFails(async () =>
        {
            await SettleLate(matchId);
            UnsettledMatchId = null;
        });
        await LateSettlement;
    }

    /// <summary>Reports the duels against bots that the cloud has missed. The player then has the trophies that it has recorded.</summary>
    private async Task ReportBotDuels()
    {
        if (await BotDuels.ReportPending() is { } recorded) Player.SetTrophies(recorded.Total);
    }

    /// <summary>
    /// Called at startup. Settles the match that the save still holds, and the one that the cloud has recorded as the player's current match.
    /// </summary>
    private Task SettleEarlierMatches()
    {
        // Read both before waiting for the cloud, because the player may start their next match in the meantime.
        var matchInSave = Player.HeldDuel?.MatchId ?? "";
        var lastMatchHere = PvPManager.LastMatchHere;
        return LogIfCloudFails(async () =>
        {
            var matchInCloud = await Matches.FindCurrent() ?? "";
            string[] matchIds = [matchInCloud, matchInSave];
            foreach (var matchId in matchIds.Distinct().Where(static id => id != ""))
            {
                var isPlayedElsewhere = !WasPlayedHere(matchId) && await Matches.IsInProgress(matchId);
                if (isPlayedElsewhere) Stakes.KeepReserved(matchId);
                else await SettleLate(matchId);
            }
            UnsettledMatchId = null;
            // If the game crashed during or after a match with a friend, they may still be asking for a rematch.
            if (lastMatchHere != "") await Matches.DeclineRematch(lastMatchHere);
        });

        bool WasPlayedHere(string matchId) => matchId == lastMatchHere || SavedMoves.AreFrom(matchId);
    }

    private static async Task LogIfCloudFails(Func<Task> settle)
    {
        try
        {
            await settle();
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            Log.Warning($"[DuelSettlement] Could not check for an unfinished match: {exception.Message}");
        }
    }

    /// <summary>Leaves the match in the player's name if it's still open, and applies its result.</summary>
    private async Task SettleLate(string matchId)
    {
        if (!Player.IsSettledDuel(matchId))
        {
            await SavedMoves.Send(matchId, Matches);
            var match = await Matches.LeaveIfOpen(matchId);
            // If the player won this duel on the board, SettleOnceConfirmed is already waiting for the result and will apply it.
            var isAwaited = matchId == _awaitedMatchId;
            if (!isAwaited) await ApplyLate(match, matchId);
        }
        SavedMoves.Forget(matchId);
        await ForgetMatch(matchId);
    }

    /// <summary>Applies the result of a match that is settled late to the player's trophies, coins, lives and boosts.</summary>
    private async Task ApplyLate(CloudDocument match, string matchId)
    {
        var isHeld = Player.IsHeldDuel(matchId);
        // The cloud has no document for a duel against a bot.
        var isAgainstBot = isHeld && Player.HeldDuel is { MeetsPerson: false } && !match.Exists;
        if (isAgainstBot)
        {
            await SettleLateAgainstBot(matchId);
            return;
        }
        switch (DuelDocument.ReadResult(match))
        {
            case null:
                // The cloud hasn't decided the match yet, although the player has left it.
                break;
            case { IsVoid: true }:
                // This includes matches that don't exist: the players met on another cloud, or this one has lost their match.
                await ReturnStakes(matchId);
                break;
            case not null when DuelDocument.IsFriendMatch(match):
                // Nothing is at stake between friends.
                break;
            case { } result when isHeld:
                // The player has started no other duel since.
                Stakes.SettleLate(matchId, result.Winner == PlayerId, result.Of(PlayerId).Total);
                break;
            case { } result:
                // The save holds another duel by now, or none. The player may have started others since, for example against a bot
                // while the cloud was unavailable.
                await SettleUnheldDuel(matchId, result);
                break;
        }
    }

    /// <summary>Returns everything that a void duel has cost. Until now, it may have counted as lost; see <see cref="OnlineStakes.LoseForNow"/>.</summary>
    private async Task ReturnStakes(string matchId)
    {
        ReturnBoosts(matchId);
        Stakes.ReleaseAndReturnLife(matchId);
        await UpdateTrophies();
    }

    /// <summary>Pays for a duel that the save no longer holds, unless that has been done, and updates the player's trophies.</summary>
    private async Task SettleUnheldDuel(string matchId, DuelResult result)
    {
        // The save keeps a won duel's last moves until the duel is paid out. A cloud restored from a backup may list one that was paid out long ago.
        var isUnpaid = SavedMoves.AreFrom(matchId);
        if (isUnpaid) PayUnheldDuel(matchId, result);
        // The player's trophies have changed since, so use the cloud's current number instead of the one in the result.
        await UpdateTrophies();
    }

    /// <summary>Updates the player's trophies from the cloud, after reporting the duels against bots that it has missed.</summary>
    private async Task UpdateTrophies()
    {
        await ReportBotDuels();
        await UseRecordedTrophies();
    }

    /// <summary>Settles a duel against a bot, which the cloud doesn't know about. The player has lost it by leaving.</summary>
    private async Task SettleLateAgainstBot(string matchId)
    {
        var duel = new UnbookedDuel(matchId, IsWon: false, Player.Trophies);
        var trophies = await BotDuels.Report(duel) ?? Stakes.PredictTrophies(duel.IsWon, duel.OpponentTrophies);
        Stakes.SettleLate(matchId, duel.IsWon, trophies.Total);
    }
}
