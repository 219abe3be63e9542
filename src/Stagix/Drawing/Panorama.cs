using SkiaSharp;

namespace Stagix;

/// <summary>
/// A layer that passes by sideways and repeats without a seam. Its pictures lie on whole pixels of the screen side by
/// side, so that however far it has gone, they are copied. The painting must end as it begins.
/// </summary>
/// <param name="width">After how many canvas pixels it repeats.</param>
public sealed class Panorama(Sprite sprite, float width) : Graphic
{
    public Sprite Sprite { get; set; } = sprite;

    /// <summary>How far it has gone to the left.</summary>
    public float Shift { get; set; }

    /// <summary>So much at its foot is always covered by others, and not worth drawing.</summary>
    public float HiddenHeight { get; set; }

    protected override void Draw(DrawList list)
    {
        var area = Node.Rect;
        var density = list.Density;
        var pixels = Math.Max(1, (int)MathF.Round(width * density));
        var image = Sprite.Render(new(0, 0, pixels / density, area.Height), density, out var place);
        // What is clear above the hills is not in the image.
        var edge = (int)MathF.Round(place.Left * density);
        var top = place.Top + area.Height;
        var height = Math.Min(image.Height, (int)MathF.Round((area.Height - top) * density) - (int)MathF.Round(HiddenHeight * density));

        var gone = (int)Math.Floor((double)Shift * density) % pixels;
        if (gone < 0) gone += pixels;
        // Whole pixels from the node's pivot: in a window of odd width its edge lies between two, and tiles would part.
        var start = (int)MathF.Floor(area.XMin * density);
        var room = (int)MathF.Ceiling(area.XMax * density) - start;
        for (var x = -gone; x < room; x += pixels)
        {
            var from = Math.Max(0, -x);
            var to = Math.Min(pixels, room - x);
            list.Image(image, SKRect.Create(from - edge, 0, to - from, height),
                SKRect.Create((start + x + from) / density, top - area.YMax, (to - from) / density, height / density), Color);
        }
    }
}
