using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The boards: slabs of different stuff and the hollows that stones lie in.</summary>
public static class BoardArt
{
    private const float Corner = 150;
    private const float PitCorner = 72;

    public static readonly Sprite Wood = Slab(new(
        [new(0xF0, 0xB1, 0x6C), new(0xDC, 0x95, 0x51), new(0xC8, 0x79, 0x37)],
        [new(0x8A, 0x4A, 0x1E), new(0x66, 0x30, 0x10)],
        new(0xFF, 0xE4, 0xB8, 220), BoardPatterns.Grain));

    public static readonly Sprite Marble = Slab(new(
        [new(0x54, 0x4C, 0x86), new(0x3A, 0x34, 0x68), new(0x2A, 0x25, 0x52)],
        [new(0x1E, 0x19, 0x40), new(0x12, 0x0E, 0x2A)],
        new(0xC9, 0xC8, 0xFF, 200), BoardPatterns.Veins));

    public static readonly Sprite Toy = Slab(new(
        [new(0xFF, 0xE9, 0xC9), new(0xFB, 0xD9, 0xAE), new(0xF3, 0xC2, 0x93)],
        [new(0xE0, 0x74, 0x66), new(0xB4, 0x4A, 0x50)],
        new(0xFF, 0xFF, 0xFF, 235), BoardPatterns.Paint));

    public static readonly Sprite Hollow = Pit(HollowColours.Wood);
    public static readonly Sprite MarbleHollow = Pit(new(new(0x10, 0x0C, 0x2C), new(0x35, 0x37, 0x7E), new(0x05, 0x03, 0x14, 200), new(0xB4, 0xBC, 0xFF)));
    public static readonly Sprite ToyHollow = Pit(new(new(0x2B, 0x5E, 0x79), new(0x3F, 0x8C, 0x9C), new(0x10, 0x2C, 0x42, 170), new(0xFF, 0xFF, 0xFF)));

    /// <param name="Face">From top to bottom.</param>
    /// <param name="Side">The edge below the face.</param>
    /// <param name="Rim">The light on the upper edge.</param>
    private sealed record Stuff(SKColor[] Face, SKColor[] Side, SKColor Rim, Action<SKCanvas, SKRect> Pattern)
    {
        public const float Depth = 50;
    }

    private static Sprite Pit(HollowColours colours) =>
        new((canvas, area) => Painters.Hollow(canvas, area, Math.Min(area.Height / 2, PitCorner), colours)) { Bleed = 8 };

    private static Sprite Slab(Stuff stuff) => new((canvas, area) =>
    {
        using var shape = Painters.Rounded(area, Corner);
        Painters.Shadow(canvas, shape, Stuff.Depth + 18, 30, 150);
        using (var side = Painters.Rounded(new(area.Left, area.Top + Stuff.Depth, area.Right, area.Bottom + Stuff.Depth), Corner))
            Painters.Fill(canvas, side, Painters.Vertical(area, stuff.Side));

        Painters.Fill(canvas, shape, Painters.Vertical(area, stuff.Face));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        stuff.Pattern(canvas, area);
        canvas.Restore();
        Painters.Rim(canvas, area, Corner, 5, stuff.Rim, stuff.Rim.WithAlpha(0));
    }) { Bleed = 110 };
}
