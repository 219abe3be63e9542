/*
 * Paints the surfaces of several boards, one static class for each, with a Paint method that draws
 * straight onto the given canvas within the given area. The classes do not call each other and
 * keep nothing between calls; what they share are the helpers Painters, Plates, Palette and
 * BoardArt. Each Paint puts broad clouds or sheens down first and details on top, so the order of
 * the calls is the order of the layers. Random numbers come from fixed seeds, so repeated calls
 * with the same area give the same picture. Canvas moves are undone before a method returns.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Shallow water: the sun draws a net of light on the sand.</summary>
internal static class LagoonArt
{
    /// <summary>
    /// X and Y are shares of the area, and Colour is an index into Palette.Stones. The fish is
    /// drawn with its nose to the right and positive degrees turn clockwise, so 76 points it almost
    /// straight down and -70 upward.
    /// </summary>
    private static readonly (float X, float Y, float Degrees, int Colour)[] Fish =
    [
        (.495f, .25f, 76, 5), (.5f, .475f, -70, 2), (.51f, .71f, 106, 5), (.075f, .155f, 40, 2), (.925f, .845f, 215, 1),
    ];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(300, 260), new SKColor(0xFF, 0xF0, 0xC0), .55f, seed: 12);
        Painters.Clouds(canvas, area, new(260, 340), new SKColor(0x08, 0x68, 0x9C), .5f, seed: 5);
        // The dark net is the shadow of the light one: it is wider, lies 9 lower and is painted
        // first. Size and seed must be the same in both calls, or the shadow would belong to a
        // different net.
        Painters.Web(canvas, area, new(150, 120), new SKColor(0x0A, 0x70, 0x98, 90), .16f, seed: 3, new(0, 9));
        Painters.Web(canvas, area, new(150, 120), new SKColor(0xF4, 0xFF, 0xF0, 215), .085f, seed: 3);
        foreach (var (x, y, degrees, colour) in Fish) PaintFish(canvas, new(area.Left + x * area.Width, area.Top + y * area.Height), degrees, Palette.Stones[colour]);
    }

    private static void PaintFish(SKCanvas canvas, SKPoint at, float degrees, SKColor colour)
    {
        using var builder = new SKPathBuilder();
        // The outline runs from the nose at x 26 over the back to the tail at -30 and returns
        // mirrored along the belly. That is 56 units, or 84 after the scaling by 1.5.
        builder.MoveTo(26, 0);
        builder.QuadTo(6, -17, -14, -3);
        builder.LineTo(-30, -13);
        builder.QuadTo(-24, 0, -30, 13);
        builder.LineTo(-14, 3);
        builder.QuadTo(6, 17, 26, 0);
        builder.Close();
        using var fish = builder.Detach();
        canvas.Save();
        canvas.Translate(at);
        canvas.Scale(1.5f);
        canvas.RotateDegrees(degrees);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4);
        using (var shadow = new SKPaint { IsAntialias = true, Color = new(0x04, 0x40, 0x60, 120), MaskFilter = blur })
        {
            canvas.Save();
            // Turning back before the move makes the shadow fall down and to the right whichever
            // way the fish swims; the second turn then gives it the direction of the fish again.
            // Under the scale of 1.5 the offset of 6, 20 becomes 9, 30 on the canvas.
            canvas.RotateDegrees(-degrees);
            canvas.Translate(6, 20);
            canvas.RotateDegrees(degrees);
            canvas.DrawPath(fish, shadow);
            canvas.Restore();
        }
        // This gradient runs from back to belly in the axes of the fish, so unlike the shadow it
        // turns with it.
        Painters.Fill(canvas, fish, SKShader.CreateLinearGradient(new(0, -15), new(0, 15), [colour.Toward(SKColors.White, .5f), colour, colour.Shaded(.35f)], SKShaderTileMode.Clamp));
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha(210) };
        canvas.DrawOval(2, 0, 3.5f, 10, paint);
        paint.Color = Palette.Night;
        canvas.DrawCircle(15, -3, 2.6f, paint);
        canvas.Restore();
    }
}

/// <summary>Cracks that were filled with gold: the mended place is the most beautiful one.</summary>
internal static class GoldSeams
{
    private static readonly SKColor[] Gold = [new(0xFF, 0xF2, 0xB8), new(0xF2, 0xB8, 0x3C), new(0xC8, 0x82, 0x1C)];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(420, 380), new SKColor(0xFF, 0xFF, 0xFF), .5f, seed: 6);
        Painters.Clouds(canvas, area, new(300, 500), new SKColor(0xD8, 0x6A, 0x9A), .28f, seed: 14);

        using var builder = new SKPathBuilder();
        var random = new System.Random(17);
        // The remainder joins the last corner to the first, so the closing edge of each piece is
        // offered too.
        foreach (var piece in Plates.Split(area, 330, seed: 23))
            for (var i = 0; i < piece.Length; i++) Crack(builder, random, piece[i], piece[(i + 1) % piece.Length]);
        using var seams = builder.Detach();

        // A wide dark line, painted 4 lower, gives the seams depth before the gold covers its
        // middle.
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round, StrokeWidth = 13, Color = new(0x8C, 0x2C, 0x50, 110) };
        canvas.Save();
        canvas.Translate(0, 4);
        canvas.DrawPath(seams, paint);
        canvas.Restore();
        // Mirror runs the colours forth and back along the slant, so the glint returns about every
        // 428 units. The paint turns opaque white together with the shader, because its alpha also
        // applies to a shader and the 110 from the shadow would leave the gold translucent.
        using var gold = SKShader.CreateLinearGradient(new(area.Left, area.Top), new(area.Left + 130, area.Top + 170), Gold, SKShaderTileMode.Mirror);
        (paint.StrokeWidth, paint.Color, paint.Shader) = (10, SKColors.White, gold);
        canvas.DrawPath(seams, paint);
        // Moves the thin highlight toward the upper left of the seam. There is no Save here, so
        // the opposite move at the end has to match this one exactly.
        canvas.Translate(-1, -2);
        (paint.StrokeWidth, paint.Shader, paint.Color) = (2.5f, null, SKColors.White.WithAlpha(190));
        canvas.DrawPath(seams, paint);
        canvas.Translate(1, 2);
    }

    /// <summary>Every crack is the edge of two pieces and comes twice; one is enough.</summary>
    private static void Crack(SKPathBuilder builder, System.Random random, SKPoint from, SKPoint to)
    {
        // Only edges that run to the right, or straight down, are drawn. Two neighbours walk their
        // common edge in opposite directions, so of 10,5 to 40,5 and its reverse only the first
        // passes. This relies on pieces that go round the same way and share exact corners.
        if (from.X > to.X || from.X == to.X && from.Y > to.Y) return;
        // An edge of 250 gets four steps and so three bends; one shorter than 120 stays a straight
        // line.
        var steps = Math.Max(1, (int)(SKPoint.Distance(from, to) / 60));
        var way = to - from;
        builder.MoveTo(from);
        for (var i = 1; i < steps; i++)
        {
            // The second value moves a bend at right angles to the edge by at most .07 of its
            // length, 17.5 for an edge of 250. The two ends are never moved, so cracks still meet
            // at the corners.
            var (share, aside) = (i / (float)steps, (random.NextSingle() - .5f) * .14f);
            builder.LineTo(from.X + way.X * share - way.Y * aside, from.Y + way.Y * share + way.X * aside);
        }
        builder.LineTo(to);
    }
}

/// <summary>Splits that catch the light, bubbles from another age, and frost along the edge.</summary>
internal static class IceArt
{
    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(260, 420), new SKColor(0x4A, 0x96, 0xE4), .6f, seed: 2);

        // One sequence feeds the pieces and then the bubbles, so an extra draw inside the first
        // loop also moves every bubble.
        var random = new System.Random(5);
        using var paint = new SKPaint { IsAntialias = true };
        foreach (var piece in Plates.Split(area, 210, seed: 8))
        {
            using var shape = Plates.Shape(piece, 0);
            // The light fades from the first corner to the one halfway round, for six corners from
            // index 0 to 3.
            var (from, to) = (piece[0], piece[piece.Length / 2]);
            var light = SKColors.White.WithAlpha((byte)(30 + random.Next(190)));
            Painters.Fill(canvas, shape, SKShader.CreateLinearGradient(from, to, [light, light.WithAlpha(0)], SKShaderTileMode.Clamp));
            (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 3, SKColors.White.WithAlpha((byte)(60 + random.Next(150))));
            // Only two edges catch the light, which needs a piece of at least three corners.
            canvas.DrawLine(piece[0], piece[1], paint);
            canvas.DrawLine(piece[1], piece[2], paint);
        }

        // The loop above leaves the paint set to stroke, which would turn the bubbles into rings.
        paint.Style = SKPaintStyle.Fill;
        for (var i = 0; i < 60; i++)
        {
            // Multiplying two random numbers favours small bubbles: radii lie between 2 and 7, but
            // two middling values of .5 give only 3.25.
            var (x, y, radius) = (area.Left + random.NextSingle() * area.Width, area.Top + random.NextSingle() * area.Height, 2 + 5 * random.NextSingle() * random.NextSingle());
            paint.Color = SKColors.White.WithAlpha(150);
            canvas.DrawCircle(x, y, radius, paint);
        }
        // Six flakes stand in the middle column from .22 to about .80 of the height, large and
        // small by turns, each turned 13 degrees further than the last.
        for (var i = 0; i < 6; i++) PaintFlake(canvas, new(area.MidX, area.Top + area.Height * (.22f + i * .1165f)), i % 2 == 0 ? 30 : 20, i * 13);
        PaintFrost(canvas, area);
    }

    private static void PaintFlake(SKCanvas canvas, SKPoint at, float radius, float degrees)
    {
        using var builder = new SKPathBuilder();
        for (var arm = 0; arm < 6; arm++)
        {
            var angle = arm * MathF.Tau / 6;
            builder.MoveTo(0, 0);
            builder.LineTo(At(angle, 1));
            foreach (var share in (ReadOnlySpan<float>)[.45f, .72f])
            {
                // The twigs spread less toward the tip of the arm, .27 radians at .45 but .16 at
                // .72, and the outer ones end at .96, just short of the arm itself.
                builder.MoveTo(At(angle - .42f * (1.1f - share), share + .24f));
                builder.LineTo(At(angle, share));
                builder.LineTo(At(angle + .42f * (1.1f - share), share + .24f));
            }
        }
        using var flake = builder.Detach();
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = 4, Color = new(0x3C, 0x86, 0xD8, 130) };
        canvas.Save();
        // The move by 3 comes before the rotation, so the shade lies straight below the flake at
        // any angle.
        canvas.Translate(at.X, at.Y + 3);
        canvas.RotateDegrees(degrees);
        canvas.DrawPath(flake, paint);
        canvas.Restore();
        canvas.Save();
        canvas.Translate(at);
        canvas.RotateDegrees(degrees);
        paint.Color = SKColors.White;
        canvas.DrawPath(flake, paint);
        canvas.Restore();

        // Angle 0 points up and grows clockwise, hence sine for x and the negative cosine for y:
        // at 60 degrees and radius 30 the end of an arm is at 26, -15. Scaling the points and not
        // the canvas keeps the stroke at 4 for both sizes.
        SKPoint At(float angle, float share) => new(MathF.Sin(angle) * share * radius, -MathF.Cos(angle) * share * radius);
    }

    private static void PaintFrost(SKCanvas canvas, SKRect area)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 22);
        // The stroke is centred on the border, so 32 of its 64 lie inside the area, and the blur
        // lets them fade toward the middle.
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 64, Color = SKColors.White.WithAlpha(210), MaskFilter = blur };
        canvas.DrawRoundRect(area, BoardArt.Corner, BoardArt.Corner, paint);
    }
}

/// <summary>Cooled plates of stone over a fire that is hot here and dying there.</summary>
internal static class EmberArt
{
    private static readonly SKColor Stone = new(0x2E, 0x28, 0x3A), Soot = new(0x17, 0x10, 0x1E), Ash = new(0x8A, 0x82, 0xA6);

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(230, 230), new SKColor(0xFF, 0xF0, 0x90), .9f, seed: 7);
        Painters.Clouds(canvas, area, new(330, 300), new SKColor(0x50, 0x0C, 0x18), 1.5f, seed: 15);
        // Sits on the shared paint, so the fill, the glow and the rim all get the same rounded
        // corners.
        using var rounding = SKPathEffect.CreateCorner(10);
        using var glow = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 10);
        using var paint = new SKPaint { IsAntialias = true, PathEffect = rounding };
        foreach (var piece in Plates.Split(area, 168, seed: 4))
        {
            // The inset of 5 leaves joints between the plates, where the fire painted before them
            // shows through.
            using var plate = Plates.Shape(piece, 5);
            var bounds = plate.Bounds;
            using var stone = Painters.Vertical(bounds, Stone.Toward(Ash, .22f), Stone, Soot);
            (paint.Style, paint.Shader, paint.MaskFilter, paint.Color) = (SKPaintStyle.Fill, stone, null, SKColors.Black);
            // One paint serves three passes, so each sets whatever the pass before would spoil.
            // With a shader only the alpha of the colour counts, and black is simply opaque here.
            canvas.DrawPath(plate, paint);

            // The fire shines on the edges from below, the evening from above.
            canvas.Save();
            // Keeps the inner half of the stroke, 7 of 14, so the glow lies on the plate and does
            // not spill into the joints.
            canvas.ClipPath(plate, antialias: true);
            (paint.Style, paint.Shader, paint.MaskFilter, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, null, glow, 14, new(0xFF, 0x48, 0x18, 110));
            canvas.DrawPath(plate, paint);
            canvas.Restore();
            // Fades out on the way down, so only the upper part of the outline gets the pale rim.
            using var rim = Painters.Vertical(bounds, Ash.WithAlpha(150), Ash.WithAlpha(0), Ash.WithAlpha(0));
            (paint.Shader, paint.MaskFilter, paint.StrokeWidth, paint.Color) = (rim, null, 3, SKColors.Black);
            canvas.DrawPath(plate, paint);
        }
        // Comes after the plates so that the soot also settles on them.
        Painters.Clouds(canvas, area, new(34, 30), Soot, .4f, seed: 3);
    }
}

/// <summary>Polished gold: bands of light across it, and what a goldsmith has engraved.</summary>
internal static class GoldArt
{
    private static readonly SKColor Deep = new(0x8E, 0x4C, 0x0C), Bright = new(0xFF, 0xF8, 0xD0);

    /// <summary>
    /// One position for each colour of the sheen in Paint; SkiaSharp rejects a gradient whose two
    /// counts differ.
    /// </summary>
    private static readonly float[] SheenAt = [0, .18f, .3f, .42f, .6f, .72f, .8f, 1];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        using (var sheen = SKShader.CreateLinearGradient(new(area.Left, area.Top), new(area.Right, area.Top + area.Width * 1.3f),
            [Deep.WithAlpha(90), Bright.WithAlpha(190), Bright.WithAlpha(0), Deep.WithAlpha(120), Bright.WithAlpha(20), Bright.WithAlpha(230), Bright.WithAlpha(0), Deep.WithAlpha(90)], SheenAt, SKShaderTileMode.Mirror))
        using (var paint = new SKPaint { Shader = sheen })
            canvas.DrawRect(area, paint);
        using var builder = new SKPathBuilder();
        // Taking the inset off the radius as well keeps both lines concentric with the corner of
        // the board. BoardArt.Corner has to exceed 42 for the inner line to stay round.
        foreach (var inset in (ReadOnlySpan<float>)[26, 42])
            builder.AddRoundRect(SKRect.Inflate(area, -inset, -inset), BoardArt.Corner - inset, BoardArt.Corner - inset, SKPathDirection.Clockwise);
        using (var frame = builder.Detach()) Engrave(canvas, frame);

        // A laurel grows from both ends toward the jewel in the middle.
        var (middle, reach) = (area.Top + area.Height * .5133f, area.Height * .36f);
        // Starts at 62 to leave room for the jewel, whose setting has a radius of 34. For a height
        // of 1000 the reach is 360, so the last leaves are at 341: ten steps of four leaves each.
        for (var away = 62f; away < reach; away += 31)
            foreach (var way in (ReadOnlySpan<int>)[-1, 1])
                foreach (var side in (ReadOnlySpan<int>)[-1, 1]) PaintLeaf(canvas, new(area.MidX, middle + way * away), side, way);
        Jewel(canvas, new(area.MidX, middle), 27, Palette.Stones[1]);
    }

    private static void PaintLeaf(SKCanvas canvas, SKPoint at, int side, int way)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(at);
        // Side mirrors the leaf left and right, way above and below the middle. The tip always
        // points back toward the jewel: for 1 and 1 it lies 31 to the right of the base and 26
        // above it.
        builder.QuadTo(at.X + side * 30, at.Y + way * 6, at.X + side * 31, at.Y - way * 26);
        builder.QuadTo(at.X + side * 6, at.Y - way * 24, at.X, at.Y);
        builder.Close();
        using var leaf = builder.Detach();
        canvas.Save();
        canvas.Translate(0, 4);
        using (var shade = new SKPaint { IsAntialias = true, Color = Deep.WithAlpha(200) }) canvas.DrawPath(leaf, shade);
        canvas.Restore();
        Painters.Fill(canvas, leaf, Painters.Vertical(leaf.Bounds, Bright, new(0xFF, 0xD0, 0x58), new(0xD8, 0x8E, 0x20)));
    }

    /// <summary>
    /// The bright copy lies 3 below the dark line, like light on the lower edge of a groove, so the
    /// lines look cut in. PaintLeaf has its dark copy below instead and looks raised.
    /// </summary>
    private static void Engrave(SKCanvas canvas, SKPath lines)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = 6, Color = Bright.WithAlpha(210) };
        canvas.Save();
        canvas.Translate(0, 3);
        canvas.DrawPath(lines, paint);
        canvas.Restore();
        paint.Color = Deep.WithAlpha(220);
        canvas.DrawPath(lines, paint);
    }

    private static void Jewel(SKCanvas canvas, SKPoint at, float radius, SKColor colour)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = Deep };
        // The setting is built from shrinking circles. For radius 27 the dark one has 34 and lies
        // 2 lower, the bright one 32, so the dark rim is 4 wide at the bottom and vanishes at the
        // top.
        canvas.DrawCircle(at.X, at.Y + 2, radius + 7, paint);
        paint.Color = Bright;
        canvas.DrawCircle(at.X, at.Y, radius + 5, paint);
        Painters.Stone(canvas, at, radius, colour);
    }
}
