using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>
/// Reports duels against bots to the cloud, since no referee has seen them. Results that can't be reported yet are kept in the save.
/// </summary>
internal sealed class BotDuelReporter(ICloud cloud, CharacterManager characters, ISaveGame saveGame, TimeProvider clock)
{
    /// <summary>How long the results page waits for the cloud.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(4);

    private readonly SemaphoreSlim _reportLock = new(1);

    private List<UnbookedDuel> Unbooked => characters.Player.UnbookedDuels;

    /// <returns>
    /// The number of trophies that the cloud has recorded for the player, or null if it is unavailable or has no record yet.
    /// </returns>
    public async Task<int?> FindRecordedTrophies()
    {
        try
        {
            return (await MultiplayerProfileHelpers.GetUserMultiplayerProfile(cloud.Documents, characters.Player.PlayerId)).Trophies;
        }
        catch (Exception exception) when (exception is CloudException or InvalidOperationException)
        {
            return null;
        }
    }

    /// <summary>Reports the result of a duel against a bot to the cloud. Earlier duels that are still unreported are sent first.</summary>
    /// <returns>What the cloud has recorded for this duel, or null if the caller has to calculate it.</returns>
    public async Task<(int Change, int Total)?> Report(UnbookedDuel duel)
    {
        if (!Unbooked.Contains(duel))
        {
            duel = duel with { Cloud = OnlineOptions.Current.Cloud, Trophies = characters.Player.Trophies };
            Unbooked.Add(duel);
        }
        saveGame.ScheduleSave();
        return await ReportPending(duel);
    }

    /// <summary>Sends all results that the cloud hasn't received yet.</summary>
    /// <param name="newDuel">The player's last duel, if it has just ended.</param>
    /// <returns>What the cloud has recorded for the last duel, or null if there was none to report or the cloud doesn't respond.</returns>
    public async Task<(int Change, int Total)?> ReportPending(UnbookedDuel? newDuel = null)
    {
        // Send one report at a time: the cloud only detects duplicates of the last duel it recorded.
        await _reportLock.WaitAsync();
        try
        {
            await ReassignDuelsOfMovedCloud();
            var lastResult = await SendUnbooked();
            if (lastResult != null || newDuel == null || Unbooked.Contains(newDuel)) return lastResult;
            // Another call may have reported the new duel while this one was waiting. Send it again to get its result: the cloud only repeats its answer.
            return await Send(newDuel);
        }
        catch (Exception exception) when (exception is CloudException or TimeoutException)
        {
            Log.Warning($"[BotDuelReporter] Could not report the duel to the cloud: {exception.Message}");
            // The cloud has no record of the player yet. The new record will start with the trophies after these duels, so don't report them.
            if (exception is CloudException { Code: CloudError.NotFound }) Unbooked.RemoveAll(IsForCurrentCloud);
            return null;
        }
        finally
        {
            _reportLock.Release();
        }
    }

    /// <summary>Sends the results in the order in which the duels were played.</summary>
    /// <returns>What the cloud has recorded for the last of them, or null if there were none.</returns>
    private async Task<(int Change, int Total)?> SendUnbooked()
    {
        (int Change, int Total)? lastResult = null;
        while (Unbooked.Find(IsForCurrentCloud) is { } duel)
        {
            lastResult = await Send(duel);
            Unbooked.Remove(duel);
            saveGame.ScheduleSave();
        }
        return lastResult;
    }

    /// <returns>What the cloud has recorded for the duel, or null if its answer is invalid.</returns>
    private async Task<(int Change, int Total)?> Send(UnbookedDuel duel)
    {
        var request = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = characters.Player.PlayerId,
            ["matchId"] = duel.MatchId,
            ["isWon"] = duel.IsWon,
            ["opponentTrophies"] = duel.OpponentTrophies,
        };
        var answer = await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.SettleBotDuel, request)
            .WaitAsync(Timeout, clock) as IReadOnlyDictionary<string, object?>;
        if (answer?.GetValueOrDefault("change") is not long change || answer.GetValueOrDefault("trophies") is not long total) return null;
        return ((int)Math.Clamp(change, -DuelDocument.MaxTrophies, DuelDocument.MaxTrophies), (int)Math.Clamp(total, 0, DuelDocument.MaxTrophies));
    }

    /// <summary>Assigns unreported duels to the current cloud if they were played on it while it had another address.</summary>
    private async Task ReassignDuelsOfMovedCloud()
    {
        var firstOfEachCloud = Unbooked.Where(static duel => !IsForCurrentCloud(duel)).DistinctBy(static duel => duel.Cloud).ToArray();
        if (firstOfEachCloud.Length == 0) return;
        var recordedTrophies = await FindRecordedTrophies().WaitAsync(Timeout, clock);
        if (recordedTrophies == null) return;
        // The cloud of these duels doesn't know about them, so it still has the player's trophies from before the first one. Any other cloud has started with
        // the trophies that the player had after the duels.
        var firstOfMovedClouds = firstOfEachCloud.Where(firstDuel => firstDuel.Trophies == recordedTrophies);
        var movedClouds = firstOfMovedClouds.Select(static duel => duel.Cloud).ToArray();
        for (var i = 0; i < Unbooked.Count; i++)
            if (movedClouds.Contains(Unbooked[i].Cloud)) Unbooked[i] = Unbooked[i] with { Cloud = OnlineOptions.Current.Cloud };
    }

    private static bool IsForCurrentCloud(UnbookedDuel duel) => duel.Cloud == null || duel.Cloud == OnlineOptions.Current.Cloud;
}
