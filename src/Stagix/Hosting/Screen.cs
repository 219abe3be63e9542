using SkiaSharp;

namespace Stagix;

/// <summary>Provides the surface for a window's pictures and shows them. Subclasses use the graphics card or the processor.</summary>
internal abstract class Screen : IDisposable
{
    public abstract string Name { get; }

    /// <summary>Whether showing a picture waits for the screen's refresh. If not, the host limits the frame rate itself.</summary>
    public bool WaitsForScreen { get; protected init; }

    /// <summary>Whether pictures smaller than the window are stretched to fill it.</summary>
    public virtual bool Stretches => false;

    /// <summary>Returns the surface to draw the next frame on.</summary>
    public abstract SKSurface Begin(int width, int height);

    /// <param name="changed">The area that has changed since the last frame, in pixels.</param>
    public abstract void Present(SKRectI changed);

    public abstract void Dispose();
}
