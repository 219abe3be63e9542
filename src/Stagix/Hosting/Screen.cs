using SkiaSharp;

namespace Stagix;

/// <summary>Where a window's pictures go: painted by the graphics card or by the processor.</summary>
internal abstract class Screen : IDisposable
{
    public abstract string Name { get; }

    /// <summary>The surface of the next picture, as large as the window.</summary>
    public abstract SKSurface Begin(int width, int height);

    public abstract void Present();

    public abstract void Dispose();
}
