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
/// Limits what one player may request from the server: far more than any game does, and far less than would disturb others.
/// A connection can carry any number of calls, and a short one may be expensive. So this counts the calls, and what is
/// written, sent and done for them.
/// </summary>
/// <param name="hasOneWriter">Whether the database executes all writes one after another.</param>
sealed class Limits(bool hasOneWriter = false) : IHubFilter
{
    /// <summary>
    /// The most writes, reads or conditions in one call, the most writes that concern matchmaking, and the most characters
    /// in a call that stores nothing.
    /// </summary>
    private const int MaxAtOnce = 10, MaxShared = 2, LongestQuestion = 16 * 1024;

    /// <summary>
    /// How many characters of requests are parsed at a time, not counting those that are as short as a move. Each
    /// character may become a hundred bytes.
    /// </summary>
    private const int LettersAtOnce = 2 * 1024 * 1024, LongestMove = 1000;

    /// <summary>
    /// How many characters of long answers are written at a time. The data that the operator provides to all players may
    /// be as long as all level tables.
    /// </summary>
    private const int LettersToSend = 6 * 1024 * 1024, LongestGift = LettersToSend / 4;

    /// <summary>In milliseconds. Work that took longer was waiting, not working.</summary>
    private const int LongestWork = 50, LongestHabit = 20;

    /// <summary>
    /// In milliseconds. The price of a request for data that the player may not access, because it
    /// delays the player whose data it is.
    /// </summary>
    private const int PriceOfTrespass = 100;

    /// <summary>The share of its allowance that no game uses.</summary>
    private const double Much = .03;

    private static readonly TimeSpan TimeToSend = TimeSpan.FromSeconds(2);

    private static readonly string Saves = FirestoreConstants.UserSavesCollectionName.Trim('/');

    private readonly RateLimit
        _calls = new("calls", 200, TimeSpan.FromSeconds(10)),
        _writes = new("documents", 1200, TimeSpan.FromMinutes(10)),
        _searches = new("searches", 30, TimeSpan.FromMinutes(1)),
        // Each search takes several writes: it is started, cancelled and deleted.
        _shared = new("searches", 100, TimeSpan.FromMinutes(1)),
        _roomCodes = new("room codes", 10, TimeSpan.FromMinutes(1));

    // Answers stay in memory until the game receives them, so nobody may request many long ones at once.
    private readonly RateLimit
        _work = new("milliseconds of work", 2000, TimeSpan.FromSeconds(10)),
        _letters = new("letters", 4 * 1024 * 1024, TimeSpan.FromSeconds(75)),
        _written = new("written letters", 4 * 1024 * 1024, TimeSpan.FromSeconds(75));

    /// <summary>The work over a longer time. It only determines who goes first.</summary>
    private readonly RateLimit _habits = new("milliseconds", 100, TimeSpan.FromMinutes(1));

    /// <summary>
    /// In characters. Normal games receive their answers within moments, but after an outage all of them may have something to save.
    /// </summary>
    private readonly MemoryLimit _answers = new(8 * 1024 * 1024), _questions = new(32 * 1024 * 1024);

    private readonly KeyedLock<(string Account, bool IsWriting)> _keyedLock = new();

    /// <summary>How many calls of one player may wait for their turn.</summary>
    private readonly ConcurrencyLimit<(string Account, bool IsWriting)> _waiting = new(200);

    /// <summary>
    /// How many places one player may listen to. Every change is sent to all of these listeners, over any number of
    /// connections. A game needs ten.
    /// </summary>
    private readonly ConcurrencyLimit<string> _places = new(100);

    // After a start of the server, or if the database is slow, all players count as busy. Some of its
    // connections must stay free for others.
    private readonly PrioritySemaphore
        _movers = new(hasOneWriter ? 1 : 12),
        _searchers = new(2),
        _writers = new(hasOneWriter ? 1 : 3),
        _readers = new(hasOneWriter ? 2 : 6);

    private readonly PrioritySemaphore _toSend = new(LettersToSend), _room = new(LettersAtOnce);

    /// <summary>Counts a call before it is even read.</summary>
    public ValueTask<object?> InvokeMethodAsync(HubInvocationContext context, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        try
        {
            _calls.Count(context.Context.ConnectionId);
            if (context.HubMethodArguments.Contains(null)) throw new CloudException(CloudError.InvalidArgument, "The message is incomplete");
        }
        catch (CloudException exception)
        {
            return ValueTask.FromResult<object?>(CloudWire.WriteFailure(exception));
        }
        return next(context);
    }

    /// <summary>Counts a call before its request is parsed. By now, a player with many connections is known to be a single one.</summary>
    /// <param name="length">The length of the request as text.</param>
    public void Count(string account, string kind, int length)
    {
        _calls.Count(account);
        _letters.Check(account);
        if (kind is nameof(CloudRequest.Write) or nameof(CloudRequest.Call)) _written.Check(account);
        _letters.Use(account, length);
        if (length > LongestQuestion && kind != nameof(CloudRequest.Write)) throw new CloudException(CloudError.InvalidArgument, "The request is too large");
    }

    /// <summary>Counts a call after its request has been parsed.</summary>
    public void Count(string account, string kind, IReadOnlyDictionary<string, object?> input)
    {
        if (input.Values.Any(static value => value is IReadOnlyList<object?> { Count: > MaxAtOnce }))
            throw new CloudException(CloudError.InvalidArgument, "The call is too large");
        if (kind == nameof(CloudRequest.Call)) _searches.Count(account);
        if (kind is nameof(CloudRequest.Find) or nameof(CloudRequest.Count) && LiesIn(input, FirestoreConstants.MatchQueueCollectionName))
            _roomCodes.Count(account);
        if (kind != nameof(CloudRequest.Write) || input.GetValueOrDefault("writes") is not IReadOnlyList<object?> writes) return;
        _writes.Count(account, writes.Count);
        var shared = writes.Count(static write =>
            LiesIn(write, FirestoreConstants.MatchQueueCollectionName) || LiesIn(write, FirestoreConstants.PlayerMatchesCollectionName));
        // All searching players wait for each other. A game needs one write to delete its last match and one to search for the next.
        if (shared > MaxShared) throw new CloudException(CloudError.InvalidArgument, "Only one search at a time is allowed");
        if (shared > 0) _shared.Count(account);
        var codes = writes.Select(FindCode).OfType<string>().ToList();
        if (codes.Count > 0) _searches.Count(account, codes.Count);
        // Entering a room also reveals whether it exists. Rematches use a match's id, which nobody can guess.
        if (codes.Count(MatchQueue.IsRoomCode) is > 0 and var rooms) _roomCodes.Count(account, rooms);
    }

    /// <summary>
    /// A short request may have a long answer, which takes several times its length in memory until it is sent. So only a few
    /// are written at a time. The space is released after a while, even if the game hasn't received its answer.
    /// </summary>
    /// <returns>The reserved space, to be reduced to the answer's length and disposed when the game has received it. Null if no
    /// long answer is possible.</returns>
    public async Task<PrioritySemaphore.Lease?> WaitToSend(
        string account, string kind, IReadOnlyDictionary<string, object?> input, CancellationToken cancellation)
    {
        var length = kind switch
        {
            nameof(CloudRequest.Values) or nameof(CloudRequest.File) => LongestGift,
            nameof(CloudRequest.Read) or nameof(CloudRequest.Listen) when LiesIn(input, Saves) => Access.MaxSaved,
            nameof(CloudRequest.Find) when LiesIn(input, Saves) || LiesIn(input, FirestoreConstants.PlayerCardsCollectionName) =>
                CardTable.LongestShown * (int)Math.Clamp(input.GetValueOrDefault("limit") as long? ?? CardTable.MaxAtOnce, 1, CardTable.MaxAtOnce),
            _ => 0,
        };
        if (length == 0) return null;
        var lease = await _toSend.Acquire(_letters.GetRank(account), length, cancellation);
        _ = Task.Delay(TimeToSend, CancellationToken.None).ContinueWith(_ => lease.Dispose(), TaskScheduler.Default);
        return lease;
    }

    /// <summary>What is sent to the player counts like what the player has sent.</summary>
    /// <param name="hangUp">Closes the connection on which it is sent.</param>
    /// <param name="isGift">Whether it comes from the operator. It may then be very long, so it counts for no more than a save.</param>
    /// <returns>To be disposed when the game has received it.</returns>
    public IDisposable CountSent(string account, int length, Action? hangUp = null, bool isGift = false)
    {
        _letters.Use(account, length);
        return _answers.Add(account, isGift ? Math.Min(length, Access.MaxSaved) : length, hangUp);
    }

    /// <summary>A short call may cause a whole save to be written again, and the database keeps the old one for a while too.</summary>
    public void CountWritten(string account, int length) => _written.Use(account, length);

    public bool WasSentTooMuch(string account) => _letters.GetUsed(account) >= 1;

    /// <summary>Does work for the player and counts how long it takes.</summary>
    public T Measure<T>(string account, Func<T> work)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            var result = work();
            Use(GetMilliseconds());
            return result;
        }
        catch (Exception exception) when (exception is CloudException or PostgresException { SqlState: PostgresErrorCodes.LockNotAvailable })
        {
            // Other failures are the database's fault, and players must not pay for them.
            Use(GetMilliseconds() + (exception is CloudException { Code: CloudError.PermissionDenied } ? PriceOfTrespass : 0));
            throw;
        }

        void Use(int milliseconds)
        {
            _work.Use(account, milliseconds);
            _habits.Use(account, Math.Min(milliseconds, LongestHabit));
        }

        // Players can't help it if the database stops for a moment.
        int GetMilliseconds() => (int)Math.Min(LongestWork, Math.Ceiling(Stopwatch.GetElapsedTime(start).TotalMilliseconds));
    }

    /// <summary>Counts a request that stays in memory until it is the player's turn.</summary>
    /// <param name="refuse">Cancels the wait.</param>
    /// <returns>To be disposed when the player has the answer.</returns>
    public IDisposable CountAsked(string account, int length, Action refuse) => _questions.Add(account, length, refuse);

    /// <summary>
    /// Each player gets one write and one read at a time. Players who request a lot therefore wait for themselves, and don't
    /// make all others wait. The turn ends when the returned object is disposed.
    /// </summary>
    public async Task<IDisposable> WaitForTurn(string account, bool isWriting, CancellationToken cancellation)
    {
        using var place = _waiting.TryTake((account, isWriting)) ?? throw _calls.Refuse();
        return await _keyedLock.Wait((account, isWriting), cancellation);
    }

    /// <summary>Whether a request is longer than any move.</summary>
    public static bool IsLong(int length) => length > LongestMove;

    /// <summary>
    /// Waits until there is space to parse the request. The space is released when the returned object is disposed.
    /// Moves don't wait, and get null.
    /// </summary>
    public async Task<IDisposable?> WaitForMemory(string account, int length, CancellationToken cancellation)
    {
        // Earlier requests may have used up the allowance.
        _work.Check(account);
        _letters.Check(account);
        return !IsLong(length) ? null : await _room.Acquire(_letters.GetRank(account), length, cancellation);
    }

    /// <summary>
    /// Of the players who have caused a lot of work, only a few write or read at a time, so that all others wait for these at
    /// most. The others get null, unless the database executes all writes one after another anyway. Then those who have used
    /// least go first. Moves have a queue of their own, because callers in the other one may still be waiting for space.
    /// </summary>
    /// <param name="isSearching">Whether the work concerns the matchmaking queue. All searching players wait for that, and
    /// moves must not wait with them.</param>
    public async Task<IDisposable?> LetOthersPass(string account, bool isWriting, int length, CancellationToken cancellation, bool isSearching = false)
    {
        if (!(isWriting && hasOneWriter) && _work.GetUsed(account) < Much) return null;
        var prioritySemaphore = !isWriting ? _readers : IsLong(length) ? _writers : isSearching && !hasOneWriter ? _searchers : _movers;
        return await prioritySemaphore.Acquire(_habits.GetRank(account), cancellation: cancellation);
    }

    /// <summary>Reserves one more place that the player listens to, until the returned object is disposed.</summary>
    public IDisposable TakePlace(string account) =>
        _places.TryTake(account) ?? throw new CloudException(CloudError.FailedPrecondition, "Too many listeners");

    /// <summary>Whether a request concerns a collection, however its path is written.</summary>
    private static bool LiesIn(object? request, string collection) =>
        request is IReadOnlyDictionary<string, object?> map
        && map.GetValueOrDefault("path") is string path
        && CloudPath.Parse(path).Names is [var first, ..]
        && first == collection;

    /// <summary>Returns the code with which a player enters the matchmaking queue, or null for any other write.</summary>
    private static string? FindCode(object? write) =>
        LiesIn(write, FirestoreConstants.MatchQueueCollectionName)
                && ((IReadOnlyDictionary<string, object?>)write!).GetValueOrDefault("fields") is IReadOnlyDictionary<string, object?> { Count: > 0 } fields
            ? fields.GetValueOrDefault(MatchQueue.RoomCode) as string ?? ""
            : null;
}
