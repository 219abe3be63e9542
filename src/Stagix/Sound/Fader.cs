namespace Stagix;

/// <summary>A volume that fades through a series of levels. It can be changed on one thread and advanced on another.</summary>
internal sealed class Fader(float level = 1)
{
    private volatile Ramp _ramp = new(level, []);
    private volatile float _level = level;

    /// <summary>The level at the time of the last <see cref="Advance"/>.</summary>
    public float Level => _level;

    /// <summary>Fades from the current level through the given ones in turn, taking the given number of seconds for each.</summary>
    public void FadeThrough(params (float Level, float Seconds)[] levels) => _ramp = new(_level, levels);

    /// <summary>Like <see cref="FadeThrough"/>, but starts at the given level instead of the current one.</summary>
    public void Start(float level, params (float Level, float Seconds)[] levels)
    {
        _level = level;
        FadeThrough(levels);
    }

    /// <summary>Sets the level for the given time. A fade starts the first time that it is advanced.</summary>
    /// <param name="now">The mixer's time, in seconds.</param>
    public void Advance(double now)
    {
        var ramp = _ramp;
        ramp.Start ??= now;
        var age = now - ramp.Start.Value;
        var level = ramp.From;
        foreach (var (next, seconds) in ramp.Levels)
        {
            if (age < seconds)
            {
                level += (next - level) * (float)(age / seconds);
                break;
            }
            level = next;
            age -= seconds;
        }
        _level = level;
    }

    /// <summary>A fade through several levels.</summary>
    private sealed record Ramp(float From, (float Level, float Seconds)[] Levels)
    {
        /// <summary>The mixer's time when the fade was first advanced, or null before that.</summary>
        public double? Start { get; set; }
    }
}
