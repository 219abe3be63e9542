using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online.Queue;

/// <summary>A match as it is stored in the player's own document.</summary>
/// <param name="SlotDesign">The number of stones in each slot, from this player's perspective.</param>
internal sealed record MatchConfig(string? StartingPlayerId, string? MatchId, string? OpponentId, int[]? SlotDesign);

/// <summary>A simple interface to the game's matchmaking queue, for callers that only need to know when a match is found.</summary>
internal static class PvPMatchmaker
{
    // The fields of the player's document, and those of the match in it.
    private const string MatchField = FirestoreConstants.PlayerActiveMatchDocumentName;
    private const string CreationTimeField = "createdAt", StartingPlayerField = "startingPlayerId", SlotDesignField = "slotDesign";

    private static readonly TimeSpan MaxMatchAge = TimeSpan.FromSeconds(10);

    /// <summary>Observes the player's document during a search.</summary>
    private static IDisposable? _subscription;

    /// <summary>Adds the player to the queue, and waits until the server writes a match into the player's document.</summary>
    public static async Task StartMatchmaking(ICloud cloud, string playerId, int playerLevel, Action<MatchConfig> onMatchFound, TimeProvider? clock = null)
    {
        var player = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = playerId,
            [FirebaseFunctionParameterConstants.QueueLevel] = playerLevel,
        };
        await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.EnqueuePlayer, player);
        // Only one search can wait for a match, so this ends the previous one. The player stays in the queue.
        StopMatchmaking();
        Log.Info($"Matchmaking listener started for player: {playerId}");
        _subscription = cloud.Documents.Listen(Invitations.GetPath(playerId), document =>
        {
            var match = FindNewMatch(document, clock ?? GameClock.Instance);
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

    /// <summary>Returns the match in a player's document. Returns null if there is none, or if it is left over from an earlier search.</summary>
    private static MatchConfig? FindNewMatch(CloudDocument document, TimeProvider clock)
    {
        if (!document.TryGet<IReadOnlyDictionary<string, object?>>(MatchField, out var fields)) return null;
        if (fields.GetValueOrDefault(CreationTimeField) is not Timestamp created) return null;
        var age = clock.GetUtcNow().UtcDateTime - created.ToDateTime();
        if (age < MaxMatchAge) return Read(fields);
        Log.Info("Stale match ignored");
        return null;
    }

    /// <summary>Returns the match, or null if one of its fields is missing.</summary>
    private static MatchConfig? Read(IReadOnlyDictionary<string, object?> fields)
    {
        if (!fields.TryGetValue(StartingPlayerField, out var startingPlayerId)) return null;
        if (!fields.TryGetValue(FirestoreConstants.MatchDocumentIdFieldName, out var matchId)) return null;
        if (!fields.TryGetValue(FirestoreConstants.MatchDocumentOpponentIdFieldName, out var opponentId)) return null;
        if (!fields.TryGetValue(SlotDesignField, out var slots)) return null;
        int[]? slotDesign = slots is IReadOnlyList<object?> stoneCounts ? [.. stoneCounts.Select(Convert.ToInt32)] : null;
        return new MatchConfig(startingPlayerId as string, matchId as string, opponentId as string, slotDesign);
    }
}
