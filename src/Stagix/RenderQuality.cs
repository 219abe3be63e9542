namespace Stagix;

/// <summary>How much the application reduces its quality on a slow machine. The default is full quality.</summary>
public sealed record RenderQuality
{
    public static readonly RenderQuality Full = new();

    /// <summary>The maximum number of frames per second, or null for the screen's own rate.</summary>
    public int? FrameRate { get; init; }

    /// <summary>
    /// The resolution for software rendering, as a fraction of the window's width and height. A graphics card always renders at full resolution.
    /// </summary>
    public float Scale { get; init; } = 1;

    /// <summary>The maximum number of particles in a system.</summary>
    public int MaxParticles { get; init; } = int.MaxValue;

    /// <summary>Factors for the speed of all particles, and for the rate at which new ones are emitted.</summary>
    public float ParticleSpeed { get; init; } = 1;
    public float ParticleRate { get; init; } = 1;
}

/// <summary>The screen that the window is on. Unknown values are 0.</summary>
public readonly record struct ScreenInfo(float Dpi, int RefreshRate);
