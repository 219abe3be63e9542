using Stagix;
using Varnolo.Debug;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Overlay;

namespace Bench;

/// <summary>
/// Measures what the testers' overlay costs at 1080 × 1920. While closed, it takes less than 0.01 ms a frame and allocates nothing. Painting a full page of the
/// log takes 15 ms, but only when the page changes.
/// </summary>
static class OverlayBench
{
    private const int Frames = 20_000, Paintings = 60;

    public static void Run()
    {
        var (baseline, _) = Measure(withOverlay: false);
        var (withClosedOverlay, allocatedBytes) = Measure(withOverlay: true);
        Console.WriteLine($"Closed: {withClosedOverlay - baseline:F5} ms and {allocatedBytes / (double)Frames:F2} bytes a frame");

        using var painted = new PaintedHost(1080, 1920);
        painted.Host.Stage.Scenes.Persistent.Add(TesterTools.BuildScreens());
        painted.Host.Step();
        for (var i = 0; i < 70; i++) Log.Info($"[OverlayBench] Line {i} is about as long as a usual line of the log, with 12.5 % of numbers and a name or two");
        painted.Host.Step();
        var manager = painted.Host.Stage.Scenes.FindFirst<DebugScreenManager>(onlyActive: false)!;
        manager.AutomaticClose = false;
        manager.RequestFocus(manager.Screens.OfType<DebugScreenLogger>().Single());
        painted.Frames(10);
        var repaints = 0;
        for (var i = 0; i < Paintings; i++)
        {
            painted.Host.Step();
            if (painted.Host.Stage.Draw()) repaints++;
        }
        var openTimes = new double[Paintings];
        for (var i = 0; i < Paintings; i++)
        {
            // A new line scrolls the page, so all of it has to be painted again.
            Log.Info($"[OverlayBench] Line {i}, added while the page is open");
            openTimes[i] = painted.Frame();
        }
        Console.WriteLine(
            $"Open: {openTimes.Order().ElementAt(Paintings / 2):F1} ms for a frame with a new page, "
            + $"{repaints} of {Paintings} frames painted while nothing changes");
    }

    private static (double Milliseconds, long Bytes) Measure(bool withOverlay)
    {
        using var host = new HeadlessHost(1080, 1920);
        if (withOverlay) host.Stage.Scenes.Persistent.Add(TesterTools.BuildScreens());
        host.Step(Frames);
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        var begun = ThreadTime.Milliseconds;
        for (var i = 0; i < Frames; i++)
        {
            host.Step();
            host.Stage.Draw();
        }
        return ((ThreadTime.Milliseconds - begun) / Frames, GC.GetAllocatedBytesForCurrentThread() - bytesBefore);
    }
}
