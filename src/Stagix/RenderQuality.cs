namespace Stagix;

/// <summary>How much of its looks an application gives up for a weak machine. By itself it gives up nothing.</summary>
public sealed record RenderQuality
{
    public static readonly RenderQuality Full = new();

    /// <summary>The most frames a second; null for as many as the screen shows.</summary>
    public int? FrameRate { get; init; }

    /// <summary>The share of the window's pixels, in each direction, that the processor paints. A graphics card always paints all.</summary>
    public float Scale { get; init; } = 1;

    /// <summary>How many particles a system may have.</summary>
    public int MostParticles { get; init; } = int.MaxValue;

    /// <summary>How fast particles live, and how many come, compared to what their makers wanted.</summary>
    public float ParticleSpeed { get; init; } = 1;
    public float ParticleRate { get; init; } = 1;
}

/// <summary>The screen on which the window lies. What is unknown is 0.</summary>
public readonly record struct ScreenFacts(float Dpi, int RefreshRate);
