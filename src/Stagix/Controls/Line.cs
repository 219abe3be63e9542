using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>A line through points, in the node's own pixels with y upward; it may fade from one colour to another.</summary>
public sealed class Line : Graphic
{
    private readonly Painting _paint;
    private Vector2[] _points = [];
    private int _version;

    public Line() => _paint = Paint;

    public float Width { get; set { field = value; _version++; } } = 8;

    /// <summary>The colour at the far end.</summary>
    public Color EndColor { get; set { field = value; _version++; } } = Color.White;

    public IReadOnlyList<Vector2> Points => _points;

    public void SetPoints(params ReadOnlySpan<Vector2> points)
    {
        if (points.SequenceEqual(_points)) return;
        _points = points.ToArray();
        _version++;
    }

    protected override void Draw(DrawList list)
    {
        if (_points.Length > 1) list.Paint(_paint, _version, Color);
    }

    private void Paint(SKCanvas canvas, Color color)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(_points[0].X, -_points[0].Y);
        foreach (var point in _points.AsSpan(1)) builder.LineTo(point.X, -point.Y);
        using var path = builder.Detach();
        var (first, last) = (_points[0], _points[^1]);
        using var shader = SKShader.CreateLinearGradient(new(first.X, -first.Y), new(last.X, -last.Y), [color, EndColor with { A = EndColor.A * color.A }], SKShaderTileMode.Clamp);
        using var paint = new SKPaint
        {
            IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = Width, Shader = shader, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(path, paint);
    }
}
