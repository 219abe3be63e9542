namespace Stagix;

/// <summary>A loudness that glides through given levels. Whoever moves it and whoever hears it may be on two threads.</summary>
internal sealed class Fader(float level = 1)
{
    private volatile Way _way = new(level, []);
    private volatile float _heard = level;

    /// <summary>Leads from where it is to each level in turn, within the seconds beside it.</summary>
    public void Go(params (float Level, float Seconds)[] levels) => _way = new(_heard, levels);

    /// <summary>Goes on from another level than the one that it has.</summary>
    public void Start(float level, params (float Level, float Seconds)[] levels)
    {
        _heard = level;
        Go(levels);
    }

    /// <param name="now">The mixer's own time in seconds. The way begins when it is first heard.</param>
    public float At(double now)
    {
        var way = _way;
        var since = now - (way.Since ??= now);
        var level = way.From;
        foreach (var (next, seconds) in way.Levels)
        {
            if (since < seconds)
            {
                level += (next - level) * (float)(since / seconds);
                break;
            }
            level = next;
            since -= seconds;
        }
        return _heard = level;
    }

    private sealed record Way(float From, (float Level, float Seconds)[] Levels)
    {
        public double? Since { get; set; }
    }
}
