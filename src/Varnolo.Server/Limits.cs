using System.Diagnostics;
using Microsoft.AspNetCore.SignalR;
using Npgsql;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Limits what each player may request from the server. Games stay far below the limits, and a client that reaches them doesn't disturb other players.
/// A connection can carry any number of calls, and a short call may be expensive. So this class counts the calls, the data that they send, receive
/// and store, and the time that they take. <see cref="RequestMemory"/> and <see cref="RequestQueues"/> decide which requests go first.
/// </summary>
sealed class Limits : IHubFilter
{
    /// <summary>The maximum number of writes, reads or conditions in a single call.</summary>
    private const int MaxListLength = 10;

    private const int MaxMatchmakingWrites = 2;

    /// <summary>The maximum length of a single call in characters, except for writes.</summary>
    private const int MaxNonWriteLength = 16 * 1024;

    /// <summary>The maximum number of milliseconds that one request adds to the player's processing time. Work that takes longer is mostly waiting.</summary>
    private const int MaxWorkMilliseconds = 50;

    /// <summary>The same for the processing time that determines a player's priority.</summary>
    private const int MaxPriorityMilliseconds = 20;

    /// <summary>
    /// How many milliseconds are added for a request for data that the player may not access, because it
    /// delays the player whose data it is.
    /// </summary>
    private const int DeniedAccessMilliseconds = 100;

    /// <summary>Players who have used this fraction of their processing time count as busy. No game uses that much.</summary>
    private const double BusyShare = .03;

    private readonly RateLimit
        _calls = new("requests", 200, TimeSpan.FromSeconds(10)),
        _writes = new("written documents", 1200, TimeSpan.FromMinutes(10)),
        _searches = new("searches", 30, TimeSpan.FromMinutes(1)),
        // Each search takes several writes: it is started, cancelled and deleted.
        _matchmakingWrites = new("searches", 100, TimeSpan.FromMinutes(1)),
        _roomCodes = new("room codes", 10, TimeSpan.FromMinutes(1));

    // Responses stay in memory until the game has received them, so limit how much work and data each player can request.
    private readonly RateLimit
        _workMilliseconds = new("processing time", 2000, TimeSpan.FromSeconds(10)),
        _traffic = new("data sent and received", 4 * 1024 * 1024, TimeSpan.FromSeconds(75)),
        _writtenCharacters = new("written data", 4 * 1024 * 1024, TimeSpan.FromSeconds(75));

    /// <summary>Determines whose requests go first. Players who have used it up can still send requests, but others go first.</summary>
    private readonly RateLimit _priorityMilliseconds = new("processing time", 100, TimeSpan.FromMinutes(1));

    /// <summary>
    /// Responses that games haven't received yet, in characters. Games usually receive their responses within moments.
    /// </summary>
    private readonly MemoryLimit _unreceivedResponses = new(8 * 1024 * 1024);

    /// <summary>
    /// How many documents and collections one player may listen to, over any number of connections. Every change is sent to all
    /// of these listeners. A game needs ten.
    /// </summary>
    private readonly ConcurrencyLimit<string> _listeners = new(100);

    /// <summary>Refuses a call if its connection has made too many or if an argument is missing.</summary>
    public ValueTask<object?> InvokeMethodAsync(HubInvocationContext context, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        try
        {
            _calls.UseOrThrow(context.Context.ConnectionId);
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
    public void CountCall(string account, CloudRequest kind, int length)
    {
        _calls.UseOrThrow(account);
        _traffic.ThrowIfUsedUp(account);
        if (kind is CloudRequest.Write or CloudRequest.Call) _writtenCharacters.ThrowIfUsedUp(account);
        _traffic.Use(account, length);
        if (length > MaxNonWriteLength && kind != CloudRequest.Write) throw new CloudException(CloudError.InvalidArgument, "The request is too large");
    }

    /// <summary>Counts what a call asks for, after its request has been parsed.</summary>
    public void CountContent(string account, CloudRequest kind, IReadOnlyDictionary<string, object?> input)
    {
        if (input.Values.Any(static value => value is IReadOnlyList<object?> { Count: > MaxListLength }))
            throw new CloudException(CloudError.InvalidArgument, "A list in the request is too long");
        switch (kind)
        {
            // Most functions lock the matchmaking queue, as a search does.
            case CloudRequest.Call:
                _searches.UseOrThrow(account);
                break;
            // Finding an entry of the queue reveals whether a room exists, like trying its code.
            case CloudRequest.Find or CloudRequest.Count when IsInCollection(input, FirestoreConstants.MatchQueueCollectionName):
                _roomCodes.UseOrThrow(account);
                break;
            case CloudRequest.Write when input.GetValueOrDefault("writes") is IReadOnlyList<object?> writes:
                CountWrites(account, writes);
                break;
        }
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
        var countedLength = isFromOperator ? Math.Min(length, AccessRule.MaxTotalSaveLength) : length;
        return _unreceivedResponses.Add(account, countedLength, disconnect);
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
            // Players can provoke these failures, for example with requests that wait for each other's locks. Others are the database's fault.
            var isAccessDenied = exception is CloudException { Code: CloudError.PermissionDenied };
            var penalty = isAccessDenied ? DeniedAccessMilliseconds : 0;
            AddTime(GetMilliseconds() + penalty);
            throw;
        }

        void AddTime(int milliseconds)
        {
            _workMilliseconds.Use(account, milliseconds);
            _priorityMilliseconds.Use(account, Math.Min(milliseconds, MaxPriorityMilliseconds));
        }

        // Cap the time, because a pause of the database shouldn't count against the player.
        int GetMilliseconds() => (int)Math.Min(MaxWorkMilliseconds, Math.Ceiling(Stopwatch.GetElapsedTime(start).TotalMilliseconds));
    }

    /// <summary>Reserves one more listener for the player, until the returned object is disposed.</summary>
    public IDisposable ReserveListener(string account) =>
        _listeners.TryTake(account) ?? throw new CloudException(CloudError.FailedPrecondition, "Too many listeners");

    /// <exception cref="CloudException">The player has used up their processing time, or has sent and received too much.</exception>
    public void CheckAllowance(string account)
    {
        _workMilliseconds.ThrowIfUsedUp(account);
        _traffic.ThrowIfUsedUp(account);
    }

    public bool IsBusy(string account) => _workMilliseconds.GetUsedShare(account) >= BusyShare;

    /// <summary>Returns the player's rank among those who wait until there is memory for their data. The lowest goes first.</summary>
    public double GetTrafficRank(string account) => _traffic.GetRank(account);

    /// <summary>Returns the player's rank among those who wait for the database. The lowest goes first.</summary>
    public double GetWorkRank(string account) => _priorityMilliseconds.GetRank(account);

    public CloudException CreateTooManyCallsException() => _calls.CreateException();

    /// <summary>Whether a request concerns a collection, however its path is written.</summary>
    public static bool IsInCollection(object? request, string collection) =>
        request is IReadOnlyDictionary<string, object?> map
        && map.GetValueOrDefault("path") is string path
        && CloudPath.Parse(path).Names is [var first, ..]
        && first == collection;

    private void CountWrites(string account, IReadOnlyList<object?> writes)
    {
        _writes.UseOrThrow(account, writes.Count);
        var matchmakingWrites = writes.Count(static write =>
            IsInCollection(write, FirestoreConstants.MatchQueueCollectionName) || IsInCollection(write, FirestoreConstants.PlayerMatchesCollectionName));
        // Limited because all searching players wait for each other. A game needs one write to delete its last match and one to search for the next.
        if (matchmakingWrites > MaxMatchmakingWrites) throw new CloudException(CloudError.InvalidArgument, "Only one search at a time is allowed");
        if (matchmakingWrites > 0) _matchmakingWrites.UseOrThrow(account);
        var searches = writes.Select(FindSearch).OfType<IReadOnlyDictionary<string, object?>>().ToList();
        if (searches.Count > 0) _searches.UseOrThrow(account, searches.Count);
        // Limit attempts to enter rooms, because they reveal which rooms exist. Rematches don't count: they use a match's id, which can't be guessed.
        var roomCodeCount = searches.Count(static search => search.GetValueOrDefault(MatchQueue.RoomCode) is string code && MatchQueue.IsRoomCode(code));
        if (roomCodeCount > 0) _roomCodes.UseOrThrow(account, roomCodeCount);
    }

    /// <summary>Returns the fields of a write that starts a search, or null for any other write.</summary>
    private static IReadOnlyDictionary<string, object?>? FindSearch(object? write)
    {
        if (!IsInCollection(write, FirestoreConstants.MatchQueueCollectionName)) return null;
        var fields = ((IReadOnlyDictionary<string, object?>)write!).GetValueOrDefault("fields") as IReadOnlyDictionary<string, object?>;
        // A write without fields deletes the player's entry.
        return fields is { Count: > 0 } ? fields : null;
    }
}
