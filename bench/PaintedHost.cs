using System.Diagnostics;
using Gallery;
using SkiaSharp;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>Runs a full-size stage in real time, rendered on the CPU, and measures how long each frame takes.</summary>
sealed class PaintedHost : IDisposable
{
    private const float FrameSeconds = 1 / 60f;

    private readonly SKSurface _surface;
    private readonly Renderer _renderer = new();
    private readonly IdleGarbageCollector _idleGarbageCollector = new();
    private readonly Stagenode _popups = new("Popups");

    public PaintedHost(int width, int height, string? dataFolder = null)
    {
        Host = new(width, height, dataFolder);
        Host.Stage.PaintsAhead = true;
        _surface = SKSurface.Create(new SKImageInfo(width, height));
    }

    public HeadlessHost Host { get; }

    /// <summary>Starts the whole game and returns as soon as the map is ready.</summary>
    public static PaintedHost OpenMap()
    {
        GameOptions.Current = new(GameMenu.Saga);
        var painted = new PaintedHost(1080, 1920);
        painted.Host.Stage.Scenes.Show("Game", Game.Build());
        while (!RunningGame.HasMenus(painted.Host)) painted.Frame();
        return painted;
    }

    /// <summary>The number of frames that had something new to draw.</summary>
    public int Drawn { get; private set; }

    /// <summary>Runs a frame and returns the milliseconds that this thread spent on update, layout and painting. Other threads share the painting.</summary>
    /// <param name="isRealTime">Whether the frame lasts as long as in a window, so that other threads get as much done.</param>
    public double Frame(bool isRealTime = true)
    {
        var since = Stopwatch.GetTimestamp();
        var begun = ThreadTime.Milliseconds;
        Host.Step();
        if (Host.Stage.Draw())
        {
            _renderer.Render(_surface, Host.Stage.Drawing);
            Drawn++;
        }
        // As in a window, use the time between two frames for loading and for garbage collection.
        while (isRealTime && Host.Stage.IsLoading && FrameSeconds - Stopwatch.GetElapsedTime(since).TotalSeconds is > 0 and var secondsLeft)
        {
            Host.Stage.RunWaiting(secondsLeft);
            Thread.Sleep(1);
        }
        if (Host.Stage.IsLoading) _idleGarbageCollector.SkipWhileLoading();
        else if (isRealTime) _idleGarbageCollector.Collect(FrameSeconds - Stopwatch.GetElapsedTime(since).TotalSeconds);
        var elapsed = ThreadTime.Milliseconds - begun;
        if (isRealTime) Thread.Sleep((int)Math.Max(0, FrameSeconds * 1000 - Stopwatch.GetElapsedTime(since).TotalMilliseconds));
        return elapsed;
    }

    /// <summary>Shows a screen with the elements that every screen has, and paints everything in the <see cref="WidgetWarmUp"/>.</summary>
    public void ShowScreen()
    {
        Host.Stage.Scenes.Show("Screen",
        [
            new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
            new Wallet(new(GemArt.Gem, 1_250), new(TreasureArt.Heart, 5), new(TreasureArt.Star, 8)).At(Grid.Margin, Grid.Margin),
            new("Opponent", Rect.Around(0, 0, 200, 200)) { new Picture(Faces.Of("Ada", Palette.Opponent)) },
            PlaceBar.ShowAll(Phrases.PlaceMap),
            _popups,
            WidgetWarmUp.Build(),
        ]);
        Frames(60);
    }

    /// <summary>Opens a popup over the screen, as the game does, and closes it again. Returns the frame times while it opened.</summary>
    public double[] Open(Func<PopupFrame> build)
    {
        Host.Stage.MainThread.Post(() =>
        {
            var motion = new ClipPlayer(Motions.Popup);
            var content = new Stagenode("Content") { new Group { Alpha = 0 }, motion, build() };
            content.SnapsToPixels = true;
            _popups.Add(new Stagenode("Popup", Rect.Around(0, 0, 1080, 1920))
            {
                new Curtain { Raised = () => motion.Play() },
                new Stagenode("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) },
                content,
            });
        });
        var frames = Frames(60);
        _popups.Children[0].Destroy();
        Frames(30);
        return frames;
    }

    /// <summary>Runs frames that aren't measured, without waiting for real time.</summary>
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
