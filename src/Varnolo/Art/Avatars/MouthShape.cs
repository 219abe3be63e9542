using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>A mouth drawn between four movable points: both corners and the middle of each lip.</summary>
/// <param name="points">The left corner, right corner, upper lip and lower lip.</param>
sealed class MouthShape(MouthStyle style, Stagenode[] points) : AvatarShape(new())
{
    private static readonly SKColor Inside = new(0x6B, 0x1B, 0x34), Tongue = new(0xF0, 0x72, 0x6E);

    public override void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        var left = Find(0);
        var right = Find(1);
        var upper = Find(2);
        var lower = Find(3);
        using var builder = new SKPathBuilder();
        builder.MoveTo(left);
        builder.CubicTo(Control(left, upper), Control(right, upper), right);
        builder.CubicTo(Control(right, lower), Control(left, lower), left);
        builder.Close();
        using var lips = builder.Detach();

        var height = lower.Y - upper.Y;
        if (height > .03f)
        {
            paint.Style = SKPaintStyle.Fill;
            paint.Color = Inside;
            canvas.DrawPath(lips, paint);
            canvas.Save();
            canvas.ClipPath(lips, antialias: true);
            paint.Color = Tongue;
            canvas.DrawOval((left.X + right.X) / 2, lower.Y + .01f, (right.X - left.X) * .3f, height * .36f, paint);
            paint.Color = SKColors.White;
            var teeth = Math.Min(height * .42f, .06f);
            canvas.DrawRect(left.X, Math.Min(left.Y, upper.Y) - .02f, right.X - left.X, teeth + .02f + Math.Max(0, upper.Y - left.Y), paint);
            if (style.HasGap)
            {
                paint.Color = Inside;
                canvas.DrawRect((left.X + right.X) / 2 - .011f, Math.Min(left.Y, upper.Y) - .02f, .022f, teeth + .02f + Math.Max(0, upper.Y - left.Y), paint);
            }
            canvas.Restore();
        }
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = height > .03f ? style.Line * .7f : style.Line;
        paint.Color = color;
        canvas.DrawPath(lips, paint);
        if (!style.HasDimples) return;
        paint.StrokeWidth = .022f;
        paint.Color = ((SKColor)color).WithAlpha(110);
        canvas.DrawLine(left.X - .045f, left.Y - .028f, left.X - .038f, left.Y + .03f, paint);
        canvas.DrawLine(right.X + .045f, right.Y - .028f, right.X + .038f, right.Y + .03f, paint);
    }

    // Place the control points beyond the lip, because a cubic curve only goes three quarters of the way to them.
    private static SKPoint Control(SKPoint corner, SKPoint lip) => new(lip.X + (corner.X - lip.X) * .62f, (lip.Y - .25f * corner.Y) / .75f);

    private SKPoint Find(int index)
    {
        var position = points[index].Position;
        return new(position.X / AvatarDrawList.Unit, -position.Y / AvatarDrawList.Unit);
    }
}
