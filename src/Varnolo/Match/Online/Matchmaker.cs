using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>A player who is looking for an opponent.</summary>
/// <param name="Level">The cloud ignores it.</param>
/// <param name="Boosts">The boosts that the player brings, under the names used in matches.</param>
/// <param name="Rules">The rules of the board that the player uses. Only players with the same rules are paired.</param>
internal sealed record MatchSeeker(string PlayerId, int Level, IReadOnlyList<string> Boosts, int Rules = DuelTerms.CurrentRules);

/// <summary>
/// Puts the player into the queue and waits until the cloud has created a match. It
/// only writes the player's own entry. The cloud decides who plays whom and who starts.
/// </summary>
internal static class Matchmaker
{
    /// <summary>Why a friend's room can't be joined, as named in tracking events.</summary>
    public const string InvalidCode = "invalid_code", NoConnection = "no_connection";

    /// <summary>
    /// Why players with different rules can't play together: this game is older, the friend's game is older, or they use different boards.
    /// </summary>
    public const string OutdatedGame = "outdated_game", OutdatedFriend = "outdated_friend", OtherBoard = "other_board";

    /// <summary>How long to keep trying to read a new match, in which the opponent is already waiting.</summary>
    private static readonly TimeSpan MatchReadTimeout = TimeSpan.FromSeconds(30);

    private const string Cancelled = "Matchmaking cancelled";

    /// <exception cref="OperationCanceledException">The search was cancelled before anybody was found, and the queue entry has been removed.</exception>
    public static async Task<MatchConfig> FindStranger(IDocumentStore store, MatchSeeker seeker, CancellationToken cancellation)
    {
        await CleanupAndJoinQueue(store, seeker, roomId: "", cancellation);
        return await WaitForMatch(store, seeker.PlayerId, cancellation);
    }

    /// <summary>Waits for a friend in the player's own room, which the cloud opened when it issued the room code.</summary>
    /// <param name="isOpenAgain">
    /// Whether the room was reopened because a friend didn't join the match. The cloud may already have created the match with the next friend.
    /// </param>
    public static async Task<MatchConfig> WaitForFriend(
        IDocumentStore store, string playerId, CancellationToken cancellation, bool isOpenAgain = false)
    {
        // Remove the last match, or it would be mistaken for the one with the friend. If this fails, the search fails too.
        if (!isOpenAgain) await store.Write([DocumentWrite.Delete(Invitations.GetPath(playerId))], cancellation);
        return await WaitForMatch(store, playerId, cancellation);
    }

    /// <summary>Enters a friend's room, and waits until the cloud has created the match.</summary>
    /// <param name="onAnswer">Called when the player has entered the room (null), or with the reason why they can't.</param>
    /// <exception cref="OperationCanceledException">The player can't enter the room, or has cancelled.</exception>
    public static async Task<MatchConfig> JoinFriend(
        IDocumentStore store, MatchSeeker seeker, string roomId, Action<string?>? onAnswer, CancellationToken cancellation)
    {
        var refusal = await EnterRoom(store, seeker, roomId, cancellation);
        onAnswer?.Invoke(refusal);
        if (refusal != null) throw new OperationCanceledException(Cancelled, cancellation);
        return await WaitForMatch(store, seeker.PlayerId, cancellation);
    }

    /// <summary>Asks the last opponent for a rematch, and waits until they have asked for one too.</summary>
    public static async Task<MatchConfig> FindRematch(IDocumentStore store, MatchSeeker seeker, string lastMatchId, CancellationToken cancellation)
    {
        // Both players find each other under the ID of their last match.
        await CleanupAndJoinQueue(store, seeker, roomId: lastMatchId, cancellation);
        return await WaitForMatch(store, seeker.PlayerId, cancellation);
    }

    /// <summary>Voids a match unless both players have joined it.</summary>
    /// <returns>Whether the match is now void.</returns>
    public static async Task<bool> TryVoidMatch(ICloudFunctions functions, string playerId, string matchId, VoidReason reason)
    {
        var request = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.QueuePlayerId] = playerId,
            ["matchId"] = matchId,
            ["isLeaving"] = reason != VoidReason.OpponentMissing,
            ["isUnseen"] = reason == VoidReason.LeavingUnseen,
        };
        return await functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.VoidMatch, request)
            is IReadOnlyDictionary<string, object?> answer
            && answer.GetValueOrDefault("isVoid") is true;
    }

    /// <summary>
    /// Removes the player from the queue. This needs a transaction: otherwise, an opponent could be
    /// paired with the player and leave again in the meantime, which would reopen the player's room.
    /// </summary>
    /// <returns>
    /// The match that the cloud created before the player left the queue, or null. Its opponent must not be left waiting.
    /// </returns>
    public static Task<string?> LeaveQueue(IDocumentStore store, string playerId) => store.RunTransaction(async transaction =>
    {
        var invitation = await transaction.Read(Invitations.GetPath(playerId));
        transaction.Write(DocumentWrite.Delete(QueueEntry.GetPath(playerId)));
        return Invitations.ReadMatchId(invitation);
    });

    public static async Task<MatchConfig> GetMatchConfig(IDocumentStore store, string matchId)
    {
        var document = await store.Read(DuelDocument.GetPath(matchId));
        if (!document.Exists) throw new InvalidOperationException($"Match document for game with ID {matchId} not found!");
        if (!document.TryGet<string>(FirestoreConstants.StartingPlayerIdFieldName, out var startingPlayer)
                || !document.TryGet<string>(FirestoreConstants.PlayerId1FieldName, out var player1)
                || !document.TryGet<string>(FirestoreConstants.PlayerId2FieldName, out var player2))
            throw new InvalidOperationException($"The match document with id {matchId} was malformed");
        return new() { StartingPlayerId = startingPlayer, Player1Id = player1, Player2Id = player2, MatchId = matchId };
    }

    /// <summary>
    /// Joins the queue and removes the player's old match in a single write, so that the old match is never picked
    /// up. With two writes, a player who joined an old room in between would be mistaken for the new opponent.
    /// </summary>
    /// <param name="roomId">Empty for a search among strangers.</param>
    public static async Task CleanupAndJoinQueue(IDocumentStore store, MatchSeeker seeker, string roomId, CancellationToken cancellation)
    {
        cancellation.ThrowIfCancellationRequested();
        await store.Write(
        [
            DocumentWrite.Delete(Invitations.GetPath(seeker.PlayerId)),
            DocumentWrite.Set(QueueEntry.GetPath(seeker.PlayerId), CreateEntry(seeker, roomId)),
        ]);
    }

    /// <returns>Null if the player has entered the room. Otherwise why they can't.</returns>
    private static async Task<string?> EnterRoom(IDocumentStore store, MatchSeeker seeker, string roomId, CancellationToken cancellation)
    {
        try
        {
            var rooms = await store.Find(new DocumentQuery(QueueEntry.Collection).Where(MatchQueue.RoomCode, Comparison.Equal, roomId), cancellation);
            if (rooms is not [var room]) return InvalidCode;
            if (FindDifference(seeker.Rules, QueueEntry.ReadRules(room)) is { } difference) return difference;
            await CleanupAndJoinQueue(store, seeker, roomId, cancellation);
            return null;
        }
        catch (CloudException exception)
        {
            // If the room isn't found, another player has joined it in the meantime.
            return exception.Code == CloudError.NotFound ? InvalidCode : NoConnection;
        }
    }

    /// <summary>
    /// Compares two versions of the rules. One board uses positive numbers and the other negative ones; newer versions are further from 0.
    /// </summary>
    private static string? FindDifference(int ownRules, int friendRules)
    {
        if (ownRules == friendRules) return null;
        if (Math.Sign(ownRules) != Math.Sign(friendRules)) return OtherBoard;
        // Not every int has an absolute value, and the friend's number comes from the cloud.
        return Math.Abs((long)ownRules) < Math.Abs((long)friendRules) ? OutdatedGame : OutdatedFriend;
    }

    private static Dictionary<string, object?> CreateEntry(MatchSeeker seeker, string roomId)
    {
        var entry = new Dictionary<string, object?>
        {
            [QueueEntry.LevelField] = seeker.Level,
            [MatchQueue.RoomCode] = roomId,
            [QueueEntry.RulesField] = seeker.Rules,
        };
        if (seeker.Boosts.Count > 0) entry[QueueEntry.BoostsField] = seeker.Boosts;
        return entry;
    }

    private static async Task<MatchConfig> WaitForMatch(IDocumentStore store, string playerId, CancellationToken cancellation)
    {
        var found = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = store.Listen(Invitations.GetPath(playerId), invitation =>
        {
            if (Invitations.ReadMatchId(invitation) is { } matchId) found.TrySetResult(matchId);
        }, failure => found.TrySetException(failure));
        using var cancelling = cancellation.Register(() => found.TrySetCanceled(cancellation));
        try
        {
            var matchId = await found.Task;
            return await GameClock.Instance.RetryWhileUnavailable(MatchReadTimeout, () => GetMatchConfig(store, matchId));
        }
        catch (OperationCanceledException)
        {
            // The cloud may have created a match just before the search was cancelled.
            var lateMatchId = await LeaveQueue(store, playerId) ?? throw new OperationCanceledException(Cancelled, cancellation);
            return await GetMatchConfig(store, lateMatchId);
        }
    }
}
