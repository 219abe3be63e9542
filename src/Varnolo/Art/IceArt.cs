/*
 * Paints the ice of a board in one pass from back to front: clouds, cracked plates, bubbles, six
 * flakes and a frosted rim. Paint is the way in, and each private method adds one kind of detail
 * over what is already there. The cracks and the bubbles draw from one random generator, so their
 * order is part of the picture. The fixed seeds keep the ice the same at each repaint.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Ice with cracks that catch the light, old air bubbles, and frost along the edge.</summary>
internal static class IceArt
{
    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(260, 420), new SKColor(0x4A, 0x96, 0xE4), strength: .6f, seed: 2);

        // PaintCrack takes two numbers for each piece before PaintBubbles starts, so a different
        // number of plates, or one more call to the generator, moves the bubbles as well.
        var random = new System.Random(5);
        foreach (var piece in Plates.Split(area, 210, seed: 8)) PaintCrack(canvas, piece, random);
        PaintBubbles(canvas, area, random);
        // Large and small flakes alternate between the pits.
        for (var i = 0; i < 6; i++)
        {
            var centre = BoardArt.GetPlace(area, .5f, .22f + i * .1165f);
            PaintFlake(canvas, centre, radius: i % 2 == 0 ? 30 : 20, degrees: i * 13);
        }
        PaintFrost(canvas, area);
    }

    /// <summary>Paints the light in a piece of ice, and two of its edges.</summary>
    private static void PaintCrack(SKCanvas canvas, SKPoint[] piece, System.Random random)
    {
        using var shape = Plates.Shape(piece, 0);
        // The light fades from the first corner to the one halfway round: index 3 of six corners,
        // 2 of five. The edges below need at least three corners.
        var oppositeCorner = piece[piece.Length / 2];
        var light = SKColors.White.WithAlpha((byte)(30 + random.Next(190)));
        Painters.Fill(canvas, shape, SKShader.CreateLinearGradient(piece[0], oppositeCorner, [light, light.WithAlpha(0)], SKShaderTileMode.Clamp));
        using var edge = Painters.Pen(SKColors.White.WithAlpha((byte)(60 + random.Next(150))), width: 3);
        canvas.DrawLine(piece[0], piece[1], edge);
        canvas.DrawLine(piece[1], piece[2], edge);
    }

    private static void PaintBubbles(SKCanvas canvas, SKRect area, System.Random random)
    {
        using var paint = Painters.Brush(SKColors.White.WithAlpha(150));
        for (var i = 0; i < 60; i++)
        {
            var x = area.Left + random.NextSingle() * area.Width;
            var y = area.Top + random.NextSingle() * area.Height;
            // Multiplying two random numbers makes most bubbles small.
            var radius = 2 + 5 * random.NextSingle() * random.NextSingle();
            canvas.DrawCircle(x, y, radius, paint);
        }
    }

    private static void PaintFlake(SKCanvas canvas, SKPoint centre, float radius, float degrees)
    {
        using var builder = new SKPathBuilder();
        for (var arm = 0; arm < 6; arm++)
        {
            var angle = arm * MathF.Tau / 6;
            builder.MoveTo(0, 0);
            builder.LineTo(At(angle, 1));
            // Two pairs of twigs grow outwards from each arm. The outer pair is closer to the arm.
            foreach (var distance in (ReadOnlySpan<float>)[.45f, .72f])
            {
                // The twigs at .45 spread by .42 * .65 = .27 radians and end at .69; those at .72
                // spread by .16 and end at .96, just short of the arm's tip at 1.
                var spread = .42f * (1.1f - distance);
                var end = distance + .24f;
                builder.MoveTo(At(angle - spread, end));
                builder.LineTo(At(angle, distance));
                builder.LineTo(At(angle + spread, end));
            }
        }
        using var flake = builder.Detach();
        using var paint = new SKPaint
        {
            IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = 4, Color = new(0x3C, 0x86, 0xD8, 130),
        };
        // Shadow
        canvas.Save();
        // Moving before turning keeps the shadow 3 straight below the flake at any angle.
        canvas.Translate(centre.X, centre.Y + 3);
        canvas.RotateDegrees(degrees);
        canvas.DrawPath(flake, paint);
        canvas.Restore();
        canvas.Save();
        canvas.Translate(centre);
        canvas.RotateDegrees(degrees);
        paint.Color = SKColors.White;
        canvas.DrawPath(flake, paint);
        canvas.Restore();

        // Angle 0 points up and angles grow clockwise. The radius scales the points instead of the
        // canvas, so large and small flakes have equally thick lines.
        SKPoint At(float angle, float distance) => new(MathF.Sin(angle) * distance * radius, -MathF.Cos(angle) * distance * radius);
    }

    private static void PaintFrost(SKCanvas canvas, SKRect area)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 22);
        // The stroke is centred on the edge, so 32 of its 64 lie inside, plus the blur.
        using var paint = Painters.Pen(SKColors.White.WithAlpha(210), width: 64, blur);
        canvas.DrawRoundRect(area, BoardArt.Corner, BoardArt.Corner, paint);
    }
}
