using Varnolo.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Match.Online.Queue;

/// <summary>A match as it is stored in the player's own document.</summary>
/// <param name="SlotDesign">The number of stones in each slot, from this player's perspective.</param>
internal sealed record MatchConfig(string? StartingPlayerId, string? MatchId, string? OpponentId, int[]? SlotDesign);

/// <summary>A simple interface to the game's matchmaking queue, for callers that only need to know when a match is found.</summary>
internal static class PvPMatchmaker
{
    private static readonly TimeSpan MaxMatchAge = TimeSpan.FromSeconds(10);

    private static IDisposable? _subscription;

    public static async Task StartMatchmaking(ICloud cloud, string playerId, int playerLevel, Action<MatchConfig> onMatchFound, TimeProvider? clock = null)
    {
        await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.EnqueuePlayer, new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = playerId, [FirebaseFunctionParameterConstants.QueueLevel] = playerLevel,
        });
        StopMatchmaking();
        Log.Info($"Matchmaking listener started for player: {playerId}");
        _subscription = cloud.Documents.Listen(Matchmaker.PointerOf(playerId), document =>
        {
            if (!document.TryGet<IReadOnlyDictionary<string, object?>>(FirestoreConstants.PlayerActiveMatchDocumentName, out var map)
                    || map.GetValueOrDefault("createdAt") is not Timestamp created)
                return;
            if ((clock ?? GameClock.Instance).GetUtcNow().UtcDateTime - created.ToDateTime() >= MaxMatchAge)
            {
                Log.Info("Stale match ignored");
                return;
            }
            if (Read(map) is not { } match) return;
            onMatchFound(match);
            StopMatchmaking();
        });
    }

    public static void StopMatchmaking()
    {
        if (_subscription is not { } subscription) return;
        _subscription = null;
        subscription.Dispose();
        Log.Info("Matchmaking listener stopped.");
    }

    private static MatchConfig? Read(IReadOnlyDictionary<string, object?> map) =>
        map.TryGetValue("startingPlayerId", out var starting) && map.TryGetValue(FirestoreConstants.MatchDocumentIdFieldName, out var id)
        && map.TryGetValue(FirestoreConstants.MatchDocumentOpponentIdFieldName, out var opponent) && map.TryGetValue("slotDesign", out var slots)
            ? new(starting as string, id as string, opponent as string, slots is IReadOnlyList<object?> design ? [.. design.Select(Convert.ToInt32)] : null)
            : null;
}
