using Varnolo.Match.Older.Sync;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Parses a move. Returns false if the text is invalid.</summary>
public delegate bool MoveReader<TBoardMove>(string text, out TBoardMove move);

/// <summary>
/// Connects the older board to the opponent through the documents of a match. Each move is stored under the hash
/// of the board on which it was made, so the waiting player knows where the next move will appear.
/// </summary>
public sealed class NetworkInterface<TBoardMove>(IDocumentStore db, MoveReader<TBoardMove> read, TimeProvider? clock = null) : INetworkInterface<TBoardMove>
    where TBoardMove : IBoardMove<TBoardMove>
{
    private const string Player1Present = "player1Present", Player2Present = "player2Present";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly Queue<IStateDiff> _unsent = [];
    private IDisposable? _abortGameListener;
    private TaskCompletionSource<TBoardMove>? _nextMove;
    private Task _lastSend = Task.CompletedTask;
    private bool _hasLeft;

    /// <summary>How long to wait before repeating a request while the cloud is unavailable. If null, requests aren't repeated.</summary>
    public TimeSpan? RetryPause { get; init; }

    /// <summary>The player's moves to which the referee has not responded yet.</summary>
    public OlderMove[] Unsent => [.. _unsent.Select(static diff => new OlderMove(diff.GetRootHash(), diff.GetMoveJson()))];

    /// <summary>Reads a move that must already have been made. <see cref="GetNextMove"/> waits for one instead.</summary>
    public async Task<TBoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout)
    {
        CloudDocument? entry = null;
        while (entry == null)
        {
            try
            {
                entry = await db.Read(GetActionHistory(matchId).Child(rootStateHash)).WaitAsync(timeout, _clock);
            }
            catch (Exception exception) when (RetryPause is { } pause && IsUnavailable(exception))
            {
                // Keep trying while the cloud is unavailable. The move doesn't count as late in that time.
                await Task.Delay(pause, _clock);
            }
            catch (Exception exception) when (exception is TimeoutException or CloudException)
            {
                Log.Error($"[NetworkInterface] GetMoveDirectAsync has thrown an error ${exception.Message}");
                throw new CloudException(CloudError.Unavailable, "Could not confirm the move", exception);
            }
        }
        if (!entry.Exists) throw new MoveNotMadeException();
        return TryGetMoveFromDocumentSnapshot(entry, out var move) ? move : throw new CloudException(CloudError.Unavailable, "Could not read the move");
    }

    /// <summary>Sends moves one after another, because each is made on the board that results from the previous one.</summary>
    public Task SyncState(string matchId, IStateDiff diff) => _lastSend = SendAfter(_lastSend, matchId, diff);

    public async Task<TBoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken)
    {
        StopWaitingForNextMove();
        var next = new TaskCompletionSource<TBoardMove>(TaskCreationOptions.RunContinuationsAsynchronously);
        _nextMove = next;
        using var cancelling = cancellationToken.Register(() => next.TrySetCanceled(cancellationToken));
        using var listening = db.Listen(GetActionHistory(matchId).Child(rootStateHash), entry =>
        {
            if (TryGetMoveFromDocumentSnapshot(entry, out var move)) next.TrySetResult(move);
        });
        try
        {
            return await next.Task;
        }
        catch (OperationCanceledException)
        {
            throw new OperationCanceledException("Cancelled waiting for next move", cancellationToken);
        }
    }

    /// <summary>Removes the player's link to this match. If they have joined another one in the meantime, the link to that one stays.</summary>
    public Task CleanUpPlayerMatch(string activeMatchId, string playerId)
    {
        return RetryWhileUnavailable(() => db.RunTransaction(RemoveLink));

        async Task<bool> RemoveLink(IDocumentTransaction transaction)
        {
            var invitation = Invitations.GetPath(playerId);
            var isLinked = Invitations.ReadMatchId(await transaction.Read(invitation)) == activeMatchId;
            if (!isLinked) return true;
            var noMatch = new Dictionary<string, object?> { [FirestoreConstants.PlayerActiveMatchDocumentName] = null };
            transaction.Write(DocumentWrite.Update(invitation, noMatch));
            return true;
        }
    }

    public Task ConnectToMatch(string matchId, string playerId) =>
        RetryWhileUnavailable(() => _hasLeft ? Task.CompletedTask : SetPlayerPresent(matchId, playerId, isPresent: true));

    public Task AbortMatch(string matchId, string playerId)
    {
        StopWaitingForNextMove();
        _hasLeft = true;
        return RetryWhileUnavailable(() => SetPlayerPresent(matchId, playerId, isPresent: false));
    }

    /// <summary>Calls the callback when the opponent has left the match, but only once.</summary>
    public void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort)
    {
        UnsubscribeFromOpponentAbort();
        var hasNotified = false;
        _abortGameListener = db.Listen(GetMatchDocument(matchId), match =>
        {
            if (!match.TryGet<string>(FirestoreConstants.PlayerId1FieldName, out _))
                Log.Error("[NetworkInterface] Could not find 'player1' in match document");
            if (hasNotified || !HasOpponentAborted(match, localPlayerId)) return;
            hasNotified = true;
            onAbort();
        });
    }

    public void UnsubscribeFromOpponentAbort()
    {
        _abortGameListener?.Dispose();
        _abortGameListener = null;
    }

    private static bool IsUnavailable(Exception exception) => exception is TimeoutException or CloudException { Code: CloudError.Unavailable };

    private static CloudPath GetMatchDocument(string matchId) => DuelDocument.GetPath(matchId);

    private static CloudPath GetActionHistory(string matchId) => DuelDocument.GetRecordPath(matchId);

    private static CloudPath GetActionSubmissions(string matchId, string playerId) => GetMatchDocument(matchId).Child(playerId);

    /// <summary>Sends a move once the previous one has been sent or has failed.</summary>
    private async Task SendAfter(Task previousSend, string matchId, IStateDiff diff)
    {
        _unsent.Enqueue(diff);
        await previousSend.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        try
        {
            await Submit(matchId, diff);
        }
        catch (CloudException exception) when (exception.Code == CloudError.FailedPrecondition)
        {
            // The move is also refused if the player has just won because the opponent left. SubscribeToOpponentAbort handles that.
            var hasWon = await FindWinner(matchId) == diff.PlayerId;
            if (!hasWon) throw;
        }
        finally
        {
            _unsent.Dequeue();
        }
    }

    private Task Submit(string matchId, IStateDiff diff)
    {
        var hashBeforeMove = diff.GetRootHash();
        var submission = GetActionSubmissions(matchId, diff.PlayerId!).Child(hashBeforeMove);
        var fields = new Dictionary<string, object?>
        {
            [FirestoreConstants.MoveDataFieldName] = diff.GetMoveJson(),
            ["resultingStateHash"] = diff.GetResultingHash(),
            ["debugState"] = diff.GetResultingStateJson(),
        };
        return RetryWhileUnavailable(() => db.Set(submission, fields));
    }

    private async Task<string?> FindWinner(string matchId)
    {
        string? winner = null;
        await RetryWhileUnavailable(async () =>
        {
            var match = await db.Read(GetMatchDocument(matchId));
            match.TryGet(DuelDocument.Winner, out winner);
        });
        return winner;
    }

    private async Task RetryWhileUnavailable(Func<Task> request)
    {
        while (true)
        {
            try
            {
                await request();
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable && RetryPause is { } pause)
            {
                await Task.Delay(pause, _clock);
            }
        }
    }

    private async Task SetPlayerPresent(string matchId, string playerId, bool isPresent)
    {
        var match = await db.Read(GetMatchDocument(matchId));
        await db.Write([DuelDocument.CreatePresenceWrite(matchId, IsFirstPlayer(playerId, match), isPresent)]);
    }

    private static bool HasOpponentAborted(CloudDocument match, string localPlayerId)
    {
        var presenceField = IsFirstPlayer(localPlayerId, match) ? Player2Present : Player1Present;
        // If the match's document is missing, the opponent doesn't count as having left.
        var hasLeft = match.TryGet<bool>(presenceField, out var isPresent) && !isPresent;
        if (!hasLeft) return false;
        // Ignore an opponent who left after winning. Their last moves may not have been shown here yet.
        var hasOpponentWon = match.TryGet<string>(DuelDocument.Winner, out var winner) && winner != localPlayerId;
        return !hasOpponentWon;
    }

    private static bool IsFirstPlayer(string playerId, CloudDocument match) =>
        match.TryGet<string>(FirestoreConstants.PlayerId1FieldName, out var player1) && player1 == playerId;

    private bool TryGetMoveFromDocumentSnapshot(CloudDocument entry, out TBoardMove move)
    {
        move = default!;
        var isRecorded = entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out _);
        if (!isRecorded || !entry.TryGet<string>(FirestoreConstants.MoveDataFieldName, out var text)) return false;
        if (!read(text, out var parsedMove)) return false;
        // Use the time by this machine's clock. The referee's clock may differ from it.
        move = parsedMove.WithTimestamp(_clock.GetUtcNow().UtcDateTime);
        return true;
    }

    private void StopWaitingForNextMove()
    {
        _nextMove?.TrySetCanceled();
        _nextMove = null;
    }
}
