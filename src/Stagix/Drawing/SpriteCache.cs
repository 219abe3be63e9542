using System.Numerics;

namespace Stagix;

/// <summary>The painted images of all sprites, one for each size and density.</summary>
internal static class SpriteCache
{
    private static readonly ImageCache<(Sprite Sprite, int Width, int Height, float Density), PaintedSprite> Images = new(
        static painted => painted.Image, blank: new PaintedSprite(LookAhead.Blank, Corner: default));

    public static int Count => Images.Count;

    public static PaintedSprite Get(Sprite sprite, Vector2 size, float density)
    {
        var width = ToPixels(size.X + 2 * sprite.Bleed, density) + 2 * sprite.Rim;
        var height = ToPixels(size.Y + 2 * sprite.Bleed, density) + 2 * sprite.Rim;
        return Images.TryGet((sprite, width, height, density), out var painted)
            ? painted
            : Paint(sprite, width, height, size, density);
    }

    /// <summary>Rounds a length up to whole pixels, except for tiny excesses that are rounding errors.</summary>
    private static int ToPixels(float length, float density) => Math.Max(1, (int)MathF.Ceiling(length * density - .01f));

    // A method of its own, so that memory for the lambda is only allocated if the sprite must be painted.
    private static PaintedSprite Paint(Sprite sprite, int width, int height, Vector2 size, float density) =>
        Images.Paint((sprite, width, height, density), () => sprite.Paint(width, height, size, density));
}
