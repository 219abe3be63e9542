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

    /// <summary>How many frames had something new to show.</summary>
    public int Drawn { get; private set; }

    /// <summary>Answers the milliseconds of update, layout and painting together.</summary>
    /// <param name="isRealTime">Whether it lasts as long as a player's, so that other threads get on as far.</param>
    public double Frame(bool isRealTime = true)
    {
        var begun = ThreadTime.Milliseconds;
        Host.Step();
        if (Host.Stage.Draw())
        {
            _renderer.Render(_surface, Host.Stage.Drawing);
            Drawn++;
        }
        var taken = ThreadTime.Milliseconds - begun;
        if (isRealTime) Thread.Sleep((int)Math.Max(0, FrameSeconds * 1000 - taken));
        return taken;
    }

    /// <summary>Lets frames pass that nobody watches.</summary>
    public void Skip(int count)
    {
        for (; count > 0; count--)
        {
            Frame(isRealTime: false);
            Thread.Sleep(1);
        }
    }

    public double[] Frames(int count) => [.. Enumerable.Range(0, count).Select(_ => Frame())];

    public void Dispose()
    {
        _renderer.Dispose();
        _surface.Dispose();
        Host.Dispose();
    }
}
