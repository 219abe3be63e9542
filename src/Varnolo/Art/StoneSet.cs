using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>A set of stones that players can choose. Its colours also differ in lightness, for players who can't distinguish red and green.</summary>
/// <param name="Id">The name that identifies the set in players' collections.</param>
public sealed record StoneSet(string Id, params Sprite[] Stones)
{
    public static readonly StoneSet Glass = new("Glass", StoneArt.Glass);

    public static readonly StoneSet[] All =
    [
        Glass,
        new("Pearl", StoneArt.Pearl),
        new("Candy", StoneArt.Candy),
        new("Metal", StoneArt.Metal),
        new("Night", StoneArt.Night),
        new("Pebble", StoneArt.Pebble),
        new("Jewel", StoneArt.Jewel),
        new("Friends", StoneArt.Friends),
    ];

    private static readonly SpriteSet<StoneSet> Miniatures = new(static set =>
        new((canvas, area) => Paint(canvas, area, set)) { Bleed = 24, Size = new(172, 218) });

    // The centres of five stones as fractions of the picture, from back to front.
    private static readonly SKPoint[] Positions = [new(.25f, .2f), new(.75f, .2f), new(.5f, .5f), new(.25f, .8f), new(.75f, .8f)];

    /// <summary>A picture of five stones from the set.</summary>
    public Sprite Miniature => Miniatures[this];

    /// <summary>Returns the set with this name, or the default one if it doesn't exist.</summary>
    public static StoneSet Find(string id) => Array.Find(All, set => set.Id == id) ?? Glass;

    private static void Paint(SKCanvas canvas, SKRect area, StoneSet set)
    {
        var size = area.Width * .48f;
        foreach (var (i, position) in Positions.Index())
        {
            var stone = SKRect.Create(area.Left + position.X * area.Width - size / 2, area.Top + position.Y * area.Height - size / 2, size, size);
            StoneArt.Shadow.PaintOn(canvas, stone with { Location = new(stone.Left, stone.Top + size * .14f) });
            set.Stones[i].PaintOn(canvas, stone);
        }
    }
}
