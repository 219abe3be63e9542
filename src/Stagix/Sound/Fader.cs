namespace Stagix;

/// <summary>A volume that fades through a series of levels. It can be changed on one thread and read on another.</summary>
internal sealed class Fader(float level = 1)
{
    private volatile Ramp _ramp = new(level, []);
    private volatile float _lastLevel = level;

    /// <summary>Fades from the current level through the given ones in turn, taking the given number of seconds for each.</summary>
    public void FadeThrough(params (float Level, float Seconds)[] levels) => _ramp = new(_lastLevel, levels);

    /// <summary>Like <see cref="FadeThrough"/>, but starts at the given level instead of the current one.</summary>
    public void Start(float level, params (float Level, float Seconds)[] levels)
    {
        _lastLevel = level;
        FadeThrough(levels);
    }

    /// <param name="now">The mixer's time, in seconds. A fade starts when the level is first read.</param>
    public float GetLevel(double now)
    {
        var ramp = _ramp;
        var since = now - (ramp.Since ??= now);
        var level = ramp.From;
        foreach (var (next, seconds) in ramp.Levels)
        {
            if (since < seconds)
            {
                level += (next - level) * (float)(since / seconds);
                break;
            }
            level = next;
            since -= seconds;
        }
        return _lastLevel = level;
    }

    private sealed record Ramp(float From, (float Level, float Seconds)[] Levels)
    {
        public double? Since { get; set; }
    }
}
