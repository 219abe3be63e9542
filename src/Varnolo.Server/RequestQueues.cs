using Varnolo.Online;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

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
/// Decides which requests go first when there isn't enough memory or database capacity for all of them. Players who have requested little overtake those who
/// have requested a lot.
/// </summary>
/// <param name="hasOneWriter">Whether the database only executes one write at a time.</param>
sealed class RequestQueues(Limits limits, bool hasOneWriter = false)
{
    /// <summary>The maximum length of a request that counts as a move.</summary>
    private const int MaxMoveLength = 1000;

    /// <summary>
    /// How many characters of requests may be parsed at a time. Each character may take up a hundred bytes of memory. Requests that are no longer than a
    /// move don't count.
    /// </summary>
    private const int MaxParsedCharacters = 2 * 1024 * 1024;

    /// <summary>How many characters of long responses are written at a time.</summary>
    private const int MaxResponseCharacters = 6 * 1024 * 1024;

    /// <summary>The space for data that the operator provides to all players. It may be as long as all level tables.</summary>
    private const int MaxOperatorDataLength = MaxResponseCharacters / 4;

    private static readonly TimeSpan ResponseSpaceTimeout = TimeSpan.FromSeconds(2);

    private static readonly string SavesCollection = FirestoreConstants.UserSavesCollectionName.Trim('/');

    /// <summary>The requests that are waiting, limited in characters. After an outage, all games may have something to save.</summary>
    private readonly MemoryLimit _queuedRequests = new(32 * 1024 * 1024);

    private readonly KeyedLock<(string Account, bool IsWriting)> _turns = new();

    /// <summary>How many calls of one player may wait for their turn.</summary>
    private readonly ConcurrencyLimit<(string Account, bool IsWriting)> _queuedCalls = new(200);

    /// <summary>The queues for the database, in which players wait who have requested a lot lately.</summary>
    private readonly Dictionary<DatabaseWork, PrioritySemaphore> _databaseQueues = CreateDatabaseQueues(hasOneWriter);

    private readonly PrioritySemaphore _responseSpace = new(MaxResponseCharacters), _parsingSpace = new(MaxParsedCharacters);

    /// <summary>Whether a request is longer than any move.</summary>
    public static bool IsLong(int length) => length > MaxMoveLength;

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
        using var queuedCall = _queuedCalls.TryTake((account, isWriting)) ?? throw limits.CreateTooManyCallsException();
        return await _turns.Wait((account, isWriting), cancellation);
    }

    /// <summary>
    /// Waits until there is space to parse the request. The space is released when the returned object is disposed.
    /// Moves don't wait, and get null.
    /// </summary>
    public async Task<IDisposable?> WaitToParse(string account, int length, CancellationToken cancellation)
    {
        // Earlier requests may have used up the allowance.
        limits.CheckAllowance(account);
        return !IsLong(length) ? null : await _parsingSpace.Acquire(limits.GetTrafficRank(account), length, cancellation);
    }

    /// <summary>
    /// Waits until there is space for the response. Even a short request may have a long response, which takes up several times its length in memory, so only a
    /// few long ones are written at a time. The space is released after a while, even if the game hasn't received the response.
    /// </summary>
    /// <returns>
    /// The reserved space. Reduce it to the response's length, and dispose it when the game has received the response. Null if no long response is possible.
    /// </returns>
    public async Task<PrioritySemaphore.Lease?> WaitToRespond(
        string account, CloudRequest kind, IReadOnlyDictionary<string, object?> input, CancellationToken cancellation)
    {
        var maxLength = FindMaxResponseLength(kind, input);
        if (maxLength == 0) return null;
        var lease = await _responseSpace.Acquire(limits.GetTrafficRank(account), maxLength, cancellation);
        _ = Task.Delay(ResponseSpaceTimeout, CancellationToken.None).ContinueWith(_ => lease.Dispose(), TaskScheduler.Default);
        return lease;
    }

    /// <summary>
    /// Makes players wait who have requested a lot lately, so that only a few of them write or read at a time. Other players get null immediately. If the
    /// database only executes one write at a time, all players queue to write, and those who have used least go first.
    /// </summary>
    public async Task<IDisposable?> WaitIfBusy(string account, DatabaseWork work, CancellationToken cancellation)
    {
        var mustEverybodyQueue = hasOneWriter && work != DatabaseWork.Read;
        if (!mustEverybodyQueue && !limits.IsBusy(account)) return null;
        return await _databaseQueues[work].Acquire(limits.GetWorkRank(account), cancellation: cancellation);
    }

    /// <summary>Returns a queue for each kind of work. The numbers say how many players it admits at a time.</summary>
    private static Dictionary<DatabaseWork, PrioritySemaphore> CreateDatabaseQueues(bool hasOneWriter)
    {
        if (hasOneWriter)
        {
            var shortWrites = new PrioritySemaphore(1);
            return new Dictionary<DatabaseWork, PrioritySemaphore>
            {
                [DatabaseWork.Move] = shortWrites,
                [DatabaseWork.Search] = shortWrites,
                [DatabaseWork.LongWrite] = new(1),
                [DatabaseWork.Read] = new(2),
            };
        }

        // After the server has started, or while the database is slow, nearly all players may have to queue. Together, the queues admit fewer of them than there
        // are database connections, so that the others can still get one.
        return new Dictionary<DatabaseWork, PrioritySemaphore>
        {
            [DatabaseWork.Move] = new(12),
            [DatabaseWork.Search] = new(2),
            [DatabaseWork.LongWrite] = new(3),
            [DatabaseWork.Read] = new(6),
        };
    }

    /// <summary>Returns the maximum length of a request's response, or 0 if it's always short.</summary>
    private static int FindMaxResponseLength(CloudRequest kind, IReadOnlyDictionary<string, object?> input)
    {
        switch (kind)
        {
            case CloudRequest.Values or CloudRequest.File:
                return MaxOperatorDataLength;
            case CloudRequest.Read or CloudRequest.Listen when Limits.IsInCollection(input, SavesCollection):
                return AccessRule.MaxTotalSaveLength;
            // A search in either collection finds cards.
            case CloudRequest.Find when Limits.IsInCollection(input, SavesCollection) || Limits.IsInCollection(input, FirestoreConstants.PlayerCardsCollectionName):
                var requestedCount = input.GetValueOrDefault("limit") as long? ?? CardTable.MaxAtOnce;
                return CardTable.LongestShown * (int)Math.Clamp(requestedCount, 1, CardTable.MaxAtOnce);
            default:
                return 0;
        }
    }
}
