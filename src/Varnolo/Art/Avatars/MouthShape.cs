using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>A mouth drawn between four movable points: both corners and the middle of each lip.</summary>
/// <param name="points">The nodes of the points.</param>
sealed class MouthShape(MouthStyle style, IReadOnlyDictionary<MouthPoint, Stagenode> points) : AvatarShape(new())
{
    private static readonly SKColor Inside = new(0x6B, 0x1B, 0x34), Tongue = new(0xF0, 0x72, 0x6E);

    public override void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        var left = Find(MouthPoint.LeftCorner);
        var right = Find(MouthPoint.RightCorner);
        var upper = Find(MouthPoint.UpperLip);
        var lower = Find(MouthPoint.LowerLip);
        using var builder = new SKPathBuilder();
        builder.MoveTo(left);
        builder.CubicTo(Control(left, upper), Control(right, upper), right);
        builder.CubicTo(Control(right, lower), Control(left, lower), left);
        builder.Close();
        using var lips = builder.Detach();

        var isOpen = lower.Y - upper.Y > .03f;
        if (isOpen) PaintInside(canvas, paint, lips, left, right, upper, lower);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = isOpen ? style.Line * .7f : style.Line;
        paint.Color = color;
        canvas.DrawPath(lips, paint);
        if (!style.HasDimples) return;
        paint.StrokeWidth = .022f;
        paint.Color = ((SKColor)color).WithAlpha(110);
        canvas.DrawLine(left.X - .045f, left.Y - .028f, left.X - .038f, left.Y + .03f, paint);
        canvas.DrawLine(right.X + .045f, right.Y - .028f, right.X + .038f, right.Y + .03f, paint);
    }

    private void PaintInside(SKCanvas canvas, SKPaint paint, SKPath lips, SKPoint left, SKPoint right, SKPoint upper, SKPoint lower)
    {
        var middle = (left.X + right.X) / 2;
        var width = right.X - left.X;
        var height = lower.Y - upper.Y;
        paint.Style = SKPaintStyle.Fill;
        paint.Color = Inside;
        canvas.DrawPath(lips, paint);
        canvas.Save();
        canvas.ClipPath(lips, antialias: true);

        paint.Color = Tongue;
        canvas.DrawOval(middle, lower.Y + .01f, width * .3f, height * .36f, paint);

        // The lips cover the upper edge of the teeth.
        var teethTop = Math.Min(left.Y, upper.Y) - .02f;
        var teethHeight = Math.Min(height * .42f, .06f) + .02f + Math.Max(0, upper.Y - left.Y);
        paint.Color = SKColors.White;
        canvas.DrawRect(left.X, teethTop, width, teethHeight, paint);
        if (style.HasGap)
        {
            paint.Color = Inside;
            canvas.DrawRect(middle - .011f, teethTop, .022f, teethHeight, paint);
        }
        canvas.Restore();
    }

    /// <summary>Returns the control point between a corner and a lip, so that the curve from corner to corner touches the lip in the middle.</summary>
    private static SKPoint Control(SKPoint corner, SKPoint lip)
    {
        // The farther the control points are apart, the flatter the lip is in the middle.
        const float distanceFromMiddle = .62f;
        var x = lip.X + (corner.X - lip.X) * distanceFromMiddle;

        // In the middle, a cubic curve has a quarter of the corners' height and three quarters of the control points'.
        const float cornerShare = .25f, controlShare = .75f;
        var y = (lip.Y - cornerShare * corner.Y) / controlShare;
        return new SKPoint(x, y);
    }

    private SKPoint Find(MouthPoint point)
    {
        var position = points[point].Position;
        return new(position.X / AvatarDrawList.Unit, -position.Y / AvatarDrawList.Unit);
    }
}
