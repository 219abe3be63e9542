namespace Stagix;

/// <summary>
/// The stage's time, in seconds since it opened. Scaled time can be slowed down, sped up or stopped. Unscaled time advances with the frames. Real time follows
/// the host's clock, even between frames.
/// </summary>
public sealed class Clock(Func<double> realTime)
{
    public const float FixedStep = 0.02f;

    // The longest time that a frame can advance, in seconds. After a long pause, the game continues where it was instead of catching up.
    private const float MaxDelta = 1 / 3f;

    private readonly double _opened = realTime();
    private double _pendingFixedTime;

    public float Scale { get; set => field = Math.Max(0, value); } = 1;

    /// <summary>Multiplies both scaled and unscaled time. Used for watching replays.</summary>
    public float Speed { get; set; } = 1;

    public double Time { get; private set; }
    public double UnscaledTime { get; private set; }
    public double RealTime => realTime() - _opened;

    /// <summary>The duration of this frame in scaled time.</summary>
    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }

    public long Frame { get; private set; }

    public float GetDelta(bool isUnscaled) => isUnscaled ? UnscaledDelta : Delta;

    internal void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = Math.Clamp(seconds * Speed, 0, MaxDelta);
        Delta = UnscaledDelta * Scale;
        UnscaledTime += UnscaledDelta;
        Time += Delta;
        _pendingFixedTime += Delta;
    }

    /// <summary>Takes the next fixed step of this frame. Returns false if there is none left.</summary>
    internal bool TakeFixedStep()
    {
        // Rounding errors must not delay a step until the next frame.
        const double tolerance = 1e-6;
        if (_pendingFixedTime + tolerance < FixedStep) return false;
        _pendingFixedTime -= FixedStep;
        return true;
    }
}
