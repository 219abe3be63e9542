using System.Diagnostics.CodeAnalysis;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Painted images by what they show. When they fill their budget, those unused for longest go first. What is missing
/// while somebody looks ahead is painted on another thread, and taken in once it is asked for again.
/// </summary>
internal sealed class ImageCache<TKey, TValue>(long budget, Func<TValue, SKImage> imageOf, TValue blank) where TKey : notnull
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
    private readonly Dictionary<TKey, Task<TValue>> _ordered = [];
    private long _bytes;

    public int Count => _entries.Count;

    public bool TryGet(in TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        value = default;
        if (!_entries.TryGetValue(key, out var entry)) return false;
        entry.LastUse = Environment.TickCount64;
        value = entry.Value;
        return true;
    }

    /// <summary>For what <see cref="TryGet"/> does not have yet.</summary>
    public TValue Paint(in TKey key, Func<TValue> paint)
    {
        if (!LookAhead.IsOn) return Add(key, _ordered.Remove(key, out var early) ? early.GetAwaiter().GetResult() : paint());
        if (!_ordered.TryGetValue(key, out var order)) _ordered[key] = order = LookAhead.Order(paint);
        if (order.IsCompleted)
        {
            _ordered.Remove(key);
            return Add(key, order.GetAwaiter().GetResult());
        }
        LookAhead.Missing++;
        return blank;
    }

    private TValue Add(in TKey key, TValue value)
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
