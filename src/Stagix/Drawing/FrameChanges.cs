using SkiaSharp;

namespace Stagix;

/// <summary>Compares each frame with the previous one, and collects what has changed until the renderer takes it.</summary>
internal sealed class FrameChanges
{
    /// <summary>How many operations ahead to search for one that both frames contain, after operations were added or removed.</summary>
    private const int LookAround = 12;

    private readonly Damage _damage = new();
    private SKSurface? _lastSurface;
    private int _stillCount;

    /// <summary>Returns whether the frames look different. Also decides which images of the new frame are aligned to whole pixels.</summary>
    public bool Compare(DrawnFrame frame, DrawnFrame last)
    {
        var ops = frame.Ops;
        var lastOps = last.Ops;
        SnapImages(ops, lastOps);
        _damage.Fit(frame.PixelSize.Width, frame.PixelSize.Height);
        if (frame.PixelSize != last.PixelSize || !frame.Clips.SequenceEqual(last.Clips))
        {
            _stillCount = 0;
            _damage.AddAll();
            return true;
        }

        var stillCount = CountStill(ops, lastOps);
        _stillCount = Math.Min(_stillCount, stillCount);
        AddDifferences(ops, lastOps);
        var hasSameOps = stillCount == ops.Length && stillCount == lastOps.Length;
        return !hasSameOps || HaveAnyJustSnapped(ops, lastOps);
    }

    /// <summary>Returns how many operations, counted from the first, have stayed the same since the last call.</summary>
    public int TakeStillCount()
    {
        var count = _stillCount;
        _stillCount = int.MaxValue;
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

    /// <summary>Decides which images are aligned to whole pixels.</summary>
    private static void SnapImages(Span<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        for (var i = 0; i < ops.Length; i++)
        {
            var isStill = i < lastOps.Length && ops[i].LooksLike(lastOps[i]);
            if (isStill || MaySnap(ops, lastOps, i)) ops[i].SnapsToPixels = true;
        }
    }

    /// <summary>Returns how many operations, counted from the first, are the same in both frames.</summary>
    private static int CountStill(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        var count = 0;
        while (count < ops.Length && count < lastOps.Length && ops[count].LooksLike(lastOps[count])) count++;
        return count;
    }

    /// <summary>Whether an operation that differs from the one with the same index may still be aligned to whole pixels.</summary>
    private static bool MaySnap(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps, int index)
    {
        ref readonly var op = ref ops[index];
        // Also compare from the end: items entering or leaving a scrolling strip shift the indices of everything drawn after them.
        var indexFromEnd = index + lastOps.Length - ops.Length;
        if (indexFromEnd >= 0 && indexFromEnd != index && op.LooksLike(lastOps[indexFromEnd])) return true;
        return index < lastOps.Length && (op.HasMovedFast(lastOps[index]) || op.Replaces(lastOps[index]));
    }

    /// <summary>Whether an otherwise unchanged image must be drawn again, because it has come to rest and is now aligned to whole pixels.</summary>
    private static bool HasJustSnapped(in DrawOp op, in DrawOp last) => op.SnapsToPixels != last.SnapsToPixels && op.IsUprightImage;

    /// <param name="ops">Operations that are otherwise the same as the last ones.</param>
    private static bool HaveAnyJustSnapped(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        for (var i = 0; i < ops.Length; i++)
            if (HasJustSnapped(ops[i], lastOps[i])) return true;
        return false;
    }

    /// <summary>Marks the areas of all operations that are only in one of the frames.</summary>
    private void AddDifferences(ReadOnlySpan<DrawOp> ops, ReadOnlySpan<DrawOp> lastOps)
    {
        while (!ops.IsEmpty && !lastOps.IsEmpty)
        {
            if (ops[0].LooksLike(lastOps[0]))
            {
                if (HasJustSnapped(ops[0], lastOps[0])) AddDamage(ops[0]);
                ops = ops[1..];
                lastOps = lastOps[1..];
                continue;
            }
            var (added, removed) = CountDifferent(ops, lastOps);
            AddDamage(ops[..added]);
            AddDamage(lastOps[..removed]);
            ops = ops[added..];
            lastOps = lastOps[removed..];
        }
        AddDamage(ops);
        AddDamage(lastOps);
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
