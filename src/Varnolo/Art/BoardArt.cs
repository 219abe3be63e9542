using SkiaSharp;
using Stagix;
using Varnolo.Art.Boards;

namespace Varnolo.Art;

/// <summary>The slabs that boards are made of and the hollows that stones lie in.</summary>
public static class BoardArt
{
    private const float Corner = 150;
    private const float Depth = 50;

    public static readonly Sprite Wood = Slab(WoodBoard.Paint, new(0x96, 0x53, 0x24), new(0x5E, 0x2C, 0x0E), new(0xFF, 0xE8, 0xC2));
    public static readonly Sprite Hollow = Carved(HollowColours.Wood);

    public static readonly Sprite Marble = Slab(MarbleBoard.Paint, new(0x3A, 0x3A, 0x78), new(0x12, 0x10, 0x30), new(0xC4, 0xCC, 0xFF));
    public static readonly Sprite MarbleHollow = Carved(HollowColours.Marble);

    public static readonly Sprite Toy = Slab(ToyBoard.Paint, new(0xF0, 0x8F, 0x8C), new(0xB8, 0x4F, 0x6B), SKColors.White);
    public static readonly Sprite ToyHollow = Carved(HollowColours.Lagoon);
    public static readonly Sprite ToyStore = Carved(HollowColours.Berry);

    private static Sprite Carved(HollowColours colours) =>
        new((canvas, area) => Painters.Hollow(canvas, area, Math.Min(area.Height / 2, 72), colours)) { Bleed = 8 };

    /// <param name="face">Fills the upper side; what it paints beyond the rounded corners is cut away.</param>
    private static Sprite Slab(Action<SKCanvas, SKRect> face, SKColor sideTop, SKColor sideFoot, SKColor light) => new((canvas, area) =>
    {
        using var shape = Painters.Rounded(area, Corner);
        Painters.Shadow(canvas, shape, Depth + 18, 30, 150);

        var below = SKRect.Create(area.Left, area.Top + Depth, area.Width, area.Height);
        using (var side = Painters.Rounded(below, Corner))
            Painters.Fill(canvas, side, Painters.Vertical(new(0, below.Bottom - Corner, 0, below.Bottom), sideTop, sideFoot));

        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        face(canvas, area);
        canvas.Restore();
        PaintEdge(canvas, area, light);
    }) { Bleed = 110 };

    // The edge is rounded off: it catches the light above and at the sides, and a last thin line of it below.
    private static void PaintEdge(SKCanvas canvas, SKRect area, SKColor light)
    {
        Painters.Rim(canvas, area, Corner, 10, light.WithAlpha(70), light.WithAlpha(0));
        Painters.Rim(canvas, area, Corner, 4, light.WithAlpha(235), light.WithAlpha(50));
    }
}
