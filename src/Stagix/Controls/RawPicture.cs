using SkiaSharp;

namespace Stagix;

/// <summary>Shows a part of an image over its node's rectangle. The part may move and go beyond the edges: the image repeats.</summary>
public sealed class RawPicture : Graphic
{
    private readonly Painting _paint;
    private (SKImage?, Rect, Rect) _painted;
    private SKShader? _shader;
    private int _version;

    public RawPicture(SKImage? image = null) => (Image, _paint) = (image, Paint);

    public SKImage? Image { get; set; }

    /// <summary>The part that shows; 0 to 1 is the whole image once.</summary>
    public Rect Part { get; set; } = new(0, 0, 1, 1);

    protected override void Draw(DrawList list)
    {
        if (Image == null) return;
        var area = Node.Rect;
        if (_shader == null || _painted != (Image, Part, area))
        {
            _painted = (Image, Part, area);
            _version++;
            _shader?.Dispose();
            var scale = new SKPoint(area.Width / (Image.Width * Part.Width), area.Height / (Image.Height * Part.Height));
            _shader = Image.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear), SKMatrix.CreateScaleTranslation(
                scale.X, scale.Y, area.XMin - Part.X * Image.Width * scale.X, -area.YMax - Part.Y * Image.Height * scale.Y));
        }
        list.Paint(_paint, _version, Color);
    }

    private void Paint(SKCanvas canvas, Color color)
    {
        var area = Node.Rect;
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(color.A * 255)), Shader = _shader };
        canvas.DrawRect(area.XMin, -area.YMax, area.Width, area.Height, paint);
    }
}
