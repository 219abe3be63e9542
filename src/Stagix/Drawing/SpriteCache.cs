using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>The painted images of all sprites. When they fill their budget, those unused for longest go first.</summary>
internal static class SpriteCache
{
    private const long Budget = 384L << 20;

    private sealed class Entry(SKImage image)
    {
        public SKImage Image { get; } = image;
        public long LastUse { get; set; }
        public long Bytes => (long)Image.Width * Image.Height * 4;
    }

    private static readonly Dictionary<(Sprite Sprite, int Width, int Height), Entry> Entries = [];
    private static long _bytes, _uses;

    public static SKImage Get(Sprite sprite, Vector2 size, float density)
    {
        var width = Math.Max(1, (int)MathF.Ceiling((size.X + 2 * sprite.Bleed) * density - .01f));
        var height = Math.Max(1, (int)MathF.Ceiling((size.Y + 2 * sprite.Bleed) * density - .01f));
        if (!Entries.TryGetValue((sprite, width, height), out var entry))
        {
            entry = new(sprite.Paint(width, height, size, density));
            Entries.Add((sprite, width, height), entry);
            _bytes += entry.Bytes;
            if (_bytes > Budget) Shrink();
        }
        entry.LastUse = ++_uses;
        return entry.Image;
    }

    // The images are left to the collector: the picture on screen may still show one.
    private static void Shrink()
    {
        foreach (var (key, entry) in Entries.OrderBy(static pair => pair.Value.LastUse).ToArray())
        {
            if (_bytes <= Budget / 2) return;
            Entries.Remove(key);
            _bytes -= entry.Bytes;
        }
    }
}
