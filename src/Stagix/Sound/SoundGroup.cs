namespace Stagix;

/// <summary>A group of sounds that share their volume and can be muted or paused together, such as effects or music.</summary>
public sealed class SoundGroup
{
    private const float SecondsToDip = .08f;

    internal Fader Fader { get; } = new();

    /// <summary>The piece that is playing in a loop, or will be as soon as it is rendered.</summary>
    internal Voice? CurrentLoop { get; set; }

    /// <summary>Ensures that only one long piece is rendered at a time.</summary>
    internal SemaphoreSlim Rendering { get; } = new(1);

    public float Volume { get; set; } = 1;
    public bool IsMuted { get; set; }
    public bool IsPaused { get; set; }

    /// <summary>Lowers the volume for a while, so that something else can be heard.</summary>
    public void Dip(float level, float seconds, float secondsToReturn) => Fader.FadeThrough((level, SecondsToDip), (level, seconds), (1, secondsToReturn));
}
