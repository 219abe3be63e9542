namespace Stagix;

/// <summary>Sounds that are loud, muted or paused together: effects, music.</summary>
public sealed class SoundGroup
{
    private const float SecondsToDip = .08f;

    internal Fader Fader { get; } = new();

    /// <summary>What plays round and round, or will as soon as it is rendered.</summary>
    internal Voice? Leader { get; set; }

    /// <summary>Such pieces are rendered one after the other.</summary>
    internal SemaphoreSlim Rendering { get; } = new(1);

    public float Volume { get; set; } = 1;
    public bool IsMuted { get; set; }
    public bool IsPaused { get; set; }

    /// <summary>Steps back for something that shall be heard, and returns by itself.</summary>
    public void Dip(float level, float seconds, float secondsToReturn) => Fader.Go((level, SecondsToDip), (level, seconds), (1, secondsToReturn));
}
