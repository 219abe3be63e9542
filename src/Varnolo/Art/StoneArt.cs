/*
 * Holds one array of sprites for each stone material, filled when the class is initialised. Each
 * array pairs a painter with a list of looks, and the private Paint method turns every look into a
 * sprite that calls the painter with its centre and radius. The order of the looks is the order of
 * the stones, which StoneSet reads by index; its miniature needs at least five.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The stones of all kinds, and their shadow. The colours of each kind differ enough in lightness for players who can't
/// distinguish red and green.
/// </summary>
public static class StoneArt
{
    /// <summary>
    /// Must stay above Candy: static fields are initialised in textual order, so Candy would
    /// otherwise copy a transparent default colour.
    /// </summary>
    private static readonly SKColor Sugar = new(0xFF, 0xF8, 0xEE);

    public static readonly Sprite[] Glass = Paint(Painters.Stone, Palette.Stones);

    /// <summary>
    /// The tuple type is spelled out because the compiler can't infer it from bare new(...)
    /// expressions.
    /// </summary>
    public static readonly Sprite[] Pearl = Paint<(SKColor Colour, SKColor Sheen)>(StonePainters.Pearl,
        (new(0xFB, 0xF4, 0xEC), new(0xF2, 0xB8, 0xD8)),
        (new(0xEE, 0x86, 0xA4), new(0xFF, 0xE3, 0x9E)),
        (new(0xE8, 0xB0, 0x40), new(0xFF, 0xF0, 0xB0)),
        (new(0x3E, 0x94, 0xB0), new(0xA8, 0xF0, 0xD0)),
        (new(0x4A, 0x42, 0x66), new(0x6F, 0xD8, 0xC0)));

    public static readonly Sprite[] Candy = Paint<(SKColor Swirl, SKColor Background)>(StonePainters.Candy,
        (new(0xF0, 0x2E, 0x56), Sugar),
        (new(0x2E, 0x8C, 0xF0), Sugar),
        (new(0xFF, 0xB0, 0x20), new(0xFF, 0xF0, 0x9A)),
        (new(0x7A, 0x2E, 0xC0), new(0xF0, 0x9A, 0xE0)),
        (new(0x1E, 0x9E, 0x6A), new(0xC8, 0xF5, 0x8A)));

    public static readonly Sprite[] Metal = Paint(StonePainters.Metal,
        new SKColor(0xE6, 0xEC, 0xF6), new SKColor(0xFF, 0xBE, 0x2E), new SKColor(0xE0, 0x6A, 0x3C), new SKColor(0x2F, 0x78, 0xE0), new SKColor(0x55, 0x52, 0x68));

    /// <summary>
    /// Stars must be 1 to 3, as the painter uses Stars - 1 as an index into its three
    /// constellations.
    /// </summary>
    public static readonly Sprite[] Night = Paint<(SKColor Sky, SKColor Star, int Stars)>(StonePainters.Night,
        (new(0x2A, 0x4C, 0xD6), new(0xFF, 0xE0, 0x7A), 1),
        (new(0xF0, 0x9A, 0x78), new(0xFF, 0xF6, 0xD8), 2),
        (new(0x1C, 0x96, 0x84), new(0xC8, 0xFF, 0xE6), 3),
        (new(0x1C, 0x16, 0x30), new(0xE8, 0xEA, 0xFF), 1),
        (new(0xA4, 0x2A, 0x76), new(0xFF, 0xC0, 0xE0), 2));

    /// <summary>
    /// Red and green also seed the speckles and the flattening, so changing either rearranges them,
    /// while changing blue only recolours the stone.
    /// </summary>
    public static readonly Sprite[] Pebble = Paint(StonePainters.Pebble,
        new SKColor(0xF2, 0xE8, 0xD8), new SKColor(0xE0, 0xA0, 0x5A), new SKColor(0x8F, 0xB4, 0x8A), new SKColor(0xB0, 0x4E, 0x3C), new SKColor(0x4A, 0x5A, 0x78));

    public static readonly Sprite[] Jewel = Paint(StonePainters.Jewel,
        new SKColor(0xE4, 0x1C, 0x4C), new SKColor(0x3A, 0x82, 0xFF), new SKColor(0xFF, 0xB8, 0x24), new SKColor(0x10, 0xA8, 0x64), new SKColor(0xD4, 0xE6, 0xFA));

    /// <summary>
    /// Here each look is itself a painter, so the lambda just calls it. The miniature shows the
    /// first five, which leaves out the sixth.
    /// </summary>
    public static readonly Sprite[] Friends = Paint<Action<SKCanvas, SKPoint, float>>(static (canvas, centre, radius, paint) => paint(canvas, centre, radius),
        Critters.Fox, Critters.Panda, Critters.Frog, Critters.Penguin, Critters.Pig, Critters.Chick);

    public static readonly Sprite Shadow = new(static (canvas, area) =>
    {
        // The blur grows with the stone: a width of 100 gives a circle of radius 47 and a blur of
        // 14. It's centred here; StoneSet shifts the area down.
        var radius = area.Width / 2;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, radius * .28f);
        using var paint = Painters.Brush(Palette.Night.WithAlpha(150), blur);
        canvas.DrawCircle(area.MidX, area.MidY, radius * .94f, paint);
    }) { Bleed = 24 };

    /// <summary>
    /// The radius comes from the width alone, so areas should be square.
    /// </summary>
    private static Sprite[] Paint<T>(Action<SKCanvas, SKPoint, float, T> painter, params T[] looks) =>
        [.. looks.Select(look => new Sprite((canvas, area) => painter(canvas, new(area.MidX, area.MidY), area.Width / 2, look)) { Bleed = 2 })];
}
