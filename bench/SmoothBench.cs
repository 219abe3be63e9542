/*
 * Opens named gallery entries in a PaintedHost and prints what their frames cost. Each measurement
 * gets its own host from Open, lets frames pass unmeasured until the screen is in the wanted
 * state, and only then records times. MeasureSow and MeasureIdle request frames that aren't in
 * real time and use the returned milliseconds, while MeasureVisit looks for long frames after a
 * change of menu.
 */
using Gallery;
using SkiaSharp;
using Stagix;
using Varnolo.Boards;
using Varnolo.Ui.Navigation;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Measures the cost of the real screens, rendered on the CPU: while sowing, compared with a bare loop that paints the same pictures; while waiting for a tap;
/// and when they first open. Excludes the time that the window needs to show a picture. Use a precompiled Release build, as for "popup":
/// <c>dotnet DIR/Bench.dll smooth</c>.
/// </summary>
static class SmoothBench
{
    private static readonly SKSamplingOptions Nearest = new(SKFilterMode.Nearest);

    public static void Run()
    {
        MeasureSow(1080, 1920);
        MeasureSow(1920, 1080);
        MeasureIdle("an open chest", "chest-film", 12);
        MeasureIdle("a match with a hint", "match", 2);
        MeasureIdle("settings over the map", "map-menu", 2, static () => Get<UIService>().ShowPopup(PopupMenu.SettingsPopup));
        MeasureIdle("the map", "map-menu", 12);
        MeasureVisit("shop", GameMenu.Store);
        MeasureVisit("collection", GameMenu.Collection);
        MeasureVisit("boosts", GameMenu.Inventory);
    }

    private static void MeasureSow(int width, int height)
    {
        using var painted = Open("sow-film", width, height, 0);
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        using var paint = new SKPaint();
        var host = painted.Host;
        var engine = new List<double>();
        var bare = new List<double>();
        for (var turn = 0; turn < 4; turn++)
        {
            // Lets the opening or the previous turn play out, so that the next tap meets a settled
            // board.
            painted.Skip(300);
            host.Tap(host.Stage.Scenes.FindFirst<BoardSkin>()!.GetSlotAgent(turn).Node);
            for (var frame = 0; frame < 60; frame++)
            {
                engine.Add(painted.Frame(isRealTime: false));
                var begun = ThreadTime.Milliseconds;
                // Has to follow the engine's frame, because it repaints the draw list which that
                // frame left behind.
                PaintBare(surface.Canvas, host.Stage.Drawing, paint);
                bare.Add(ThreadTime.Milliseconds - begun);
            }
        }
        Console.WriteLine(
            $"sowing at {width} × {height}: {Median(engine):F2} ms a frame, the longest {engine.Max():F1} ms, {Median(bare):F2} ms for the same pictures in a bare loop");
    }

    /// <summary>
    /// Draws each image at its own size on whole pixels, using only the position and scale from the
    /// transform to place it. With an offset of 100, a left edge of 10 and a scale of 1.5, x is
    /// 115. Operations without an image are skipped.
    /// </summary>
    private static void PaintBare(SKCanvas canvas, DrawList list, SKPaint paint)
    {
        canvas.Clear(SKColors.Black);
        foreach (var op in list.Ops)
            if (op.Image != null)
                canvas.DrawImage(
                    op.Image, MathF.Round(op.Transform.M31 + op.Target.Left * op.Transform.M11),
                    MathF.Round(op.Transform.M32 + op.Target.Top * op.Transform.M22), Nearest,
                    paint);
    }

    /// <param name="seconds">How long to wait before the measurement.</param>
    private static void MeasureIdle(string name, string entry, float seconds, Action? prepare = null)
    {
        using var painted = Open(entry, 1080, 1920, seconds);
        if (prepare != null)
        {
            painted.Host.Stage.MainThread.Post(prepare);
            // These frames carry out the posted action and let its effects settle before the
            // counting starts.
            painted.Skip(120);
        }
        var drawnBefore = painted.Drawn;
        var busyMilliseconds = 0.0;
        const int frames = 900;
        for (var i = 0; i < frames; i++) busyMilliseconds += painted.Frame(isRealTime: false);
        // Busy milliseconds / (seconds × 1000) × 100 shortens to a division by seconds × 10. If a
        // frame lasts 1/60 s, 900 frames last 15 s, and 1500 busy milliseconds are 10 %.
        Console.WriteLine(
            $"{name}, idle: {busyMilliseconds / (frames * HeadlessHost.FrameTime * 10):F1} % of a core, "
            + $"{(painted.Drawn - drawnBefore) * 100 / frames} % of the frames drawn");
    }

    private static void MeasureVisit(string name, GameMenu menu)
    {
        using var painted = Open("map-menu", 1012, 1800, 2);
        foreach (var time in new[] { "first", "second" })
        {
            painted.Host.Stage.MainThread.Post(() => Get<UIService>().GoToMenu(menu));
            var frames = painted.Frames(60);
            Console.WriteLine($"{name}, {time} visit: {frames.Count(static ms => ms > 16)} frames above 16 ms, longest {frames.Max():F0} ms");
            // Returns to the map without recording times, so that the second visit starts from the
            // same menu as the first.
            painted.Host.Stage.MainThread.Post(() => Get<UIService>().GoToMenu(GameMenu.Saga));
            painted.Frames(60);
        }
    }

    /// <summary>
    /// The caller owns the returned host and has to dispose it. An unknown entry name throws.
    /// </summary>
    private static PaintedHost Open(string name, int width, int height, float seconds)
    {
        var painted = new PaintedHost(width, height);
        var entry = Entry.All.First(entry => entry.Name == name);
        entry.Show(painted.Host.Stage);
        painted.Host.Step(2);
        entry.Play?.Invoke(painted.Host);
        painted.Skip((int)(seconds * 60));
        return painted;
    }

    /// <summary>
    /// Takes the upper of the two middle values if the count is even, and throws if the list is
    /// empty.
    /// </summary>
    private static double Median(List<double> values) => values.Order().ElementAt(values.Count / 2);
}
