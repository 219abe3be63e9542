using SkiaSharp;

namespace Stagix;

/// <summary>Compares each frame with the previous one, and collects what has changed until the renderer takes it.</summary>
internal sealed class FrameChanges
{
    /// <summary>How many operations ahead to search for one that both frames contain, after operations were added or removed.</summary>
    private const int LookAround = 12;

    private readonly Damage _damage = new();
    private SKSurface? _lastSurface;

    /// <summary>How many operations, counted from the first, have stayed the same in all frames since the renderer last asked.</summary>
    private int _unchangedCount;

    /// <summary>
    /// Aligns images of the new frame to whole pixels where that can't be noticed, and records what differs from the last frame. Returns whether anything does.
    /// </summary>
    public bool Compare(DrawnFrame frame, DrawnFrame last)
    {
        var ops = frame.Ops;
        var lastOps = last.Ops;
        SnapImages(ops, lastOps);
        _damage.Fit(frame.PixelSize.Width, frame.PixelSize.Height);
        if (frame.PixelSize != last.PixelSize || !frame.Clips.SequenceEqual(last.Clips))
        {
            _unchangedCount = 0;
            _damage.AddAll();
            return true;
        }

        _unchangedCount = Math.Min(_unchangedCount, CountUnchanged(ops, lastOps));
        return AddDifferences(ops, lastOps);
    }

    /// <summary>Returns how many operations, counted from the first, have stayed the same since the last call.</summary>
    /// <param name="opCount">The number of operations in the current frame. Until the next one is compared, all of them count as unchanged.</param>
    public int TakeUnchangedCount(int opCount)
    {
        var count = _unchangedCount;
        _unchangedCount = opCount;
        return count;
    }

    /// <summary>Returns what has changed since the last call for the same surface. On a different surface, everything has changed.</summary>
    public Damage TakeDamage(SKSurface surface)
    {
        if (_lastSurface != surface) _damage.AddAll();
        _lastSurface = surface;
        _damage.Measure();
        return _damage;
    }

    /// <summary>Aligns images to whole pixels, except those that move slowly: they would jump from one pixel to the next.</summary>
    private static void SnapImages(Span<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        for (var i = 0; i < ops.Length; i++)
            if (IsAtRestOrFast(ops, lastOps, i)) ops[i].SnapsToPixels = true;
    }

    /// <summary>Whether the last frame shows that an image is at rest or moves fast. An image that it didn't contain may be moving slowly.</summary>
    private static bool IsAtRestOrFast(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps, int index)
    {
        ref readonly var op = ref ops[index];
        // Usually, the last frame drew the same image at the same index.
        if (index < lastOps.Length)
        {
            ref readonly var last = ref lastOps[index];
            var isAtRest = op.LooksLike(last) || op.Replaces(last);
            if (isAtRest || op.HasMovedFast(last)) return true;
        }
        // If a scrolling strip has gained or lost items, everything drawn after it has another index, but is still as far from the end.
        var distanceFromEnd = ops.Length - index;
        var lastIndex = lastOps.Length - distanceFromEnd;
        return lastIndex >= 0 && op.LooksLike(lastOps[lastIndex]);
    }

    /// <summary>Returns how many operations, counted from the first, are the same in both frames.</summary>
    private static int CountUnchanged(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        var count = 0;
        while (count < ops.Length && count < lastOps.Length && ops[count].LooksLike(lastOps[count])) count++;
        return count;
    }

    /// <summary>
    /// Whether an otherwise unchanged image has just come to rest. While it moved slowly, it was drawn between pixels and a little blurred. Now it must be
    /// drawn again, because it is aligned to whole pixels and therefore sharp.
    /// </summary>
    private static bool HasJustSnapped(in DrawOp op, in DrawOp last) => op.SnapsToPixels != last.SnapsToPixels && op.IsUprightImage;

    /// <summary>Marks the areas of all operations that are only in one of the frames. Returns whether there are any.</summary>
    private bool AddDifferences(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        var foundAny = false;
        while (!ops.IsEmpty && !lastOps.IsEmpty)
        {
            if (ops[0].LooksLike(lastOps[0]))
            {
                if (HasJustSnapped(ops[0], lastOps[0]))
                {
                    AddDamage(ops[0]);
                    foundAny = true;
                }
                ops = ops[1..];
                lastOps = lastOps[1..];
                continue;
            }
            foundAny = true;
            var (added, removed) = CountDifferent(ops, lastOps);
            AddDamage(ops[..added]);
            AddDamage(lastOps[..removed]);
            ops = ops[added..];
            lastOps = lastOps[removed..];
        }
        // At most one of the frames still has operations.
        AddDamage(ops);
        AddDamage(lastOps);
        return foundAny || !ops.IsEmpty || !lastOps.IsEmpty;
    }

    /// <summary>Returns how many operations were added or removed before the next one that both frames contain.</summary>
    private static (int Added, int Removed) CountDifferent(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        for (var ahead = 1; ahead <= LookAround; ahead++)
        {
            if (ahead < ops.Length && ops[ahead].LooksLike(lastOps[0])) return (ahead, 0);
            if (ahead < lastOps.Length && ops[0].LooksLike(lastOps[ahead])) return (0, ahead);
        }
        return (1, 1);
    }

    private void AddDamage(ReadOnlySpan<DrawOp> ops)
    {
        foreach (ref readonly var op in ops) AddDamage(op);
    }

    private void AddDamage(in DrawOp op)
    {
        if (op.IsBoundless) _damage.AddAll();
        else _damage.Add(op.Bounds);
    }
}
