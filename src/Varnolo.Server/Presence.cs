using System.Collections.Concurrent;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Since when players have been at the server. A line that breaks and is there again soon changes nothing about that, just as a short pause
/// of the whole cloud is no outage.
/// </summary>
sealed class Presence(TimeProvider? clock = null)
{
    private readonly record struct Stay(long Since, long HeardAt);

    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private readonly ConcurrentDictionary<string, Stay> _stays = [];

    /// <summary>A player has signed in on a new line.</summary>
    /// <returns>Since when he has been there, as a time stamp.</returns>
    public long Arrive(string player)
    {
        var now = _clock.GetTimestamp();
        return _stays.AddOrUpdate(player, _ => new(now, now), (_, stay) => new(IsOver(stay) ? now : stay.Since, now)).Since;
    }

    /// <summary>He has said something.</summary>
    public void Hear(string player)
    {
        if (_stays.TryGetValue(player, out var stay)) _stays.TryUpdate(player, stay with { HeardAt = _clock.GetTimestamp() }, stay);
    }

    public void ForgetGone()
    {
        foreach (var stay in _stays)
            if (IsOver(stay.Value)) _stays.TryRemove(stay);
    }

    private bool IsOver(Stay stay) => _clock.GetElapsedTime(stay.HeardAt) > Heartbeat.LongestPause;
}
