namespace Varnolo.Debug.Visits;

/// <summary>A clock that only advances between frames, regardless of how long a frame takes.</summary>
internal sealed class StageTime(DateTimeOffset start) : TimeProvider
{
    private readonly Lock _lock = new();
    private readonly List<Alarm> _alarms = [];
    private TimeSpan _passed;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override DateTimeOffset GetUtcNow() => start + Passed;

    public override long GetTimestamp() => Passed.Ticks;

    private TimeSpan Passed
    {
        get { lock (_lock) return _passed; }
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var alarm = new Alarm(this, () => callback(state));
        alarm.Change(dueTime, period);
        return alarm;
    }

    /// <summary>Advances the clock, and fires all timers that become due in the meantime, in order.</summary>
    public void Advance(double seconds)
    {
        var end = Passed + TimeSpan.FromSeconds(seconds);
        while (TakeDue(end) is { } alarm) alarm.Ring();
        lock (_lock) _passed = end;
    }

    /// <summary>Advances the clock to the next alarm that is due before the end, and returns it. Returns null if there is none.</summary>
    private Alarm? TakeDue(TimeSpan end)
    {
        lock (_lock)
        {
            var next = _alarms.MinBy(static alarm => alarm.Due);
            if (next == null || next.Due > end) return null;
            if (next.Due > _passed) _passed = next.Due;
            if (next.Period > TimeSpan.Zero) next.Due += next.Period;
            else _alarms.Remove(next);
            return next;
        }
    }

    private sealed class Alarm(StageTime time, Action ring) : ITimer
    {
        public TimeSpan Due { get; set; }
        public TimeSpan Period { get; private set; }

        public void Ring() => ring();

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (time._lock)
            {
                time._alarms.Remove(this);
                if (dueTime < TimeSpan.Zero) return true;
                Due = time._passed + dueTime;
                Period = period;
                time._alarms.Add(this);
            }
            return true;
        }

        public void Dispose()
        {
            lock (time._lock) time._alarms.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
