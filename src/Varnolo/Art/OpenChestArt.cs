/*
 * Paints an open chest as three sprites, so that a caller can draw other things between them. The
 * mouth is the same for all chests, while lids and bodies come from two sets with the chest look
 * as the key, which call PaintLid and PaintBody. The layers only fit because their coordinates
 * agree: the lid is cut at y = 356, the mouth ends at 380, and the gold band of the body covers
 * both edges from 332 to 400. Move one of these only together with the others.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The layers of an open chest, all of the same size, so that light and prizes can rise between them. From back to front: lid, mouth, prizes, body. On the
/// canvas of 640 × 640, the mouth is between y = 300 and 340.
/// </summary>
public static class OpenChestArt
{
    private static readonly ColorScheme Gold = ColorScheme.Sun;
    private static readonly SKColor Dark = new(0x3A, 0x12, 0x10), Lining = new(0xE0, 0x40, 0x58);
    /// <summary>
    /// The left edges of the straps, shared by lid and body so that they line up. A strap on the
    /// body is 72 wide, and the two mirror each other around x = 320: 122 + 72 = 194, and 640 - 194
    /// = 446.
    /// </summary>
    private static readonly float[] Straps = [122, 446];

    private static readonly SpriteSet<ChestLook> Lids = new(static chest => Shapes.Square(640, canvas => PaintLid(canvas, chest)));
    private static readonly SpriteSet<ChestLook> Bodies = new(static chest => Shapes.Square(640, canvas => PaintBody(canvas, chest)));

    public static readonly Sprite Mouth = Shapes.Square(640, static canvas =>
    {
        // The far edge is 504 wide and the near one 560, which gives the opening depth.
        using var mouth = Shapes.Polygon(rounding: 12, new(68, 300), new(572, 300), new(600, 380), new(40, 380));
        Painters.Fill(canvas, mouth, Painters.Vertical(new(0, 284, 0, 350), new SKColor(0xFF, 0xF6, 0xB8), new SKColor(0xFF, 0xC0, 0x38)));
    });

    public static Sprite Lid(ChestLook chest) => Lids[chest];

    public static Sprite Body(ChestLook chest) => Bodies[chest];

    /// <summary>
    /// Paints from the outside inwards: wood, gold frame, clasp, and then the lining over the
    /// middle of them. Neither of the two clips is undone, so each one limits everything painted
    /// after it.
    /// </summary>
    private static void PaintLid(SKCanvas canvas, ChestLook chest)
    {
        // The mouth hides the hinge and everything below it.
        canvas.ClipRect(new(-60, -60, 700, 356));
        var shell = new SKRect(10, 0, 630, 480);
        var gradientArea = new SKRect(0, 66, 0, 330);
        using (var outside = Painters.Rounded(shell, 128))
            Painters.Fill(canvas, outside, Painters.Vertical(gradientArea, chest.Wood.Toward(SKColors.White, .3f), chest.Wood, chest.Wood.Shaded(.4f)));
        Painters.Rim(canvas, shell, corner: 128, width: 4, SKColors.White.WithAlpha(190), SKColors.White.WithAlpha(0));
        // The frame leaves 18 units of wood free at the sides and 26 at the top. The lining later
        // covers its middle, so that 38 units of gold remain at the sides and 40 at the top.
        var frame = new SKRect(28, 26, 612, 470);
        SlabArt.Paint(canvas, frame, corner: 108, Gold, depth: 0);

        var clasp = new SKRect(272, 8, 368, 96);
        SlabArt.Paint(canvas, clasp, corner: 28, Gold, depth: 8);
        var slotInClasp = new SKRect(300, 28, 340, 44);
        using (var darkGold = Painters.Brush(Gold.Edge.Shaded(.4f))) canvas.DrawRoundRect(slotInClasp, 8, 8, darkGold);

        // The lining starts at y = 66 and hides the clasp from there down to 96, as if it were
        // fixed to the outside. The slot ends at 44 and stays visible.
        using var inside = Painters.Rounded(new(66, 66, 574, 460), 74);
        canvas.ClipPath(inside, antialias: true);
        Painters.Fill(canvas, inside, Painters.Vertical(gradientArea, Lining.Shaded(1), Lining.Shaded(.35f), Lining));
        foreach (var x in Straps)
        {
            // Both ends lie beyond the clips, so the strap runs across the whole visible lining
            // without showing its round corners.
            using var strap = Painters.Rounded(new(x + 2, 40, x + 70, 380), 8);
            Painters.Shadow(canvas, strap, drop: 0, softness: 8, strength: 140);
            Painters.Fill(canvas, strap, Painters.Vertical(gradientArea, Palette.Sun.Shaded(1), Palette.Sun.Shaded(.4f), Palette.Sun));
        }
        // The pen is centred on the outline and the clip removes the outer half, so about 30 of
        // the 60 units darken the lining. The straps are already there and get the same shadow.
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 20))
        using (var edgeShadow = Painters.Pen(Dark.WithAlpha(220), width: 60, blur))
            canvas.DrawPath(inside, edgeShadow);

        // Light from inside the chest on the lining.
        Painters.Fill(
            canvas, inside,
            Painters.Round(
                new(320, 400), 330, new SKColor(0xFF, 0xF4, 0xB0), new SKColor(0xFF, 0xD0, 0x50, 240), new SKColor(0xFF, 0x90, 0x28, 150),
                new SKColor(0xFF, 0x60, 0x20, 0)));
    }

    private static void PaintBody(SKCanvas canvas, ChestLook chest)
    {
        using (var front = Shapes.Polygon(rounding: 54, new(28, 350), new(612, 350), new(588, 632), new(52, 632)))
        {
            Painters.Shadow(canvas, front, drop: 18, softness: 16, strength: 200);
            Painters.Fill(canvas, front, Painters.Vertical(new(0, 370, 0, 632), chest.Wood.Toward(SKColors.White, .2f), chest.Wood, chest.Wood.Shaded(.45f)));
            // Only the planks may be clipped to the front. The band painted later is wider than
            // the front, and would lose its ends without the Restore.
            canvas.Save();
            canvas.ClipPath(front, antialias: true);
            PaintPlanks(canvas, chest.Wood);
            canvas.Restore();
        }

        foreach (var x in Straps)
        {
            var strap = new SKRect(x, 360, x + 72, 626);
            SlabArt.Paint(canvas, strap, corner: 16, Gold, depth: 8);
            foreach (var y in new[] { 444f, 516, 588 })
            {
                // A square of 22 with a corner of 11 is a circle. Its centre is at x + 36, the
                // middle of the strap.
                var rivet = new SKRect(x + 25, y - 11, x + 47, y + 11);
                SlabArt.Paint(canvas, rivet, corner: 11, Gold, depth: 4);
            }
        }
        // Painted after the straps, because it has to cover their upper ends, which start at y =
        // 360.
        var upperBand = new SKRect(0, 332, 640, 400);
        SlabArt.Paint(canvas, upperBand, corner: 28, Gold, depth: 12);
        using (var lockPlate = Shapes.Rounded(new(232, 344, 408, 520), topRadius: 36, bottomRadius: 80)) SlabArt.Paint(canvas, lockPlate, Gold, depth: 16);
        // The point (320, 432) is the centre of the lock plate and 176 is its width, so change
        // them together with the plate.
        ChestArt.PaintMark(canvas, chest, 320, 432, 176 / 30f);
    }

    /// <summary>
    /// Paints rectangles that reach beyond the front, and relies on the caller to clip them.
    /// </summary>
    private static void PaintPlanks(SKCanvas canvas, SKColor wood)
    {
        canvas.Save();
        // The lines of the grain are vertical, but the planks are horizontal. The area covers the whole front after this turn.
        canvas.RotateDegrees(90, 320, 480);
        // The area is 320 wide and 640 high around the pivot (320, 480). After the turn it covers
        // x from 0 to 640 and y from 320 to 640.
        BoardPatterns.Grain(canvas, new(160, 160, 480, 800));
        canvas.Restore();

        using var paint = new SKPaint { IsAntialias = true };
        foreach (var joint in new[] { 454f, 540 })
        {
            // A dark line with a thin light one directly below it looks like a groove lit from
            // above.
            paint.Color = wood.Shaded(.85f);
            canvas.DrawRect(0, joint, 640, 7, paint);
            paint.Color = SKColors.White.WithAlpha(70);
            canvas.DrawRect(0, joint + 7, 640, 3, paint);
        }
        // Darken both sides, so that the body looks round.
        SKColor dark = Dark.WithAlpha(130), clear = Dark.WithAlpha(0);
        // The gradient is 584 wide, so the stops .24 and .76 leave the middle clear from about x =
        // 168 to 472.
        using var sideShading = SKShader.CreateLinearGradient(new(28, 0), new(612, 0), [dark, clear, clear, dark], [0, .24f, .76f, 1], SKShaderTileMode.Clamp);
        paint.Shader = sideShading;
        // The alpha of the colour also applies to a shader. Without this line, the 70 from the
        // joints would make the shading much too weak.
        paint.Color = SKColors.Black;
        canvas.DrawRect(0, 330, 640, 310, paint);
    }
}
