using SkiaSharp;

namespace Stagix;

/// <summary>Where a window's pictures go: painted by the graphics card or by the processor.</summary>
internal abstract class Screen : IDisposable
{
    public abstract string Name { get; }

    /// <summary>Whether showing a picture waits for the screen's own rhythm; if not, the host keeps it by the clock.</summary>
    public bool WaitsForScreen { get; protected init; }

    /// <summary>Whether a smaller picture fills the window all the same.</summary>
    public virtual bool Stretches => false;

    /// <summary>The surface of the next picture.</summary>
    public abstract SKSurface Begin(int width, int height);

    /// <param name="changed">What differs from the last picture, in its pixels.</param>
    public abstract void Present(SKRectI changed);

    public abstract void Dispose();
}
