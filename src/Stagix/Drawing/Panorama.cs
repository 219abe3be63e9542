using SkiaSharp;

namespace Stagix;

/// <summary>
/// A layer that scrolls sideways and repeats without a seam. Its images are placed side by side on whole screen pixels, so that they can be copied at any
/// scroll position. The left and right edges of the painting must match.
/// </summary>
/// <param name="width">The width in canvas pixels after which the layer repeats.</param>
public sealed class Panorama(Sprite sprite, float width) : Graphic
{
    public Sprite Sprite { get; set; } = sprite;

    /// <summary>How far the layer has scrolled to the left, in canvas pixels.</summary>
    public float Shift { get; set; }

    /// <summary>The height at the bottom that is always covered by something else and needn't be drawn.</summary>
    public float HiddenHeight { get; set; }

    protected override void Draw(DrawList list)
    {
        var area = Node.Rect;
        var density = list.Density;
        var tileWidth = Math.Max(1, (int)MathF.Round(width * density));
        var image = Sprite.Render(new(0, 0, tileWidth / density, area.Height), density, out var bounds);
        // The image is trimmed, so it begins below the transparent part at the top of the painting.
        var imageLeft = (int)MathF.Round(bounds.Left * density);
        var top = bounds.Top + area.Height;
        var height = Math.Min(image.Height, (int)MathF.Round((area.Height - top) * density) - (int)MathF.Round(HiddenHeight * density));

        var scrolledPixels = (int)Math.Floor((double)Shift * density) % tileWidth;
        if (scrolledPixels < 0) scrolledPixels += tileWidth;
        // Counts whole pixels from the node's pivot. In a window of odd width the node's edge is between two pixels, which
        // would leave gaps between the tiles.
        var start = (int)MathF.Floor(area.XMin * density);
        var visibleWidth = (int)MathF.Ceiling(area.XMax * density) - start;
        for (var x = -scrolledPixels; x < visibleWidth; x += tileWidth)
        {
            var from = Math.Max(0, -x);
            var to = Math.Min(tileWidth, visibleWidth - x);
            list.Image(image, SKRect.Create(from - imageLeft, 0, to - from, height),
                SKRect.Create((start + x + from) / density, top - area.YMax, (to - from) / density, height / density), Color);
        }
    }
}
