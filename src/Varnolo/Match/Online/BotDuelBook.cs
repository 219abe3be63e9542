using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>Tells the cloud of duels against bots, which no referee has seen. What it cannot hear of now waits in the save.</summary>
internal sealed class BotDuelBook(ICloud cloud, CharacterManager characters, ISaveGame saveGame, TimeProvider clock)
{
    /// <summary>So long the results wait for the cloud.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    private readonly SemaphoreSlim _booking = new(1);

    private List<UnbookedDuel> Unbooked => characters.Player.UnbookedDuels;

    /// <returns>How many trophies the player has in the cloud's book; null while that is away, or has yet to begin.</returns>
    public async Task<int?> FindTotal()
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

    /// <summary>Tells the cloud how a duel against a bot has ended, after those of which it has not heard yet.</summary>
    /// <returns>What it has booked for this one; null where the player has to reckon himself.</returns>
    public async Task<(int Change, int Total)?> Book(UnbookedDuel duel)
    {
        if (!Unbooked.Contains(duel))
        {
            duel = duel with { Cloud = OnlineOptions.Current.Cloud, Trophies = characters.Player.Trophies };
            Unbooked.Add(duel);
        }
        saveGame.ScheduleSave();
        return await BookLate(duel);
    }

    /// <param name="last">Of this one the answer shall tell.</param>
    /// <returns>What the cloud has booked for the last one; null if there was none, or it does not answer.</returns>
    public async Task<(int Change, int Total)?> BookLate(UnbookedDuel? last = null)
    {
        // The cloud knows again only the last one that it has booked.
        await _booking.WaitAsync();
        try
        {
            await FollowAddress();
            (int Change, int Total)? booked = null;
            while (Unbooked.Find(BelongsHere) is { } duel)
            {
                booked = await Tell(duel);
                Unbooked.Remove(duel);
                saveGame.ScheduleSave();
            }
            // Somebody else may have told of it while this one waited.
            return booked == null && last != null && !Unbooked.Contains(last) ? await Tell(last) : booked;
        }
        catch (Exception exception) when (exception is CloudException or TimeoutException)
        {
            Log.Warning($"[BotDuelBook] The cloud has not booked the duel: {exception.Message}");
            // Its book will begin with what the player has after them.
            if (exception is CloudException { Code: CloudError.NotFound }) Unbooked.RemoveAll(BelongsHere);
            return null;
        }
        finally
        {
            _booking.Release();
        }

        async Task<(int, int)?> Tell(UnbookedDuel duel)
        {
            var request = new Dictionary<string, object?>
            {
                [FirebaseFunctionParameterConstants.QueuePlayerId] = characters.Player.PlayerId, ["matchId"] = duel.MatchId, ["isWon"] = duel.IsWon,
                ["opponentTrophies"] = duel.OpponentTrophies,
            };
            return await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.SettleBotDuel, request)
                        .WaitAsync(Patience, clock) is IReadOnlyDictionary<string, object?> answer
                    && answer.GetValueOrDefault("change") is long change
                    && answer.GetValueOrDefault("trophies") is long total
                ? ((int)Math.Clamp(change, -DuelDocument.MostTrophies, DuelDocument.MostTrophies), (int)Math.Clamp(total, 0, DuelDocument.MostTrophies))
                : null;
        }
    }

    /// <summary>
    /// The cloud that has yet to hear of them may have another address by now. One whose book stands where the player was before them is the same,
    /// while a new one has begun with what he had after them.
    /// </summary>
    private async Task FollowAddress()
    {
        var first = Unbooked.Where(static duel => !BelongsHere(duel)).DistinctBy(static duel => duel.Cloud).ToArray();
        if (first.Length == 0 || await FindTotal().WaitAsync(Patience, clock) is not { } total) return;
        var moved = first.Where(duel => duel.Trophies == total).Select(static duel => duel.Cloud).ToArray();
        for (var i = 0; i < Unbooked.Count; i++)
            if (moved.Contains(Unbooked[i].Cloud)) Unbooked[i] = Unbooked[i] with { Cloud = OnlineOptions.Current.Cloud };
    }

    private static bool BelongsHere(UnbookedDuel duel) => duel.Cloud == null || duel.Cloud == OnlineOptions.Current.Cloud;
}
