using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Shows a part of an image in its node's rectangle. If the part extends beyond the edges of the image, the image repeats.</summary>
public sealed class RawPicture : Graphic, IPreferredSize
{
    private readonly Painting _paint;
    private readonly SKPaint _brush = new();
    private SKImage? _brushImage;

    public RawPicture(SKImage? image = null)
    {
        Image = image;
        _paint = Paint;
    }

    public SKImage? Image { get; set; }

    /// <summary>The visible part, measured from the lower left. 0 to 1 is the whole image once.</summary>
    public Rect Part { get; set; } = new(0, 0, 1, 1);

    public Vector2 PreferredSize => Image == null ? default : new(Image.Width, Image.Height);

    protected override void Draw(DrawList list)
    {
        if (Image == null || Part.Width == 0 || Part.Height == 0) return;
        list.Paint(_paint, version: HashCode.Combine(Image, Part, Node.Rect), Color);
    }

    protected override void OnDestroy()
    {
        _brush.Shader?.Dispose();
        _brush.Dispose();
    }

    private void Paint(SKCanvas canvas, Color color)
    {
        if (_brushImage != Image)
        {
            _brush.Shader?.Dispose();
            _brush.Shader = Image!.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear));
            _brushImage = Image;
        }

        // Draw the part at the image's own size and let the canvas scale it to the rectangle.
        var area = Node.Rect;
        var part = SKRect.Create(Part.X * Image!.Width, (1 - Part.YMax) * Image.Height, Part.Width * Image.Width, Part.Height * Image.Height);
        canvas.Translate(area.XMin, -area.YMax);
        canvas.Scale(area.Width / part.Width, area.Height / part.Height);
        canvas.Translate(-part.Left, -part.Top);
        var tint = color with { A = 1 };
        using var filter = tint == Color.White ? null : SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        _brush.Color = Color.White with { A = color.A };
        _brush.ColorFilter = filter;
        canvas.DrawRect(part, _brush);
    }
}
