using System.Diagnostics;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Finds out whether games can reach the server, and whether it can store their moves. If all games fall silent at the same time, the server has lost its
/// network.
/// </summary>
sealed class Reachability
{
    /// <summary>Every connected game sends something within this time.</summary>
    private static readonly TimeSpan SilenceTimeout = 2 * CloudWire.KeepAlive;

    /// <summary>
    /// How long the server counts as unreachable if the last games fell silent before their connections ended. After that, it's more likely that
    /// the players have gone, for example because their machines are asleep.
    /// </summary>
    private static readonly TimeSpan OutageTimeout = TimeSpan.FromMinutes(5);

    /// <summary>When a game last sent something, as a timestamp. Starts in the past, because none has yet.</summary>
    private long _lastActivity = Stopwatch.GetTimestamp() - (long)(SilenceTimeout.TotalSeconds * Stopwatch.Frequency);

    private int _openConnections;

    /// <summary>Whether the last connection ended in silence. A player who quits the game normally has sent something shortly before.</summary>
    private volatile bool _endedInSilence;

    private bool _wasDiskFull;

    public bool IsReachable
    {
        get
        {
            if (HasRecentActivity) return true;
            var isAnyoneConnected = Volatile.Read(ref _openConnections) > 0;
            if (isAnyoneConnected) return false;
            // Nobody is connected. If the last player quit normally, the network was working.
            if (!_endedInSilence) return true;
            // Otherwise, assume an outage at first.
            return TimeSinceActivity > OutageTimeout;
        }
    }

    private bool HasRecentActivity => TimeSinceActivity < SilenceTimeout;

    private TimeSpan TimeSinceActivity => Stopwatch.GetElapsedTime(Interlocked.Read(ref _lastActivity));

    /// <summary>Called when a game has sent something.</summary>
    public void RecordActivity() => Interlocked.Exchange(ref _lastActivity, Stopwatch.GetTimestamp());

    /// <summary>Called when a move or a search couldn't be stored because the database's disk is full.</summary>
    public void RecordFullDisk() => Volatile.Write(ref _wasDiskFull, true);

    /// <summary>Returns whether that has happened since the last call.</summary>
    public bool TakeFullDisk() => Interlocked.Exchange(ref _wasDiskFull, false);

    /// <summary>Called when a player has signed in on a connection.</summary>
    public void RecordConnection() => Interlocked.Increment(ref _openConnections);

    /// <summary>Called when such a connection has ended.</summary>
    public void RecordDisconnection()
    {
        var wasLastConnection = Interlocked.Decrement(ref _openConnections) == 0;
        if (wasLastConnection) _endedInSilence = !HasRecentActivity;
    }
}
