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
        var tileWidth = Math.Max(1, ToPixels(width, density));
        var image = Sprite.Render(new Rect(0, 0, tileWidth / density, area.Height), density, out var bounds);
        // The bounds are relative to the tile's lower left corner, with y pointing down. They exclude the painting's transparent edges.
        var imageLeft = ToPixels(bounds.Left, density);
        var imageTop = bounds.Top + area.Height;
        var visibleHeight = Math.Min(image.Height, ToPixels(area.Height - imageTop, density) - ToPixels(HiddenHeight, density));

        // Count whole pixels from the node's pivot. In a window of odd width the node's edge is between two pixels, which would leave gaps between the tiles.
        var viewLeft = (int)MathF.Floor(area.XMin * density);
        var viewWidth = (int)MathF.Ceiling(area.XMax * density) - viewLeft;
        for (var tileLeft = -GetScrolledPixels(tileWidth, density); tileLeft < viewWidth; tileLeft += tileWidth)
        {
            // The part of the tile that is in view.
            var from = Math.Max(0, -tileLeft);
            var partWidth = Math.Min(tileWidth, viewWidth - tileLeft) - from;
            // The transparent edges are outside the image. Nothing is drawn there.
            var source = SKRect.Create(from - imageLeft, 0, partWidth, visibleHeight);
            var target = SKRect.Create((viewLeft + tileLeft + from) / density, imageTop - area.YMax, partWidth / density, visibleHeight / density);
            list.Image(image, source, target, Color);
        }
    }

    /// <summary>Returns how far the first tile has scrolled out of view on the left.</summary>
    private int GetScrolledPixels(int tileWidth, float density)
    {
        var pixels = (int)Math.Floor((double)Shift * density) % tileWidth;
        return pixels < 0 ? pixels + tileWidth : pixels;
    }

    private static int ToPixels(float length, float density) => (int)MathF.Round(length * density);
}
