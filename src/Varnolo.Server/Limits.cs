using System.Diagnostics;
using Microsoft.AspNetCore.SignalR;
using Npgsql;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>The kinds of work in the database. Each has a queue of its own, in which busy players wait.</summary>
enum DatabaseWork
{
    Read,

    /// <summary>A short write.</summary>
    Move,

    /// <summary>A short write that changes the matchmaking queue. It has to wait for all searching players, and moves must not wait behind it.</summary>
    Search,

    /// <summary>A write that is longer than any move. It may hold its place while it waits for memory, and moves must not wait behind it.</summary>
    LongWrite,
}

/// <summary>
/// Limits what each player may request from the server. Games stay far below the limits, and a client that reaches them doesn't disturb other players.
/// A connection can carry any number of calls, and a short call may be expensive. So this class counts the calls, the data that they send, receive
/// and store, and the time that they take.
/// </summary>
/// <param name="hasOneWriter">Whether the database only executes one write at a time.</param>
sealed class Limits(bool hasOneWriter = false) : IHubFilter
{
    /// <summary>
    /// The limits for a single call: the number of writes, reads or conditions, the number of matchmaking writes and, except for writes, the length
    /// in characters.
    /// </summary>
    private const int MaxListLength = 10, MaxMatchmakingWrites = 2, MaxNonWriteLength = 16 * 1024;

    /// <summary>
    /// How many characters of requests may be parsed at a time. Each character may take up a hundred bytes of memory. Requests that are no longer than a
    /// move don't count.
    /// </summary>
    private const int MaxParsedCharacters = 2 * 1024 * 1024, MaxMoveLength = 1000;

    /// <summary>
    /// How many characters of long responses are written at a time. The data that the operator provides to all players may
    /// be as long as all level tables.
    /// </summary>
    private const int MaxAnswerCharacters = 6 * 1024 * 1024, MaxOperatorDataLength = MaxAnswerCharacters / 4;

    /// <summary>
    /// The maximum number of milliseconds that one request adds to the player's processing time, and to the time that determines their priority. Work that
    /// takes longer is mostly waiting.
    /// </summary>
    private const int MaxWorkTime = 50, MaxPriorityTime = 20;

    /// <summary>
    /// How many milliseconds are added for a request for data that the player may not access, because it
    /// delays the player whose data it is.
    /// </summary>
    private const int DeniedAccessPenalty = 100;

    /// <summary>Players who have used this fraction of their processing time count as busy. No game uses that much.</summary>
    private const double BusyShare = .03;

    private static readonly TimeSpan AnswerSpaceTimeout = TimeSpan.FromSeconds(2);

    private static readonly string SavesCollection = FirestoreConstants.UserSavesCollectionName.Trim('/');

    private readonly RateLimit
        _calls = new("requests", 200, TimeSpan.FromSeconds(10)),
        _writes = new("written documents", 1200, TimeSpan.FromMinutes(10)),
        _searches = new("searches", 30, TimeSpan.FromMinutes(1)),
        // Each search takes several writes: it is started, cancelled and deleted.
        _matchmakingWrites = new("searches", 100, TimeSpan.FromMinutes(1)),
        _roomCodes = new("room codes", 10, TimeSpan.FromMinutes(1));

    // Responses stay in memory until the game has received them, so limit how much work and data each player can request.
    private readonly RateLimit
        _workTime = new("processing time", 2000, TimeSpan.FromSeconds(10)),
        _traffic = new("data sent and received", 4 * 1024 * 1024, TimeSpan.FromSeconds(75)),
        _writtenCharacters = new("written data", 4 * 1024 * 1024, TimeSpan.FromSeconds(75));

    /// <summary>The processing time over a longer period. It only determines whose requests go first.</summary>
    private readonly RateLimit _longTermWorkTime = new("processing time", 100, TimeSpan.FromMinutes(1));

    /// <summary>
    /// Responses that games haven't received yet, and requests that are waiting, limited in characters. Games usually receive
    /// their responses within moments, but after an outage all of them may have something to save.
    /// </summary>
    private readonly MemoryLimit _unreceivedAnswers = new(8 * 1024 * 1024), _queuedRequests = new(32 * 1024 * 1024);

    private readonly KeyedLock<(string Account, bool IsWriting)> _turns = new();

    /// <summary>How many calls of one player may wait for their turn.</summary>
    private readonly ConcurrencyLimit<(string Account, bool IsWriting)> _queuedCalls = new(200);

    /// <summary>
    /// How many documents and collections one player may listen to, over any number of connections. Every change is sent to all
    /// of these listeners. A game needs ten.
    /// </summary>
    private readonly ConcurrencyLimit<string> _listeners = new(100);

    // After the server has started, or while the database is slow, all players may count as busy. Together, these semaphores admit fewer callers than there are
    // database connections, so that others can still get one.
    private readonly PrioritySemaphore
        _movers = new(hasOneWriter ? 1 : 12),
        _searchers = new(2),
        _writers = new(hasOneWriter ? 1 : 3),
        _readers = new(hasOneWriter ? 2 : 6);

    private readonly PrioritySemaphore _answerSpace = new(MaxAnswerCharacters), _parsingSpace = new(MaxParsedCharacters);

    /// <summary>Refuses a call if its connection has made too many or if an argument is missing.</summary>
    public ValueTask<object?> InvokeMethodAsync(HubInvocationContext context, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        try
        {
            _calls.Count(context.Context.ConnectionId);
            if (context.HubMethodArguments.Contains(null)) throw new CloudException(CloudError.InvalidArgument, "An argument of the request is missing");
        }
        catch (CloudException exception)
        {
            return ValueTask.FromResult<object?>(CloudWire.WriteFailure(exception));
        }
        return next(context);
    }

    /// <summary>Counts a call before its request is parsed. All connections of the player are counted together.</summary>
    /// <param name="length">The length of the request as text.</param>
    public void Count(string account, CloudRequest kind, int length)
    {
        _calls.Count(account);
        _traffic.Check(account);
        if (kind is CloudRequest.Write or CloudRequest.Call) _writtenCharacters.Check(account);
        _traffic.Use(account, length);
        if (length > MaxNonWriteLength && kind != CloudRequest.Write) throw new CloudException(CloudError.InvalidArgument, "The request is too large");
    }

    /// <summary>Counts a call after its request has been parsed.</summary>
    public void Count(string account, CloudRequest kind, IReadOnlyDictionary<string, object?> input)
    {
        if (input.Values.Any(static value => value is IReadOnlyList<object?> { Count: > MaxListLength }))
            throw new CloudException(CloudError.InvalidArgument, "A list in the request is too long");
        switch (kind)
        {
            case CloudRequest.Call:
                _searches.Count(account);
                break;
            case CloudRequest.Find or CloudRequest.Count when IsInCollection(input, FirestoreConstants.MatchQueueCollectionName):
                _roomCodes.Count(account);
                break;
            case CloudRequest.Write when input.GetValueOrDefault("writes") is IReadOnlyList<object?> writes:
                CountWrites(account, writes);
                break;
        }
    }

    /// <summary>
    /// Waits until there is space for the response. Even a short request may have a long response, which takes up several times its length in memory, so only a
    /// few long ones are written at a time. The space is released after a while, even if the game hasn't received the response.
    /// </summary>
    /// <returns>
    /// The reserved space. Reduce it to the response's length, and dispose it when the game has received the response. Null if no long response is possible.
    /// </returns>
    public async Task<PrioritySemaphore.Lease?> WaitToSend(
        string account, CloudRequest kind, IReadOnlyDictionary<string, object?> input, CancellationToken cancellation)
    {
        var maxAnswerLength = kind switch
        {
            CloudRequest.Values or CloudRequest.File => MaxOperatorDataLength,
            CloudRequest.Read or CloudRequest.Listen when IsInCollection(input, SavesCollection) => AccessRule.MaxTotalSaveLength,
            CloudRequest.Find when IsInCollection(input, SavesCollection) || IsInCollection(input, FirestoreConstants.PlayerCardsCollectionName) =>
                CardTable.LongestShown * (int)Math.Clamp(input.GetValueOrDefault("limit") as long? ?? CardTable.MaxAtOnce, 1, CardTable.MaxAtOnce),
            _ => 0,
        };
        if (maxAnswerLength == 0) return null;
        var lease = await _answerSpace.Acquire(_traffic.GetRank(account), maxAnswerLength, cancellation);
        _ = Task.Delay(AnswerSpaceTimeout, CancellationToken.None).ContinueWith(_ => lease.Dispose(), TaskScheduler.Default);
        return lease;
    }

    /// <summary>Counts data that is sent to the player. It uses up the same allowance as data that the player sends.</summary>
    /// <param name="disconnect">Closes the connection on which the data is sent.</param>
    /// <param name="isFromOperator">
    /// Whether this is data that the operator provides to all players. It can be very long, so it counts as one save at most.
    /// </param>
    /// <returns>Dispose this when the game has received the data.</returns>
    public IDisposable CountSent(string account, int length, Action? disconnect = null, bool isFromOperator = false)
    {
        _traffic.Use(account, length);
        return _unreceivedAnswers.Add(account, isFromOperator ? Math.Min(length, AccessRule.MaxTotalSaveLength) : length, disconnect);
    }

    /// <summary>
    /// Counts what the database has written for the player. A short call may cause a whole save to be written again, and the database also keeps the old
    /// version for a while.
    /// </summary>
    public void CountWritten(string account, int length) => _writtenCharacters.Use(account, length);

    public bool WasSentTooMuch(string account) => _traffic.GetUsedShare(account) >= 1;

    /// <summary>Runs work for the player and counts how long it takes.</summary>
    public T Measure<T>(string account, Func<T> work)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            var result = work();
            AddTime(GetMilliseconds());
            return result;
        }
        catch (Exception exception) when (exception is CloudException or PostgresException { SqlState: PostgresErrorCodes.LockNotAvailable })
        {
            // Other failures are the database's fault, and don't count against the player.
            AddTime(GetMilliseconds() + (exception is CloudException { Code: CloudError.PermissionDenied } ? DeniedAccessPenalty : 0));
            throw;
        }

        void AddTime(int milliseconds)
        {
            _workTime.Use(account, milliseconds);
            _longTermWorkTime.Use(account, Math.Min(milliseconds, MaxPriorityTime));
        }

        // Cap the time, because a pause of the database shouldn't count against the player.
        int GetMilliseconds() => (int)Math.Min(MaxWorkTime, Math.Ceiling(Stopwatch.GetElapsedTime(start).TotalMilliseconds));
    }

    /// <summary>Counts a request that stays in memory until it has been handled.</summary>
    /// <param name="cancel">Called to cancel the request if too many characters are waiting.</param>
    /// <returns>Dispose this when the request has been handled.</returns>
    public IDisposable CountQueued(string account, int length, Action cancel) => _queuedRequests.Add(account, length, cancel);

    /// <summary>
    /// Waits until it is the player's turn, which ends when the returned object is disposed. Each player gets one write and one read at a time, so players who
    /// request a lot only delay themselves.
    /// </summary>
    public async Task<IDisposable> WaitForTurn(string account, bool isWriting, CancellationToken cancellation)
    {
        using var queuedCall = _queuedCalls.TryTake((account, isWriting)) ?? throw _calls.CreateException();
        return await _turns.Wait((account, isWriting), cancellation);
    }

    /// <summary>Whether a request is longer than any move.</summary>
    public static bool IsLong(int length) => length > MaxMoveLength;

    /// <summary>
    /// Waits until there is space to parse the request. The space is released when the returned object is disposed.
    /// Moves don't wait, and get null.
    /// </summary>
    public async Task<IDisposable?> WaitForMemory(string account, int length, CancellationToken cancellation)
    {
        // Earlier requests may have used up the allowance.
        _workTime.Check(account);
        _traffic.Check(account);
        return !IsLong(length) ? null : await _parsingSpace.Acquire(_traffic.GetRank(account), length, cancellation);
    }

    /// <summary>
    /// Makes busy players wait, so that only a few of them write or read at a time. Other players get null immediately. If the database only executes one
    /// write at a time, all players queue to write, and those who have used least go first.
    /// </summary>
    public async Task<IDisposable?> WaitIfBusy(string account, DatabaseWork work, CancellationToken cancellation)
    {
        var isBusy = _workTime.GetUsedShare(account) >= BusyShare;
        var isInOneQueue = work != DatabaseWork.Read && hasOneWriter;
        if (!isBusy && !isInOneQueue) return null;
        var semaphore = work switch
        {
            DatabaseWork.Read => _readers,
            DatabaseWork.LongWrite => _writers,
            DatabaseWork.Search when !hasOneWriter => _searchers,
            _ => _movers,
        };
        return await semaphore.Acquire(_longTermWorkTime.GetRank(account), cancellation: cancellation);
    }

    /// <summary>Reserves one more listener for the player, until the returned object is disposed.</summary>
    public IDisposable ReserveListener(string account) =>
        _listeners.TryTake(account) ?? throw new CloudException(CloudError.FailedPrecondition, "Too many listeners");

    private void CountWrites(string account, IReadOnlyList<object?> writes)
    {
        _writes.Count(account, writes.Count);
        var matchmakingWrites = writes.Count(static write =>
            IsInCollection(write, FirestoreConstants.MatchQueueCollectionName) || IsInCollection(write, FirestoreConstants.PlayerMatchesCollectionName));
        // Limited because all searching players wait for each other. A game needs one write to delete its last match and one to search for the next.
        if (matchmakingWrites > MaxMatchmakingWrites) throw new CloudException(CloudError.InvalidArgument, "Only one search at a time is allowed");
        if (matchmakingWrites > 0) _matchmakingWrites.Count(account);
        var searchCodes = writes.Select(FindSearchCode).OfType<string>().ToList();
        if (searchCodes.Count > 0) _searches.Count(account, searchCodes.Count);
        // Limit attempts to enter rooms, because they reveal which rooms exist. Rematches don't count: they use a match's id, which nobody can guess.
        var roomCodeCount = searchCodes.Count(MatchQueue.IsRoomCode);
        if (roomCodeCount > 0) _roomCodes.Count(account, roomCodeCount);
    }

    /// <summary>Whether a request concerns a collection, however its path is written.</summary>
    private static bool IsInCollection(object? request, string collection) =>
        request is IReadOnlyDictionary<string, object?> map
        && map.GetValueOrDefault("path") is string path
        && CloudPath.Parse(path).Names is [var first, ..]
        && first == collection;

    /// <summary>Returns the room code if a write starts a search, or an empty string for a search without a room. Null for any other write.</summary>
    private static string? FindSearchCode(object? write) =>
        IsInCollection(write, FirestoreConstants.MatchQueueCollectionName)
                && ((IReadOnlyDictionary<string, object?>)write!).GetValueOrDefault("fields") is IReadOnlyDictionary<string, object?> { Count: > 0 } fields
            ? fields.GetValueOrDefault(MatchQueue.RoomCode) as string ?? ""
            : null;
}
