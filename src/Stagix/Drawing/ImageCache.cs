using System.Diagnostics.CodeAnalysis;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Caches painted images for as long as <see cref="PaintedImages"/> keeps them. During a <see cref="LookAhead"/>, missing
/// images are painted on other threads and added to the cache when they are next requested.
/// </summary>
internal sealed class ImageCache<TKey, TValue>(Func<TValue, SKImage> getImage, TValue blank) where TKey : notnull
{
    private sealed class Entry(ImageCache<TKey, TValue> cache, TKey key, TValue value, SKImage image) : PaintedImage(image)
    {
        public TValue Value => value;

        protected override void LeaveCache() => cache._entries.Remove(key);
    }

    private readonly Dictionary<TKey, Entry> _entries = [];
    private readonly Dictionary<TKey, Task<TValue>> _paintTasks = [];

    public int Count => _entries.Count;

    public bool TryGet(in TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        value = default;
        if (!_entries.TryGetValue(key, out var entry)) return false;
        PaintedImages.Use(entry);
        value = entry.Value;
        return true;
    }

    /// <summary>Returns an image that <see cref="TryGet"/> didn't find. During a <see cref="LookAhead"/>, it may still be blank.</summary>
    public TValue Paint(in TKey key, Func<TValue> paint)
    {
        if (LookAhead.IsPreparing) return PaintAhead(key, paint);
        // If another thread is already painting the image, wait for it.
        var value = _paintTasks.Remove(key, out var task) ? task.GetAwaiter().GetResult() : paint();
        return Add(key, value);
    }

    /// <summary>Returns the image if another thread has finished it. Until then, returns a blank one. The first call starts the painting.</summary>
    private TValue PaintAhead(in TKey key, Func<TValue> paint)
    {
        if (!_paintTasks.TryGetValue(key, out var task))
        {
            AddFinishedImages();
            task = LookAhead.Enqueue(paint);
            _paintTasks[key] = task;
        }
        if (!task.IsCompleted)
        {
            LookAhead.CountMissing();
            return blank;
        }
        _paintTasks.Remove(key);
        return Add(key, task.GetAwaiter().GetResult());
    }

    /// <summary>
    /// Adds the images that other threads have finished to the cache. Some may never be requested again, and then expire like all others.
    /// </summary>
    private void AddFinishedImages()
    {
        foreach (var (key, task) in _paintTasks)
        {
            if (!task.IsCompletedSuccessfully) continue;
            _paintTasks.Remove(key);
            Add(key, task.Result);
        }
    }

    private TValue Add(in TKey key, TValue value)
    {
        var entry = new Entry(this, key, value, getImage(value));
        _entries.Add(key, entry);
        PaintedImages.Keep(entry);
        return value;
    }
}
