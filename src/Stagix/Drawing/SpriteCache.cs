using System.Numerics;

namespace Stagix;

/// <summary>The painted images of all sprites, one for each size.</summary>
internal static class SpriteCache
{
    private static readonly ImageCache<(Sprite Sprite, int Width, int Height), PaintedSprite> Images = new(
        static painted => painted.Image, new(LookAhead.Blank, default));

    public static int Count => Images.Count;

    public static PaintedSprite Get(Sprite sprite, Vector2 size, float density)
    {
        var width = Math.Max(1, (int)MathF.Ceiling((size.X + 2 * sprite.Bleed) * density - .01f)) + 2 * sprite.Rim;
        var height = Math.Max(1, (int)MathF.Ceiling((size.Y + 2 * sprite.Bleed) * density - .01f)) + 2 * sprite.Rim;
        return Images.TryGet((sprite, width, height), out var painted)
            ? painted
            : Paint(sprite, width, height, size, density);
    }

    private static PaintedSprite Paint(Sprite sprite, int width, int height, Vector2 size, float density) =>
        Images.Paint((sprite, width, height), () => sprite.Paint(width, height, size, density));
}
