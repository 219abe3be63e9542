using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Waits for the next frame. Uses the time for loading and for collecting garbage.</summary>
internal sealed unsafe class FramePause(Stage stage, Stopwatch clock)
{
    private const ulong LoadingPauseNanoseconds = 500_000;

    private readonly IdleGarbageCollector _idleGarbageCollector = new();

    /// <summary>Waits until the given time. If nothing is moving, any input ends the wait immediately.</summary>
    public void WaitUntil(double time, bool isMoving)
    {
        if (SecondsUntil(time) <= 0) return;
        if (stage.IsLoading)
        {
            LoadUntil(time);
            return;
        }
        _idleGarbageCollector.Collect(SecondsUntil(time));
        var remaining = SecondsUntil(time);
        if (remaining <= 0) return;
        if (isMoving) SDL_DelayNS((ulong)(remaining * 1e9));
        else SDL_WaitEventTimeout(null, (int)Math.Ceiling(remaining * 1000));
    }

    private void LoadUntil(double time)
    {
        _idleGarbageCollector.SkipWhileLoading();
        var remaining = SecondsUntil(time);
        while (remaining > 0)
        {
            stage.RunWaiting(remaining);
            SDL_DelayNS(LoadingPauseNanoseconds);
            remaining = SecondsUntil(time);
        }
    }

    private double SecondsUntil(double time) => time - clock.Elapsed.TotalSeconds;
}
