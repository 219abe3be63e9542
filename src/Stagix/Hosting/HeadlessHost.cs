using System.Diagnostics;
using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Runs a stage without a window, on a clock that the caller controls. The caller can step frames, tap and drag at canvas positions, and capture the picture.
/// </summary>
public sealed class HeadlessHost : IDisposable
{
    public const float FrameTime = 1 / 60f;

    /// <summary>
    /// How many real seconds to wait for work on other threads. It is long enough for a busy machine, so only work that never finishes times out.
    /// </summary>
    public const float Timeout = 60;

    /// <summary>How many times faster than real time the host's clock may run while it waits for other threads.</summary>
    private const float MaxSpeedUp = 50;

    private readonly Renderer _renderer = new();
    private double _time;

    public HeadlessHost(int pixelWidth = 540, int pixelHeight = 960, string? dataFolder = null)
    {
        Stage = new(() => _time, dataFolder);
        Stage.View.Resize(pixelWidth, pixelHeight);
    }

    public Stage Stage { get; }

    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            _time += FrameTime;
            Stage.Frame(FrameTime);
        }
    }

    public void Run(float seconds) => Step((int)MathF.Ceiling(seconds / FrameTime));

    /// <summary>
    /// Steps until the condition is met. After the given time on the host's clock, continues slowly in case other threads need more real time, and throws once
    /// <see cref="Timeout"/> has passed.
    /// </summary>
    /// <param name="condition">Runs on the stage's thread, as do its continuations. It may have side effects.</param>
    public void RunUntil(Func<bool> condition, float withinSeconds = 30)
    {
        var since = Stopwatch.GetTimestamp();
        var end = _time + withinSeconds;
        while (!Holds(condition))
        {
            if (_time > end)
            {
                if (Stopwatch.GetElapsedTime(since).TotalSeconds > Timeout)
                    throw new TimeoutException($"[HeadlessHost] The condition was not met within {withinSeconds} s");
                Thread.Sleep(1);
            }
            Step();
        }
    }

    /// <summary>
    /// Like <see cref="RunUntil"/>, for conditions that depend on other threads or real time. Keeps the host's clock from running far ahead of them.
    /// </summary>
    public void Await(Func<bool> condition)
    {
        var startTime = _time;
        var since = Stopwatch.GetTimestamp();
        RunUntil(() =>
        {
            if (_time - startTime > MaxSpeedUp * Stopwatch.GetElapsedTime(since).TotalSeconds) Thread.Sleep(1);
            return condition();
        });
    }

    /// <summary>Runs asynchronous work on the stage's thread and steps frames until it is done. The timeout is in real seconds.</summary>
    public void Run(Func<Task> work, float withinSeconds = Timeout)
    {
        Task? task = null;
        Stage.MainThread.Post(() => task = work());
        var since = Stopwatch.GetTimestamp();
        while (task is not { IsCompleted: true })
        {
            if (Stopwatch.GetElapsedTime(since).TotalSeconds > withinSeconds)
                throw new TimeoutException($"[HeadlessHost] The work did not finish within {withinSeconds} s");
            Step();
            // Give other threads up to a millisecond between frames. Unlike Task.Wait, the handle doesn't throw if the work fails.
            if (task is { IsCompleted: false }) ((IAsyncResult)task).AsyncWaitHandle.WaitOne(1);
        }
        task.GetAwaiter().GetResult();
    }

    /// <summary>Runs an action on the stage's thread, as the game would. Its continuations run there too.</summary>
    public void Do(Action work) => Run(() =>
    {
        work();
        return Task.CompletedTask;
    });

    /// <summary>Taps at a position in canvas pixels, relative to the centre of the canvas with y pointing up.</summary>
    public void Tap(float x, float y)
    {
        Press(x, y);
        Release(x, y);
    }

    public void Tap(Stagenode node)
    {
        var position = node.ToWorld(node.Rect.Center) * Canvas.PixelsPerUnit;
        Tap(position.X, position.Y);
    }

    public void Press(float x, float y)
    {
        Stage.Input.Press(new Vector2(x, y) / Canvas.PixelsPerUnit);
        Step();
    }

    public void Release(float x, float y)
    {
        Stage.Input.Release(new Vector2(x, y) / Canvas.PixelsPerUnit);
        Step();
    }

    public void Drag(Vector2 from, Vector2 to, int frames = 10)
    {
        Press(from.X, from.Y);
        for (var i = 1; i <= frames; i++)
        {
            Stage.Input.Move(Vector2.Lerp(from, to, i / (float)frames) / Canvas.PixelsPerUnit);
            Step();
        }
        Release(to.X, to.Y);
    }

    /// <summary>Returns the picture that a window would show now.</summary>
    public SKImage Picture()
    {
        // Draw twice, because images at rest are only aligned to whole pixels in the second frame.
        Stage.Draw();
        Stage.Draw();
        using var surface = SKSurface.Create(new SKImageInfo(Stage.View.PixelWidth, Stage.View.PixelHeight));
        _renderer.Render(surface, Stage.Drawing);
        return surface.Snapshot();
    }

    public void SavePicture(string path)
    {
        using var image = Picture();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    public void Dispose()
    {
        Stage.Dispose();
        _renderer.Dispose();
    }

    private bool Holds(Func<bool> condition)
    {
        using var context = Stage.MainThread.Enter();
        return condition();
    }
}
