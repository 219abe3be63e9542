using System.Diagnostics.CodeAnalysis;
using SkiaSharp;

namespace Stagix;

/// <summary>Painted images by what they show. When they fill their budget, those unused for longest go first.</summary>
internal sealed class ImageCache<TKey, TValue>(long budget, Func<TValue, SKImage> imageOf) where TKey : notnull
{
    // The picture on screen may still show what was asked for a moment ago; older images are surely free to go.
    private const long SafeAge = 5_000;

    private sealed class Entry(TValue value, long bytes)
    {
        public TValue Value => value;
        public long Bytes => bytes;
        public long LastUse { get; set; } = Environment.TickCount64;
    }

    private readonly Dictionary<TKey, Entry> _entries = [];
    private long _bytes;

    public bool TryGet(in TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        value = default;
        if (!_entries.TryGetValue(key, out var entry)) return false;
        entry.LastUse = Environment.TickCount64;
        value = entry.Value;
        return true;
    }

    public TValue Add(in TKey key, TValue value)
    {
        var image = imageOf(value);
        var entry = new Entry(value, (long)image.Width * image.Height * 4);
        _bytes += entry.Bytes;
        if (_bytes > budget) Shrink();
        _entries.Add(key, entry);
        return value;
    }

    private void Shrink()
    {
        var now = Environment.TickCount64;
        foreach (var (key, entry) in _entries.OrderBy(static pair => pair.Value.LastUse).ToArray())
        {
            if (_bytes <= budget / 2) return;
            _entries.Remove(key);
            _bytes -= entry.Bytes;
            if (now - entry.LastUse > SafeAge) imageOf(entry.Value).Dispose();
        }
    }
}
