using SkiaSharp;
using Stagix;

namespace Bench;

/// <summary>A stage at full size that is painted by the processor, in real time, with a watch on how long each frame takes.</summary>
sealed class PaintedHost : IDisposable
{
    private const float FrameSeconds = 1 / 60f;

    private readonly SKSurface _surface;
    private readonly Renderer _renderer = new();

    public PaintedHost(int width, int height)
    {
        Host = new(width, height);
        Host.Stage.PaintsAhead = true;
        _surface = SKSurface.Create(new SKImageInfo(width, height));
    }

    public HeadlessHost Host { get; }

    /// <summary>Answers the milliseconds of update, layout and painting together.</summary>
    public double Frame()
    {
        var begun = ThreadTime.Milliseconds;
        Host.Step();
        if (Host.Stage.Draw()) _renderer.Render(_surface, Host.Stage.Drawing);
        var taken = ThreadTime.Milliseconds - begun;
        Thread.Sleep((int)Math.Max(0, FrameSeconds * 1000 - taken));
        return taken;
    }

    public double[] Frames(int count) => [.. Enumerable.Range(0, count).Select(_ => Frame())];

    public void Dispose()
    {
        _renderer.Dispose();
        _surface.Dispose();
        Host.Dispose();
    }
}
