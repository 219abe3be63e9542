using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>A line through points, in the node's own pixels with y pointing up. It can fade from one colour to another.</summary>
public sealed class Line : Graphic
{
    private readonly Painting _paint;
    private Vector2[] _points = [];

    public Line() => _paint = Paint;

    public Line(params ReadOnlySpan<Vector2> points) : this() => _points = points.ToArray();

    public float Width { get; set; } = 8;

    /// <summary>The colour at the last point, or null if the whole line has one colour.</summary>
    public Color? EndColor { get; set; }

    public ReadOnlySpan<Vector2> Points => _points;

    public void SetPoints(params ReadOnlySpan<Vector2> points)
    {
        // Only replace the array if the points differ, because a new array marks the line as changed.
        if (!points.SequenceEqual(_points)) _points = points.ToArray();
    }

    protected override void Draw(DrawList list)
    {
        if (_points.Length < 2) return;
        var version = HashCode.Combine(_points, Width, Color, EndColor);
        // The tint only adds the inherited transparency, as the line's own colours may be transparent at one end.
        list.Paint(_paint, version, Color.White);
    }

    private void Paint(SKCanvas canvas, Color tint)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(ToSkia(_points[0]));
        foreach (var point in _points.AsSpan(1)) builder.LineTo(ToSkia(point));
        using var path = builder.Detach();
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = Width,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
            Color = Color * tint,
        };
        using var shader = EndColor is { } end
            ? SKShader.CreateLinearGradient(ToSkia(_points[0]), ToSkia(_points[^1]), [Color * tint, end * tint], SKShaderTileMode.Clamp)
            : null;
        if (shader != null)
        {
            paint.Color = SKColors.White;
            paint.Shader = shader;
        }
        canvas.DrawPath(path, paint);
    }

    private static SKPoint ToSkia(Vector2 point) => new(point.X, -point.Y);
}
