using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Languages;
using Varnolo.Settings;
using Varnolo.Ui.Widgets;

namespace Varnolo.App.Startup;

/// <summary>The first screen of the game: its name, stones that hop while the player waits, the progress and the version.</summary>
public sealed class LoadingScreen : Stagelet
{
    private const int Steps = 1000;
    private const float StoneSize = 104, StoneDistance = 1.2f * StoneSize;

    private const float HopHeight = 64, HopsPerSecond = .8f;

    /// <summary>How long a hop lasts, as a fraction of the time until the same stone hops again.</summary>
    private const float HopDuration = .4f;

    /// <summary>How much later each stone hops than the one before it, as a fraction of the same time.</summary>
    private const float HopDelay = .11f;

    private readonly Stagenode[] _stones = [.. StoneArt.Glass.Select(BuildStone)];

    private readonly ProgressBar _bar = new(Steps) { Text = CombinedText.Empty };
    private readonly LoadingDisplay _display = new();

    /// <summary>Prepares the code and font of the loading screen on another thread, while the system opens the window.</summary>
    public static void Prepare() => Task.Run(static () =>
    {
        _ = Task.Run(Translator.Prepare);
        _ = Task.Run(static () => AvatarPieces.All);
        TextLayout.Create("VARNOLO", Typography.Bold(FontSize.Prize));
        using var surface = SKSurface.Create(new SKImageInfo(64, 64));
        foreach (var sprite in (ReadOnlySpan<Sprite>)[BackdropArt.Dusk, StoneArt.Glass[0], SlabArt.Groove, SlabArt.Slab(ColorScheme.Sun, SlabArt.Pill, 0)])
            sprite.PaintOn(surface.Canvas, SKRect.Create(64, 64));
    });

    /// <summary>The progress of the startup, from 0 to 1.</summary>
    public float Progress
    {
        get;
        set
        {
            field = value;
            _bar.Value = (int)(value * Steps);
        }
    }

    protected override void Awake()
    {
        // In wide windows, the name is larger, and above the messages that explain a failed start.
        Node.Add(Grid.At(
            "Name", Grid.Margin, 420, Grid.Width, 200,
            new Label(CombinedText.Untranslated("VARNOLO"), Typography.Bold(FontSize.Prize)) { Fit = TextFit.Shrink },
            new MovesInWideWindows(from: Grid.Box(40, 420, 1000, 200), to: Grid.Box(-460, 80, 2000, 400))));
        var stones = Grid.At(
            "Stones", 0, 692, Canvas.Width, StoneSize,
            new MovesInWideWindows(from: Grid.Box(0, 692, 1080, 104), to: Grid.Box(-270, 662, 1620, 156)));
        stones.Add(_stones);
        Node.Add(stones);
        var bar = _bar.At(190, 1480, 700, 56);
        bar.Add(new MovesInWideWindows(from: Grid.Box(190, 1480, 700, 56), to: Grid.Box(15, 1518, 1050, 84)));
        Node.Add(bar);
        Node.Add(Grid.At("Version", Grid.Margin, 1820, Grid.Width, 48, _display.GameVersion, _display, PagePart.Around(1844)));
    }

    protected override void OnDisable()
    {
        foreach (var stone in _stones) stone.DrawOffset = default;
    }

    /// <summary>Makes the stones hop in turn, as if they were being sown.</summary>
    protected override void Update()
    {
        for (var i = 0; i < _stones.Length; i++)
        {
            var time = (float)((Stage.Clock.RealTime * HopsPerSecond - i * HopDelay) % 1);
            var isHopping = time is > 0 and < HopDuration;
            var height = isHopping ? HopHeight * MathF.Sin(time / HopDuration * MathF.PI) : 0;
            _stones[i].DrawOffset = new(0, height / Canvas.PixelsPerUnit);
        }
    }

    private static Stagenode BuildStone(Sprite stone, int index)
    {
        var x = (index - (StoneArt.Glass.Length - 1) / 2f) * StoneDistance;
        return new Stagenode("Stone", Rect.Around(x, 0, StoneSize, StoneSize)) { new Picture(stone) };
    }
}

/// <summary>Shows the version on the loading screen.</summary>
internal sealed class LoadingDisplay : Stagelet
{
    public Label GameVersion { get; } = new(Typography.Caption);

    protected override void Start() => GameVersion.Phrase = CombinedText.Untranslated(BuildInfo.ApplicationVersion);
}
