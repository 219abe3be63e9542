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
        // The image lacks the painting's transparent edges. Its bounds say where it is in the tile: to the right of the left edge and above the bottom.
        var image = Sprite.Render(new Rect(0, 0, tileWidth / density, area.Height), density, out var bounds);
        var imageLeft = ToPixels(bounds.Left, density);
        var heightAboveBottom = -bounds.Top;
        var visibleHeight = Math.Min(image.Height, ToPixels(heightAboveBottom, density) - ToPixels(HiddenHeight, density));
        // Y points up in the node, and down on the screen.
        var screenTop = -(area.YMin + heightAboveBottom);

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
            var target = SKRect.Create((viewLeft + tileLeft + from) / density, screenTop, partWidth / density, visibleHeight / density);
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
