using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The boards: slabs of different materials, and the hollows for the stones.</summary>
internal static class BoardArt
{
    internal const float Corner = 150, PitCorner = 72;

    /// <summary>The middle between all pits on an upright board, as a fraction of its height.</summary>
    internal const float PitMiddle = .5133f;

    public static readonly Sprite Wood = Slab(new(
        Face: [new(0xF4, 0xB8, 0x73), new(0xDE, 0x97, 0x52), new(0xC6, 0x76, 0x35)],
        Side: [new(0x96, 0x53, 0x24), new(0x5E, 0x2C, 0x0E)],
        Rim: new(0xFF, 0xE8, 0xC2),
        BoardPatterns.Grain));

    public static readonly Sprite Marble = Slab(new(
        Face: [new(0x40, 0x41, 0x7C), new(0x2A, 0x29, 0x5A), new(0x1B, 0x19, 0x40)],
        Side: [new(0x3A, 0x3A, 0x78), new(0x12, 0x10, 0x30)],
        Rim: new(0xC4, 0xCC, 0xFF),
        BoardPatterns.Veins));

    public static readonly Sprite Toy = Slab(new(
        Face: [new(0xFF, 0xF3, 0xE0), new(0xFF, 0xE6, 0xCF), new(0xF8, 0xD0, 0xBC)],
        Side: [new(0xF0, 0x8F, 0x8C), new(0xB8, 0x4F, 0x6B)],
        Rim: SKColors.White,
        BoardPatterns.PaintedFlowers));

    public static readonly Sprite Hollow = Pit(HollowColours.Wood);
    public static readonly Sprite MarbleHollow = Pit(
        new(Top: new(0x14, 0x0E, 0x3A), Bottom: new(0x4A, 0x3C, 0xC0), Shade: new(0x08, 0x05, 0x1E, 200), Lip: new(0xB9, 0xC6, 0xFF)));
    public static readonly Sprite ToyHollow = Pit(
        new(Top: new(0x1B, 0x5A, 0x73), Bottom: new(0x35, 0x8F, 0x9C), Shade: new(0x0A, 0x2C, 0x45, 170), Lip: SKColors.White));

    /// <param name="Face">The colours of the face, from top to bottom.</param>
    /// <param name="Side">The colours of the edge below the face.</param>
    /// <param name="Rim">The colour of the highlight on the rounded edge.</param>
    internal sealed record Material(SKColor[] Face, SKColor[] Side, SKColor Rim, Action<SKCanvas, SKRect> Pattern)
    {
        public const float Depth = 50;
    }

    internal static Sprite Pit(HollowColours colours) =>
        new((canvas, area) => Painters.Hollow(canvas, area, Math.Min(area.Height / 2, PitCorner), colours)) { Bleed = 8 };

    internal static Sprite Slab(Material material) => new((canvas, area) =>
    {
        using var shape = Painters.Rounded(area, Corner);
        Painters.Shadow(canvas, shape, Material.Depth + 18, softness: 30, strength: 150);
        var sideArea = area with { Top = area.Top + Material.Depth, Bottom = area.Bottom + Material.Depth };
        using (var side = Painters.Rounded(sideArea, Corner))
            Painters.Fill(canvas, side, Painters.Vertical(sideArea with { Top = sideArea.Bottom - Corner }, material.Side));

        Painters.Fill(canvas, shape, Painters.Vertical(area, material.Face));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        material.Pattern(canvas, area);
        canvas.Restore();
        Painters.Rim(canvas, area, Corner, width: 10, material.Rim.WithAlpha(70), material.Rim.WithAlpha(0));
        Painters.Rim(canvas, area, Corner, width: 4, material.Rim.WithAlpha(235), material.Rim.WithAlpha(50));
    }) { Bleed = 110 };

    internal static bool IsSideways(SKRect board) => board.Width > board.Height;

    /// <summary>Returns the place of an ornament. On a sideways board, it's beside the same pits as on an upright one.</summary>
    /// <param name="x">The place on an upright board, as a fraction of its width.</param>
    /// <param name="y">The place on an upright board, as a fraction of its height.</param>
    internal static SKPoint GetPlace(SKRect board, float x, float y) => IsSideways(board)
        // A sideways board is slightly longer, with the pits exactly in its middle.
        ? new(board.MidX + board.Width * .982f * (y - PitMiddle), board.Bottom - board.Height * x)
        : new(board.Left + board.Width * x, board.Top + board.Height * y);
}
