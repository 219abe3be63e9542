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

    /// <summary>The original size, in which the content replaces a width or height of 0.</summary>
    private Vector2 NaturalSize
    {
        get
        {
            var size = OriginalSize;
            if (size is { X: not 0, Y: not 0 }) return size;

            var content = Vector2.Zero;
            foreach (var stagelet in _stagelets)
                if (stagelet is IPreferredSize { PreferredSize: var preferred }) content = Vector2.Max(content, preferred);
            return new(size.X == 0 ? content.X : size.X, size.Y == 0 ? content.Y : size.Y);
        }
    }

    /// <summary>The size that the node had before a group resized it. If it has been resized in another way since, that is its new original size.</summary>
    private Vector2 OriginalSize
    {
        get
        {
            var size = Size;
            return new(size.X == _laidOutSize.X ? _originalSize.X : size.X, size.Y == _laidOutSize.Y ? _originalSize.Y : size.Y);
        }
    }

    internal void LayOut(Vector2 size)
    {
        _originalSize = OriginalSize;
        if (Size != size) Size = size;
        _laidOutSize = Size;
    }
}
