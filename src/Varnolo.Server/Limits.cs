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
/// How much one player may ask of the server: far more than any game does, and far less than would disturb others. A
/// connection may carry any number of calls, and a short one may cost much, so calls are counted here, with what is written,
/// sent and done for them.
/// </summary>
/// <param name="hasOneWriter">Whether the database does one write after the other, whatever they are about.</param>
sealed class Limits(bool hasOneWriter = false) : IHubFilter
{
    /// <summary>So many writes, reads or conditions fit into one call, and so many letters if nothing is to be kept.</summary>
    private const int MostAtOnce = 10, MostShared = 2, LongestQuestion = 16 * 1024;

    /// <summary>Of what is longer than a move, so many letters are taken apart at a time: each may become a hundred bytes.</summary>
    private const int LettersAtOnce = 2 * 1024 * 1024, LongestMove = 1000;

    /// <summary>Of long answers, so many letters are made at a time. What the operator gives to everybody may be as long as all level tables.</summary>
    private const int LettersToSend = 6 * 1024 * 1024, LongestGift = LettersToSend / 4;

    /// <summary>In milliseconds. A piece of work that took longer has waited, and not worked.</summary>
    private const int LongestWork = 50, LongestHabit = 20;

    /// <summary>In milliseconds. Whoever knocks where he may not enter keeps the one who lives there waiting.</summary>
    private const int PriceOfTrespass = 100;

    /// <summary>No game uses that part of what it may.</summary>
    private const double Much = .03;

    private static readonly TimeSpan TimeToSend = TimeSpan.FromSeconds(2);

    private static readonly string Saves = FirestoreConstants.UserSavesCollectionName.Trim('/');

    private readonly Allowance
        _calls = new("calls", 200, TimeSpan.FromSeconds(10)),
        _writes = new("documents", 1200, TimeSpan.FromMinutes(10)),
        _searches = new("searches", 30, TimeSpan.FromMinutes(1)),
        // A search is begun, taken back and forgotten.
        _shared = new("searches", 100, TimeSpan.FromMinutes(1)),
        _roomCodes = new("room codes", 10, TimeSpan.FromMinutes(1));

    // Answers lie in the memory until they are taken, so nobody may ask for many long ones at once.
    private readonly Allowance
        _work = new("milliseconds of work", 2000, TimeSpan.FromSeconds(10)),
        _letters = new("letters", 4 * 1024 * 1024, TimeSpan.FromSeconds(75)),
        _written = new("written letters", 4 * 1024 * 1024, TimeSpan.FromSeconds(75));

    /// <summary>The work in the long run. It only tells who goes first.</summary>
    private readonly Allowance _habits = new("milliseconds", 100, TimeSpan.FromMinutes(1));

    /// <summary>In letters. Honest games take theirs within moments, but after an outage all of them may have something to save.</summary>
    private readonly Untaken _answers = new(8 * 1024 * 1024), _questions = new(32 * 1024 * 1024);

    private readonly Turns<(string Account, bool IsWriting)> _turns = new();

    /// <summary>So many calls of one player may wait until he has his turn.</summary>
    private readonly Shares<(string Account, bool IsWriting)> _waiting = new(200);

    /// <summary>Where one player may listen. Each change there is told at all of them, over however many lines. A game needs ten.</summary>
    private readonly Shares<string> _places = new(100);

    // After a server's start, or where the database is slow, everybody counts as busy. Other players still need some of its connections.
    private readonly Crowd
        _movers = new(hasOneWriter ? 1 : 12),
        _searchers = new(2),
        _writers = new(hasOneWriter ? 1 : 3),
        _readers = new(hasOneWriter ? 2 : 6);

    private readonly Crowd _toSend = new(LettersToSend), _room = new(LettersAtOnce);

    /// <summary>Before a call is even read.</summary>
    public ValueTask<object?> InvokeMethodAsync(HubInvocationContext context, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        try
        {
            _calls.Count(context.Context.ConnectionId);
            if (context.HubMethodArguments.Contains(null)) throw new CloudException(CloudError.InvalidArgument, "The message lacks something");
        }
        catch (CloudException exception)
        {
            return ValueTask.FromResult<object?>(CloudWire.WriteFailure(exception));
        }
        return next(context);
    }

    /// <summary>Before the request in it is read: now whoever has many connections is known as one player.</summary>
    /// <param name="length">How long the request is as a text.</param>
    public void Count(string account, string kind, int length)
    {
        _calls.Count(account);
        _letters.Check(account);
        if (kind is nameof(CloudRequest.Write) or nameof(CloudRequest.Call)) _written.Check(account);
        _letters.Use(account, length);
        if (length > LongestQuestion && kind != nameof(CloudRequest.Write)) throw new CloudException(CloudError.InvalidArgument, "That is too much to ask");
    }

    /// <summary>After it is read.</summary>
    public void Count(string account, string kind, IReadOnlyDictionary<string, object?> input)
    {
        if (input.Values.Any(static value => value is IReadOnlyList<object?> { Count: > MostAtOnce }))
            throw new CloudException(CloudError.InvalidArgument, "That is too much for one call");
        if (kind == nameof(CloudRequest.Call)) _searches.Count(account);
        if (kind is nameof(CloudRequest.Find) or nameof(CloudRequest.Count) && LiesIn(input, FirestoreConstants.MatchQueueCollectionName))
            _roomCodes.Count(account);
        if (kind != nameof(CloudRequest.Write) || input.GetValueOrDefault("writes") is not IReadOnlyList<object?> writes) return;
        _writes.Count(account, writes.Count);
        var shared = writes.Count(static write =>
            LiesIn(write, FirestoreConstants.MatchQueueCollectionName) || LiesIn(write, FirestoreConstants.PlayerMatchesCollectionName));
        // All who search wait for each other. A game forgets its last match and searches for the next one.
        if (shared > MostShared) throw new CloudException(CloudError.InvalidArgument, "Nobody can search twice at once");
        if (shared > 0) _shared.Count(account);
        var codes = writes.Select(FindCode).OfType<string>().ToList();
        if (codes.Count > 0) _searches.Count(account, codes.Count);
        // Whoever enters a room learns whether there is one, too. Rematches have the id of a match, which nobody guesses.
        if (codes.Count(MatchQueue.IsRoomCode) is > 0 and var rooms) _roomCodes.Count(account, rooms);
    }

    /// <summary>
    /// A few words may ask for a long answer, which takes several times its length until it is on its way; so few are made at a time.
    /// Whoever does not take his soon makes room for others all the same.
    /// </summary>
    /// <returns>To be made as small as the answer, and disposed when his game has taken it; null where no answer is long.</returns>
    public async Task<Crowd.Place?> WaitToSend(string account, string kind, IReadOnlyDictionary<string, object?> input, CancellationToken cancellation)
    {
        var length = kind switch
        {
            nameof(CloudRequest.Values) or nameof(CloudRequest.File) => LongestGift,
            nameof(CloudRequest.Read) or nameof(CloudRequest.Listen) when LiesIn(input, Saves) => Access.MostSaved,
            nameof(CloudRequest.Find) when LiesIn(input, Saves) || LiesIn(input, FirestoreConstants.PlayerCardsCollectionName) =>
                CardTable.LongestShown * (int)Math.Clamp(input.GetValueOrDefault("limit") as long? ?? CardTable.MostAtOnce, 1, CardTable.MostAtOnce),
            _ => 0,
        };
        if (length == 0) return null;
        var place = await _toSend.Enter(_letters.GetRank(account), length, cancellation);
        _ = Task.Delay(TimeToSend, CancellationToken.None).ContinueWith(_ => place.Dispose(), TaskScheduler.Default);
        return place;
    }

    /// <summary>What was sent to the player counts like what he has sent.</summary>
    /// <param name="hangUp">Ends the line by which it goes.</param>
    /// <param name="isGift">It comes from the operator, and may be longer than all that a player can have others wait for.</param>
    /// <returns>To be disposed when his game has taken it.</returns>
    public IDisposable CountSent(string account, int length, Action? hangUp = null, bool isGift = false)
    {
        _letters.Use(account, length);
        return _answers.Add(account, isGift ? Math.Min(length, Access.MostSaved) : length, hangUp);
    }

    /// <summary>A short call may have a whole save written anew, and for a while the database keeps the old one, too.</summary>
    public void CountWritten(string account, int length) => _written.Use(account, length);

    public bool WasSentTooMuch(string account) => _letters.GetUsed(account) >= 1;

    /// <summary>Does work for the player and counts how long it took.</summary>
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
            // Other failures are the database's, and no player shall pay for its bad hours.
            Use(GetMilliseconds() + (exception is CloudException { Code: CloudError.PermissionDenied } ? PriceOfTrespass : 0));
            throw;
        }

        void Use(int milliseconds)
        {
            _work.Use(account, milliseconds);
            _habits.Use(account, Math.Min(milliseconds, LongestHabit));
        }

        // Nobody can help it that the database stood still for a moment.
        int GetMilliseconds() => (int)Math.Min(LongestWork, Math.Ceiling(Stopwatch.GetElapsedTime(start).TotalMilliseconds));
    }

    /// <summary>What a player has asked for lies in the memory until it is his turn.</summary>
    /// <param name="refuse">Ends his waiting.</param>
    /// <returns>To be disposed when he has his answer.</returns>
    public IDisposable CountAsked(string account, int length, Action refuse) => _questions.Add(account, length, refuse);

    /// <summary>
    /// One piece of work for each player at a time, and one question: whoever asks for much waits for himself, and not everybody
    /// for him. The turn ends when the answer is disposed.
    /// </summary>
    public async Task<IDisposable> WaitForTurn(string account, bool isWriting, CancellationToken cancellation)
    {
        using var place = _waiting.TryTake((account, isWriting)) ?? throw _calls.Refuse();
        return await _turns.Wait((account, isWriting), cancellation);
    }

    /// <summary>Whether it is longer than any move.</summary>
    public static bool IsLong(int length) => length > LongestMove;

    /// <summary>
    /// In his turn: there is room for so many letters at a time, until the answer is disposed. Moves, for which the answer is null,
    /// wait for nobody.
    /// </summary>
    public async Task<IDisposable?> WaitForRoom(string account, int length, CancellationToken cancellation)
    {
        // Those before it may have used up what there was.
        _work.Check(account);
        _letters.Check(account);
        return !IsLong(length) ? null : await _room.Enter(_letters.GetRank(account), length, cancellation);
    }

    /// <summary>
    /// Of the players for whom much has been done, few write or read at a time, so that everybody else waits for those at most. Null for
    /// everybody else, unless all write one after the other anyway: then whoever has used least comes first. Moves have a turn of their
    /// own, since whoever has the other one may still wait for room.
    /// </summary>
    /// <param name="isSearching">The work is about the queue, for which all wait who search, and moves must not wait with them.</param>
    public async Task<IDisposable?> LetOthersPass(string account, bool isWriting, int length, CancellationToken cancellation, bool isSearching = false)
    {
        if (!(isWriting && hasOneWriter) && _work.GetUsed(account) < Much) return null;
        var crowd = !isWriting ? _readers : IsLong(length) ? _writers : isSearching && !hasOneWriter ? _searchers : _movers;
        return await crowd.Enter(_habits.GetRank(account), cancellation: cancellation);
    }

    /// <summary>The right to listen at one more place, until the answer is disposed.</summary>
    public IDisposable TakePlace(string account) =>
        _places.TryTake(account) ?? throw new CloudException(CloudError.FailedPrecondition, "Nobody can listen to so much");

    /// <summary>However the path is written.</summary>
    private static bool LiesIn(object? request, string collection) =>
        request is IReadOnlyDictionary<string, object?> map
        && map.GetValueOrDefault("path") is string path
        && CloudPath.Parse(path).Names is [var first, ..]
        && first == collection;

    /// <summary>The code under which somebody goes into the queue; null for any other write.</summary>
    private static string? FindCode(object? write) =>
        LiesIn(write, FirestoreConstants.MatchQueueCollectionName)
                && ((IReadOnlyDictionary<string, object?>)write!).GetValueOrDefault("fields") is IReadOnlyDictionary<string, object?> { Count: > 0 } fields
            ? fields.GetValueOrDefault(MatchQueue.RoomCode) as string ?? ""
            : null;
}
