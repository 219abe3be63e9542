using System.Numerics;

namespace Stagix;

/// <summary>Remembers a node's original size while a group gives it another one.</summary>
public sealed partial class Stagenode
{
    private Vector2 _originalSize, _laidOutSize;

    /// <summary>The size that the node should have in a group, before extra or missing space is distributed.</summary>
    internal Vector2 PreferredSize
    {
        get
        {
            var item = this.Get<LayoutItem>();
            var size = item?.Size ?? NaturalSize;
            return item == null ? size : Vector2.Max(size, item.MinimumSize);
        }
    }

    private Vector2 NaturalSize
    {
        get
        {
            // If the size wasn't set by a layout, it's the new original size.
            var size = Size;
            if (size.X != _laidOutSize.X) _originalSize.X = _laidOutSize.X = size.X;
            if (size.Y != _laidOutSize.Y) _originalSize.Y = _laidOutSize.Y = size.Y;
            if (_originalSize is { X: not 0, Y: not 0 }) return _originalSize;

            var content = Vector2.Zero;
            foreach (var stagelet in _stagelets)
                if (stagelet is IPreferredSize { PreferredSize: var preferred }) content = Vector2.Max(content, preferred);
            return new(_originalSize.X == 0 ? content.X : _originalSize.X, _originalSize.Y == 0 ? content.Y : _originalSize.Y);
        }
    }

    internal void LayOut(Vector2 size)
    {
        if (Size != size) Size = size;
        _laidOutSize = Size;
    }
}
