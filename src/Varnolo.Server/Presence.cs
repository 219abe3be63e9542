using System.Collections.Concurrent;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Records how long each player has been connected to the server. Brief disconnections are ignored, just as a short pause of the whole cloud isn't an outage.
/// </summary>
sealed class Presence(TimeProvider? clock = null)
{
    /// <summary>An uninterrupted presence of a player, in timestamps.</summary>
    private readonly record struct Stay(long Since, long LastActivity);

    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private readonly ConcurrentDictionary<string, Stay> _stays = [];

    /// <summary>Called when a player has signed in on a new connection.</summary>
    /// <returns>When the player's uninterrupted presence began, as a timestamp.</returns>
    public long Arrive(string player)
    {
        var now = _clock.GetTimestamp();
        var newStay = new Stay(Since: now, LastActivity: now);
        return _stays.AddOrUpdate(player, newStay, (_, stay) => IsOver(stay) ? newStay : stay with { LastActivity = now }).Since;
    }

    /// <summary>Called when the player has sent something.</summary>
    public void RecordActivity(string player)
    {
        if (_stays.TryGetValue(player, out var stay)) _stays.TryUpdate(player, stay with { LastActivity = _clock.GetTimestamp() }, stay);
    }

    public void RemoveExpired()
    {
        foreach (var stay in _stays)
            if (IsOver(stay.Value)) _stays.TryRemove(stay);
    }

    private bool IsOver(Stay stay) => _clock.GetElapsedTime(stay.LastActivity) > Heartbeat.LongestPause;
}
