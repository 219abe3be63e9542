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
        var player = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = playerId,
            [FirebaseFunctionParameterConstants.QueueLevel] = playerLevel,
        };
        await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.EnqueuePlayer, player);
        StopMatchmaking();
        Log.Info($"Matchmaking listener started for player: {playerId}");
        _subscription = cloud.Documents.Listen(Matchmaker.PointerOf(playerId), document =>
        {
            if (!document.TryGet<IReadOnlyDictionary<string, object?>>(FirestoreConstants.PlayerActiveMatchDocumentName, out var fields)) return;
            if (fields.GetValueOrDefault("createdAt") is not Timestamp created) return;
            var age = (clock ?? GameClock.Instance).GetUtcNow().UtcDateTime - created.ToDateTime();
            if (age >= MaxMatchAge)
            {
                Log.Info("Stale match ignored");
                return;
            }
            var match = Read(fields);
            if (match == null) return;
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

    /// <summary>Returns the match, or null if one of its fields is missing.</summary>
    private static MatchConfig? Read(IReadOnlyDictionary<string, object?> fields)
    {
        if (!fields.TryGetValue("startingPlayerId", out var startingPlayerId)) return null;
        if (!fields.TryGetValue(FirestoreConstants.MatchDocumentIdFieldName, out var matchId)) return null;
        if (!fields.TryGetValue(FirestoreConstants.MatchDocumentOpponentIdFieldName, out var opponentId)) return null;
        if (!fields.TryGetValue("slotDesign", out var slots)) return null;
        int[]? slotDesign = slots is IReadOnlyList<object?> stoneCounts ? [.. stoneCounts.Select(Convert.ToInt32)] : null;
        return new MatchConfig(startingPlayerId as string, matchId as string, opponentId as string, slotDesign);
    }
}
