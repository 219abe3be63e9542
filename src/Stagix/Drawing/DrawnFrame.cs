namespace Stagix;

/// <summary>The drawing operations of one frame, from bottom to top, and the shapes that clip them.</summary>
internal sealed class DrawnFrame
{
    private DrawOp[] _ops = new DrawOp[256];
    private DrawOp[] _sorted = [];
    private int _count;
    private bool _hasLayers;

    public Span<DrawOp> Ops => _ops.AsSpan(0, _count);

    public List<ClipShape> Clips { get; } = [];

    /// <summary>The size of the picture.</summary>
    public (int Width, int Height) PixelSize { get; private set; }

    /// <summary>Empties the frame, but keeps its memory.</summary>
    public void Begin(int pixelWidth, int pixelHeight)
    {
        PixelSize = (pixelWidth, pixelHeight);
        Clips.Clear();
        _count = 0;
        _hasLayers = false;
    }

    public void Add(in DrawOp op)
    {
        if (_count == _ops.Length) Array.Resize(ref _ops, _count * 2);
        _ops[_count] = op;
        _count++;
        _hasLayers |= op.Layer != 0;
    }

    /// <summary>Sorts the operations by layer, so that higher layers are drawn on top of lower ones. Within a layer, the order stays the same.</summary>
    public void SortLayers()
    {
        if (!_hasLayers) return;
        if (_sorted.Length < _ops.Length) _sorted = new DrawOp[_ops.Length];
        var sortedCount = 0;
        var layer = FindLayerAbove(long.MinValue);
        while (sortedCount < _count)
        {
            foreach (ref readonly var op in Ops)
            {
                if (op.Layer != layer) continue;
                _sorted[sortedCount] = op;
                sortedCount++;
            }
            layer = FindLayerAbove(layer);
        }
        (_ops, _sorted) = (_sorted, _ops);
    }

    private long FindLayerAbove(long layer)
    {
        var next = long.MaxValue;
        foreach (ref readonly var op in Ops)
            if (op.Layer > layer && op.Layer < next) next = op.Layer;
        return next;
    }
}
