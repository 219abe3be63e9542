/*
 * Draws white particle shapes for sparks, smoke, confetti, flames, swap arrows and portals. Each
 * sprite holds a static function that gets a canvas and an area and measures its shape in
 * fractions of that area, so the shape follows whatever size it's given. Swirl and Vortex trace a
 * curved band as two lists of points, one for each edge, and join them into a single polygon. The
 * functions share no state, so one shape can change without affecting another.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The particles for effects. They're white, so that each effect can tint them.</summary>
public static class EffectArt
{
    /// <summary>A star with four long points.</summary>
    public static readonly Sprite Spark = new(static (canvas, area) =>
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.MidX, area.Top);
        // The control point of each side is the centre, so the sides bend inwards and leave thin
        // points at the middle of the area's four edges.
        builder.QuadTo(area.MidX, area.MidY, area.Right, area.MidY);
        builder.QuadTo(area.MidX, area.MidY, area.MidX, area.Bottom);
        builder.QuadTo(area.MidX, area.MidY, area.Left, area.MidY);
        builder.QuadTo(area.MidX, area.MidY, area.MidX, area.Top);
        builder.Close();
        using var shape = builder.Detach();
        using var paint = Painters.Brush(SKColors.White);
        canvas.DrawPath(shape, paint);
        using var light = Painters.Round(new(area.MidX, area.MidY), area.Width * .32f, SKColors.White, SKColors.White.WithAlpha(0));
        // The shader takes the place of the solid colour, so the star has to be drawn before this.
        // The same paint then adds a glow that fades out at 32% of the width.
        paint.Shader = light;
        canvas.DrawCircle(area.MidX, area.MidY, area.Width * .32f, paint);
    });

    /// <summary>A soft puff for smoke, flames or dust.</summary>
    public static readonly Sprite Puff = new(static (canvas, area) =>
    {
        using var shader = Painters.Round(
            new(area.MidX, area.MidY), area.Width / 2, SKColors.White, SKColors.White.WithAlpha(170), SKColors.White.WithAlpha(0));
        using var paint = Painters.Brush(shader);
        canvas.DrawOval(area, paint);
    });

    /// <summary>A piece of confetti.</summary>
    public static readonly Sprite Paper = new(static (canvas, area) =>
    {
        using var light = Painters.Vertical(area, SKColors.White, new SKColor(0xD0, 0xD0, 0xD8));
        using var paint = Painters.Brush(light);
        canvas.DrawRoundRect(area, area.Width * .18f, area.Width * .18f, paint);
    });

    /// <summary>A flame, round at the bottom and pointed at the top.</summary>
    public static readonly Sprite Flame = new(static (canvas, area) =>
    {
        var width = area.Width;
        var height = area.Height;
        using var builder = new SKPathBuilder();
        builder.MoveTo(At(.56f, .04f));
        builder.CubicTo(At(.56f, .34f), At(.86f, .44f), At(.86f, .66f));
        builder.CubicTo(At(.86f, .86f), At(.70f, .97f), At(.5f, .97f));
        builder.CubicTo(At(.30f, .97f), At(.14f, .86f), At(.14f, .66f));
        builder.CubicTo(At(.14f, .42f), At(.50f, .34f), At(.56f, .04f));
        builder.Close();
        using var shape = builder.Detach();
        // The light is centred at 70% of the height with a radius of 66%, so it's weakest around
        // the tip at 4%: .70 - .66 = .04.
        using var light = Painters.Round(
            new(area.MidX, area.Top + height * .7f), height * .66f, SKColors.White, SKColors.White.WithAlpha(235), SKColors.White.WithAlpha(120));
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, width * .025f);
        using var paint = Painters.Brush(light, blur);
        canvas.DrawPath(shape, paint);

        SKPoint At(float x, float y) => new(area.Left + width * x, area.Top + height * y);
    });

    /// <summary>A curved arrow for objects that swap places. It widens from a thin tail to its head.</summary>
    public static readonly Sprite Swirl = new(static (canvas, area) =>
    {
        const int steps = 32;
        // The angles at which the shaft begins, the head begins and the head ends
        const float start = .06f, neck = 2.45f, tip = 3.04f;
        // The outer corner of the head is the farthest point from the centre, at .37 + .125 =
        // .495, just inside the area's edge at .5.
        const float radius = .37f, headHalfWidth = .125f;
        // Shifts the tip outwards, because the straight head can't follow the curve.
        const float tipShift = .022f;
        var outside = new List<SKPoint>();
        var inside = new List<SKPoint>();
        for (var i = 0; i <= steps; i++)
        {
            var progress = i / (float)steps;
            var angle = start + (neck - start) * progress;
            var halfWidth = .012f + .042f * progress;
            outside.Add(At(angle, radius + halfWidth));
            inside.Add(At(angle, radius - halfWidth));
        }
        // The outline follows the outer edge, goes around the head and returns along the inner
        // edge. Without the reversal, the polygon would cross itself.
        inside.Reverse();
        SKPoint[] head = [At(neck, radius + headHalfWidth), At(tip, radius + tipShift), At(neck, radius - headHalfWidth)];
        using var shape = Shapes.Polygon([.. outside, .. head, .. inside]);

        // Angles grow clockwise from the right, because y points down. The gradient is clear at
        // angle 0, white from .26 of a turn (about 1.63) and stays white up to the head. The shaft
        // has to start above 0, because just below it the gradient is at its white end.
        using var fade = SKShader.CreateSweepGradient(new(area.MidX, area.MidY), [SKColors.White.WithAlpha(0), SKColors.White], [0, .26f]);
        using var rounding = SKPathEffect.CreateCorner(area.Width * .025f);
        using var paint = new SKPaint { IsAntialias = true, Shader = fade, PathEffect = rounding };
        canvas.DrawPath(shape, paint);

        SKPoint At(float angle, float distance)
        {
            var (sin, cos) = MathF.SinCos(angle);
            return new(area.MidX + cos * distance * area.Width, area.MidY + sin * distance * area.Height);
        }
    });

    /// <summary>Arms that spiral inwards, for portals.</summary>
    public static readonly Sprite Vortex = new(static (canvas, area) =>
    {
        const int arms = 5, steps = 30;
        const float winding = 2.5f;
        using var light = Painters.Round(
            new(area.MidX, area.MidY), area.Width / 2, SKColors.White, SKColors.White.WithAlpha(225), SKColors.White.WithAlpha(60));
        using var paint = Painters.Brush(light);
        for (var arm = 0; arm < arms; arm++)
        {
            var outside = new List<SKPoint>();
            var inside = new List<SKPoint>();
            for (var i = 0; i <= steps; i++)
            {
                var progress = i / (float)steps;
                // The cast matters: in whole numbers, arm / arms would be 0 for all five arms and
                // they would coincide. As it is, they start 1.26 radians apart.
                var angle = (arm / (float)arms) * MathF.Tau + winding * progress;
                // The sine is 0 at both ends, so an arm is pointed at the rim and at the centre.
                // Halfway it's .6 radians wide, which leaves a gap to the next arm 1.26 further
                // on.
                var halfAngle = .3f * MathF.Sin(progress * MathF.PI);
                outside.Add(At(angle + halfAngle, 1 - progress));
                inside.Add(At(angle - halfAngle, 1 - progress));
            }
            inside.Reverse();
            using var shape = Shapes.Polygon([.. outside, .. inside]);
            canvas.DrawPath(shape, paint);
        }

        SKPoint At(float angle, float distance)
        {
            var (sin, cos) = MathF.SinCos(angle);
            return new(area.MidX + cos * distance * area.Width / 2, area.MidY + sin * distance * area.Height / 2);
        }
    });
}
