using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Outlines and canvases used by several painters.</summary>
static class Shapes
{
    /// <summary>Creates a sprite that's painted in a square of fixed size and scaled to fit.</summary>
    public static Sprite Square(float side, Action<SKCanvas> paint, float bleed = 48) => new((canvas, area) =>
    {
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / side, area.Height / side);
        paint(canvas);
        canvas.Restore();
    }) { Bleed = bleed };

    public static SKPath Polygon(SKPoint[] corners)
    {
        using var builder = new SKPathBuilder();
        builder.AddPoly(corners, close: true);
        return builder.Detach();
    }

    /// <summary>Returns a polygon with rounded corners.</summary>
    public static SKPath Polygon(float rounding, params SKPoint[] corners)
    {
        using var builder = new SKPathBuilder();
        var first = corners[0];
        var last = corners[^1];
        builder.MoveTo((first.X + last.X) / 2, (first.Y + last.Y) / 2);
        for (var i = 0; i < corners.Length; i++) builder.ArcTo(corners[i], corners[(i + 1) % corners.Length], rounding);
        builder.Close();
        return builder.Detach();
    }

    /// <summary>Returns a rectangle whose upper and lower corners have different radii.</summary>
    public static SKPath Rounded(SKRect area, float topRadius, float bottomRadius)
    {
        using var corners = new SKRoundRect();
        corners.SetRectRadii(area, [new(topRadius, topRadius), new(topRadius, topRadius), new(bottomRadius, bottomRadius), new(bottomRadius, bottomRadius)]);
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(corners);
        return builder.Detach();
    }

    /// <summary>
    /// Paints the shadow and edge of a solid object. The edge surrounds it and is thicker at the bottom. Paint the face on top.
    /// </summary>
    public static void Edge(SKCanvas canvas, SKPath outline, SKColor colour, float width)
    {
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4))
        using (var shadow = Painters.Brush(Palette.Night.WithAlpha(120), blur))
        {
            canvas.Translate(0, 8);
            canvas.DrawPath(outline, shadow);
            canvas.Translate(0, -8);
        }
        using var side = new SKPaint
        {
            IsAntialias = true, Color = colour.Shaded(.6f), Style = SKPaintStyle.StrokeAndFill, StrokeWidth = width, StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(outline, side);
        canvas.Translate(0, width * .4f);
        canvas.DrawPath(outline, side);
        canvas.Translate(0, -width * .4f);
    }
}
