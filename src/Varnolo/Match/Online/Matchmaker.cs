using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>What the cloud tells a player who waits: with whom he plays, and in which match.</summary>
internal readonly record struct MatchInstance(string? LocalPlayerId, string? OpponentPlayerId, string? MatchId, bool IsBotMatch = false);

/// <summary>
/// Puts the player into the queue and waits until the cloud has made a match. It only writes the own entry; who plays
/// whom, and who begins, is the cloud's business.
/// </summary>
internal static class Matchmaker
{
    /// <summary>Why a friend's room cannot be entered, as reports call it.</summary>
    public const string InvalidCode = "invalid_code", NoConnection = "no_connection";

    /// <summary>The two play by different rules: this game is older, the friend's is, or they are on different boards.</summary>
    public const string OutdatedGame = "outdated_game", OutdatedFriend = "outdated_friend", OtherBoard = "other_board";

    /// <summary>The other one sits there already.</summary>
    private static readonly TimeSpan PatienceForMatch = TimeSpan.FromSeconds(30);

    private const string Cancelled = "Matchmaking cancelled";

    /// <param name="boosts">What the player brings, as matches call it.</param>
    /// <param name="rules">Those of the board that he plays on. Only players with the same ones meet.</param>
    /// <exception cref="OperationCanceledException">Nobody came in time, and the entry is taken back.</exception>
    public static async Task<MatchConfig> FindMatch(
        IDocumentStore store, string playerId, int playerLevel, CancellationToken cancellation, IReadOnlyList<string>? boosts = null,
        int rules = DuelTerms.CurrentRules)
    {
        await CleanupAndJoinQueue(store, playerId, playerLevel, "", boosts, cancellation, rules);
        return await WaitForMatch(store, playerId, cancellation);
    }

    /// <summary>Waits in the player's own room; the cloud puts him there when it gives him the code.</summary>
    /// <param name="isOpenAgain">A friend was there, but has not come to the match. The next one may have been faster than this.</param>
    public static async Task<MatchConfig> CreatePwFMatch(
        IDocumentStore store, string playerId, CancellationToken cancellation, bool isOpenAgain = false)
    {
        // Without this there is no search: the last match would be taken for the one with the friend.
        if (!isOpenAgain) await store.Write([DocumentWrite.Delete(PointerOf(playerId))], cancellation);
        return await WaitForMatch(store, playerId, cancellation);
    }

    /// <param name="roomFull">Told when there is not exactly one such room.</param>
    /// <param name="joinComplete">Told whether the player is in, and if not, why.</param>
    public static async Task<MatchConfig> JoinPwFMatch(
        IDocumentStore store, string playerId, int playerLevel, string roomId, Action? roomFull, Action<bool, string?>? joinComplete,
        CancellationToken cancellation, IReadOnlyList<string>? boosts = null, int rules = DuelTerms.CurrentRules)
    {
        try
        {
            var rooms = await store.Find(
                new DocumentQuery(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName)).Where("room_code", Comparison.Equal, roomId), cancellation);
            if (rooms is not [var room]) throw Refuse(InvalidCode);
            if (FindDifference(rules, MatchQueue.ReadRules(room)) is { } difference) throw Refuse(difference);
            await CleanupAndJoinQueue(store, playerId, playerLevel, roomId, boosts, cancellation, rules);
        }
        catch (CloudException exception)
        {
            throw Refuse(exception.Code switch
            {
                // Somebody else was faster.
                CloudError.NotFound => InvalidCode,
                _ => NoConnection,
            });
        }
        joinComplete?.Invoke(true, null);
        return await WaitForMatch(store, playerId, cancellation);

        OperationCanceledException Refuse(string reason)
        {
            joinComplete?.Invoke(false, reason);
            if (reason == InvalidCode) roomFull?.Invoke();
            return new(Cancelled, cancellation);
        }
    }

    /// <summary>Both who have just played ask for each other again; the first one waits.</summary>
    public static async Task<MatchConfig> FindRematch(
        IDocumentStore store, string playerId, int playerLevel, string lastMatchId, CancellationToken cancellation, IReadOnlyList<string>? boosts = null,
        int rules = DuelTerms.CurrentRules)
    {
        await CleanupAndJoinQueue(store, playerId, playerLevel, lastMatchId, boosts, cancellation, rules);
        return await WaitForMatch(store, playerId, cancellation);
    }

    /// <summary>Gives up a match to which not both have come.</summary>
    /// <param name="isLeaving">The player himself does not want it any more; else the other one must have had his time.</param>
    /// <param name="isUnseen">He has gone on to something else before he could hear that both had come.</param>
    /// <returns>False while the match stands.</returns>
    public static async Task<bool> TryVoidMatch(ICloudFunctions functions, string playerId, string matchId, bool isLeaving, bool isUnseen = false)
    {
        var request = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = playerId, ["matchId"] = matchId, ["isLeaving"] = isLeaving, ["isUnseen"] = isUnseen,
        };
        return await functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.VoidMatch, request)
            is IReadOnlyDictionary<string, object?> answer
            && answer.GetValueOrDefault("isVoid") is true;
    }

    /// <summary>Nobody can come and go again between the two, which would open a room anew.</summary>
    /// <returns>The match to which somebody has been sent in the meantime, who must not wait for nobody.</returns>
    public static Task<string?> LeaveQueue(IDocumentStore store, string playerId) => store.RunTransaction(async transaction =>
    {
        var isMet = TryReadMatchInstanceFromDocument(await transaction.Read(PointerOf(playerId)), out var match);
        transaction.Write(DocumentWrite.Delete(EntryOf(playerId)));
        return isMet ? match.MatchId : null;
    });

    public static async Task<MatchConfig> GetMatchConfig(IDocumentStore store, string matchId)
    {
        var document = await store.Read(CloudPath.Of(FirestoreConstants.ActiveGamesCollectionName, matchId));
        if (!document.Exists) throw new InvalidOperationException($"Match document for game with ID {matchId} not found!");
        return document.TryGet<string>(FirestoreConstants.StartingPlayerIdFieldName, out var starting)
            && document.TryGet<string>(FirestoreConstants.PlayerId1FieldName, out var player1)
            && document.TryGet<string>(FirestoreConstants.PlayerId2FieldName, out var player2)
            ? new() { StartingPlayerId = starting, Player1Id = player1, Player2Id = player2, MatchId = matchId }
            : throw new InvalidOperationException($"The match document with id {matchId} was malformed");
    }

    public static bool TryReadMatchInstanceFromDocument(CloudDocument document, out MatchInstance match)
    {
        var isRead = document.TryGet<string>($"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentIdFieldName}", out var id)
            & document.TryGet<string>(
                $"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentOpponentIdFieldName}", out var opponent);
        match = isRead ? new(null, opponent, id) : default;
        return isRead;
    }

    /// <summary>
    /// Forgets an old match as it asks for a new one, so that the old one is never picked up. Whoever came to an old room between the two
    /// would be taken for the new opponent.
    /// </summary>
    /// <param name="roomId">Empty for whoever else searches.</param>
    public static async Task CleanupAndJoinQueue(
        IDocumentStore store, string playerId, int playerLevel, string roomId, IReadOnlyList<string>? boosts, CancellationToken cancellation,
        int rules = DuelTerms.CurrentRules)
    {
        cancellation.ThrowIfCancellationRequested();
        await store.Write([DocumentWrite.Delete(PointerOf(playerId)), DocumentWrite.Set(EntryOf(playerId), CreateEntry(playerLevel, roomId, boosts, rules))]);
    }

    internal static CloudPath PointerOf(string playerId) => CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName, playerId);

    /// <summary>Each board counts its rules away from 0, to its own side.</summary>
    private static string? FindDifference(int own, int friends) =>
        own == friends ? null
        : Math.Sign(own) != Math.Sign(friends) ? OtherBoard
        : Math.Abs((long)own) < Math.Abs((long)friends) ? OutdatedGame
        : OutdatedFriend;

    private static CloudPath EntryOf(string playerId) => CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, playerId);

    private static Dictionary<string, object?> CreateEntry(int playerLevel, string roomId, IReadOnlyList<string>? boosts, int rules)
    {
        var entry = new Dictionary<string, object?> { ["level"] = playerLevel, ["room_code"] = roomId, ["rules"] = rules };
        if (boosts is { Count: > 0 }) entry["boosts"] = boosts;
        return entry;
    }

    private static async Task<MatchConfig> WaitForMatch(IDocumentStore store, string playerId, CancellationToken cancellation)
    {
        var found = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = store.Listen(PointerOf(playerId), document =>
        {
            if (TryReadMatchInstanceFromDocument(document, out var match)) found.TrySetResult(match.MatchId!);
        }, failure => found.TrySetException(failure));
        using var cancelling = cancellation.Register(() => found.TrySetCanceled(cancellation));
        try
        {
            var match = await found.Task;
            return await GameClock.Instance.Insist(PatienceForMatch, () => GetMatchConfig(store, match));
        }
        catch (OperationCanceledException)
        {
            return await LeaveQueue(store, playerId) is { } late
                ? await GetMatchConfig(store, late)
                : throw new OperationCanceledException(Cancelled, cancellation);
        }
    }
}
