using SkiaSharp;

namespace Stagix;

/// <summary>Where a window's pictures go: painted by the graphics card or by the processor.</summary>
internal abstract class Screen : IDisposable
{
    public abstract string Name { get; }

    /// <summary>Whether showing a picture waits for the screen's own rhythm; if not, the host keeps it by the clock.</summary>
    public bool WaitsForScreen { get; protected init; }

    /// <summary>The surface of the next picture, as large as the window.</summary>
    public abstract SKSurface Begin(int width, int height);

    public abstract void Present();

    public abstract void Dispose();
}
