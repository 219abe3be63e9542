/*
 * Builds gallery scenes that try out the controls and layouts of the user interface: sliders,
 * nested groups, scrolling and lines. Scenes are trees of nodes, where groups place their children
 * and a size of 0 in a rectangle is left for the group to determine. Components that steer other
 * nodes, such as sliders and scroll views, get a reference to a node that must also be added to
 * the tree itself. The samples for layouts and scrolling share the same row of a player.
 */
using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;

namespace Gallery;

static class ControlEntries
{
    public static readonly Entry[] All =
    [
        new("sliders", "values set by dragging", Sliders),
        new("layout", "rows, columns and grids inside each other", Layouts),
        new("scrolling", "a list and a strip that glide and spring back", Scrolling),
        new("lines", "lines that fade, and an image that repeats and moves", Lines),
    ];

    /// <summary>
    /// Static fields are initialised from top to bottom, so this is still null while the entries
    /// above are created. That works because they only refer to methods, which use the sprite
    /// later.
    /// </summary>
    private static readonly Sprite Filling = SlabArt.Slab(ColorScheme.Player, SlabArt.Pill, 0);

    private static IEnumerable<Stagenode> Sliders()
    {
        yield return ArtEntries.Backdrop();
        yield return new Stagenode("Panel", Rect.Around(0, 0, 900, 0))
        {
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)), new VerticalGroup { Padding = new(64), Spacing = 48 }, Slider(.35f), Slider(.8f),
        };
    }

    /// <summary>
    /// The handle and bar are made first, because the slider refers to them and the tree contains
    /// them too. The handle is added after the groove so that it lies on top. The bar is inset by 6
    /// within the groove.
    /// </summary>
    private static Stagenode Slider(float value)
    {
        var handle = new Stagenode("Handle", Rect.Around(0, 0, 96, 96)) { new Picture(SlabArt.Slab(ColorScheme.Player, SlabArt.Pill, 6)) };
        var bar = new Picture(Filling);
        return new Stagenode("Slider", Rect.Around(0, 0, 640, 96))
        {
            new Slider { Value = value, Handle = handle, Bar = bar },
            new Stagenode("Groove", Rect.Around(0, 0, 640, 48)) { new Picture(SlabArt.Groove), new Stagenode("Bar") { bar }.Fill(6) },
            handle,
        };
    }

    /// <summary>
    /// The panel has no height of its own and takes that of its column. The two rows, one with a
    /// short and one with a long name, show how the flexible part adapts.
    /// </summary>
    private static IEnumerable<Stagenode> Layouts()
    {
        yield return ArtEntries.Backdrop();
        yield return new Stagenode("Panel", Rect.Around(0, 0, 960, 0))
        {
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            new VerticalGroup { Padding = new(48), Spacing = 32, Stretches = true },
            new Stagenode("Title") { new Label(CombinedText.Untranslated("Rewards"), BoardTypography.Title) },
            new Stagenode("Text")
            {
                new Label(CombinedText.Untranslated("A column as high as its contents: a title, a wrapped text, flexible rows and a grid."), BoardTypography.Body)
                {
                    // Wrapping makes the height of the text depend on its width, which the column
                    // has to take into account.
                    Fit = TextFit.Wrap,
                },
            },
            Player("MIRA", "1,250"),
            Player("A player with a rather long name", "98"),
            Grid(),
        };
    }

    /// <summary>
    /// The name is the only flexible part, so it takes the width left by the stone and points and
    /// shrinks if that isn't enough. The length of the name picks the stone: MIRA has 4 letters and
    /// gets stone 4, while a name of 32 characters gets stone 2.
    /// </summary>
    private static Stagenode Player(string name, string points) => new("Player")
    {
        new Picture(SlabArt.Socket),
        new HorizontalGroup { Padding = new(32, 16), Spacing = 24 },
        new Stagenode("Stone", Rect.Around(0, 0, 80, 80)) { new Picture(StoneArt.Glass[name.Length % 6]) },
        new Stagenode("Name")
        {
            new Label(CombinedText.Untranslated(name), BoardTypography.Name) { Align = TextAlign.Left, Fit = TextFit.Shrink }, new LayoutItem { Flexible = 1 },
        },
        new Stagenode("Points") { new Label(CombinedText.Untranslated(points), BoardTypography.Number) },
    };

    /// <summary>
    /// The stones have no rectangles, since the grid gives each of them a cell of 120.
    /// </summary>
    private static Stagenode Grid()
    {
        var grid = new Stagenode("Grid") { new GridGroup { CellSize = new(120), Spacing = 24 } };
        for (var i = 0; i < 9; i++) grid.Add(new Stagenode("Stone") { new Picture(StoneArt.Glass[i % 6]) });
        return grid;
    }

    private static IEnumerable<Stagenode> Scrolling()
    {
        yield return ArtEntries.Backdrop();
        // The width of 880 is that of the view, which is the panel's 920 less 20 on either side.
        // The height grows with the rows.
        var list = new Stagenode("Content", Rect.Around(0, 0, 880, 0)) { new VerticalGroup { Padding = new(24), Spacing = 24, Stretches = true } };
        for (var i = 1; i <= 30; i++)
        {
            // Multiplying by 37 and keeping two digits gives varied points that are the same each
            // time: 37 for level 1, 74 for level 2 and 11 for level 3.
            var row = Player($"Level {i}", $"{i * 37 % 100}");
            // Makes the row a button, so that pressing and dragging can be tried on the same spot.
            row.Add(new Button());
            list.Add(row);
        }
        yield return new Stagenode("Panel", Rect.Around(0, 200, 920, 1240))
        {
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            new Stagenode("View") { new Mask { Corner = 44 }, new ScrollView { Content = list }, list }.Fill(20),
        };

        // Here the width is left open. 18 stones of 160 with their gaps and padding come to 3504,
        // far more than the 1000 that are visible.
        var strip = new Stagenode("Content", Rect.Around(0, 0, 0, 260)) { new HorizontalGroup { Padding = new(40), Spacing = 32 } };
        for (var i = 0; i < 18; i++) strip.Add(new Stagenode("Stone", Rect.Around(0, 0, 160, 160)) { new Picture(StoneArt.Glass[i % 6]), new Button() });
        yield return new Stagenode("Strip", Rect.Around(0, -640, 1000, 260))
        {
            new Picture(SlabArt.Socket), new Mask { Corner = 44 }, new ScrollView { Content = strip, Horizontal = true, Vertical = false }, strip,
        };
    }

    /// <summary>
    /// Moves the visible part of a picture sideways. The position follows from the clock rather
    /// than from a sum over frames, so the speed doesn't depend on the frame rate.
    /// </summary>
    private sealed class Drift(RawPicture picture) : Stagelet
    {
        protected override void Update() => picture.Part = picture.Part with { X = (float)Stage.Clock.Time * .1f };
    }

    private static IEnumerable<Stagenode> Lines()
    {
        yield return ArtEntries.Backdrop();
        var wave = new Vector2[400];
        // Points are 2 units apart, from -400 to 398. The height of 120 plus half the line's width
        // of 28 stays within the node, which reaches 150 up and down.
        for (var i = 0; i < wave.Length; i++) wave[i] = new(i * 2 - 400, MathF.Sin(i * .03f) * 120);
        // The line starts with the end colour at zero opacity, so only its opacity changes along
        // the way and not its hue.
        yield return new Stagenode("Fading", Rect.Around(0, 600, 900, 300))
        {
            new Line(wave) { Width = 28, Color = (Color)Palette.Sun with { A = 0 }, EndColor = Palette.Sun },
        };
        yield return new Stagenode("Path", Rect.Around(0, 200, 900, 300))
        {
            new Line(new(-380, -90), new(-120, 90), new(140, -90), new(380, 90)) { Width = 40, Color = Palette.Lilac },
        };

        // The surface is disposed when the enumeration ends. The snapshot is an image of its own
        // that the pictures can go on using.
        using var surface = SKSurface.Create(new SKImageInfo(200, 200));
        foreach (var (place, stone) in new[] { (new SKPoint(60, 60), 0), (new SKPoint(150, 150), 2) })
        {
            using var paint = new SKPaint { IsAntialias = true, Color = Palette.Stones[stone] };
            surface.Canvas.DrawCircle(place, stone == 0 ? 50 : 30, paint);
        }
        // A part larger than 1 repeats the image, here 4 times across and 2 times down. In a node
        // of 800 by 400, each copy keeps its 200 by 200.
        var picture = new RawPicture(surface.Snapshot()) { Part = new(0, 0, 4, 2) };
        yield return new Stagenode("Repeating", Rect.Around(0, -350, 800, 400)) { picture, new Drift(picture) };
        // Shows the same image again, cut to a quarter. The part's y counts from the bottom while
        // Skia's counts from the top, so this part starts at 0 and holds just the small circle
        // drawn at 150, 150.
        yield return new Stagenode("Lower right quarter, tinted", Rect.Around(0, -720, 200, 200))
        {
            new RawPicture(picture.Image) { Part = new(.5f, 0, .5f, .5f), Color = Palette.Lilac },
        };
    }
}
