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

/// <summary>Decides which requests may use the database first. Players who have requested little overtake those who have requested a lot.</summary>
/// <param name="hasOneWriter">Whether the database only executes one write at a time.</param>
sealed class RequestQueues(Limits limits, bool hasOneWriter = false)
{
    /// <summary>The maximum length of a request that counts as a move.</summary>
    private const int MaxMoveLength = 1000;

    private readonly KeyedLock<(string Account, bool IsWriting)> _turns = new();

    /// <summary>How many calls of one player may wait for their turn.</summary>
    private readonly ConcurrencyLimit<(string Account, bool IsWriting)> _queuedCalls = new(200);

    /// <summary>The queues for the database, in which players wait who have requested a lot lately.</summary>
    private readonly Dictionary<DatabaseWork, PrioritySemaphore> _databaseQueues = CreateDatabaseQueues(hasOneWriter);

    /// <summary>Whether a request is longer than any move.</summary>
    public static bool IsLong(int length) => length > MaxMoveLength;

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
}
