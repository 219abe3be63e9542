using System.Numerics;

namespace Stagix;

/// <summary>Remembers a node's original size while a group gives it another one.</summary>
public sealed partial class Stagenode
{
    private Vector2 _originalSize;

    /// <summary>The size that a group has given the node.</summary>
    private Vector2 _laidOutSize;

    /// <summary>The size that the node should have in a group, before extra or missing space is distributed.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            var item = this.Get<LayoutItem>();
            if (item == null) return NaturalSize;
            return Vector2.Max(item.Size ?? NaturalSize, item.MinimumSize);
        }
    }

    /// <summary>The original size, in which the content replaces a width or height of 0.</summary>
    private Vector2 NaturalSize
    {
        get
        {
            var size = OriginalSize;
            if (size is { X: not 0, Y: not 0 }) return size;

            var contentSize = Vector2.Zero;
            foreach (var stagelet in _stagelets)
                if (stagelet is IPreferredSize content) contentSize = Vector2.Max(contentSize, content.PreferredSize);
            if (size.X == 0) size.X = contentSize.X;
            if (size.Y == 0) size.Y = contentSize.Y;
            return size;
        }
    }

    /// <summary>The size that the node had before a group resized it. If it has been resized in another way since, that is its new original size.</summary>
    private Vector2 OriginalSize
    {
        get
        {
            var size = Size;
            var isWidthFromGroup = size.X == _laidOutSize.X;
            var isHeightFromGroup = size.Y == _laidOutSize.Y;
            return new Vector2(isWidthFromGroup ? _originalSize.X : size.X, isHeightFromGroup ? _originalSize.Y : size.Y);
        }
    }

    /// <summary>Gives the node another size in a group, and remembers its original one.</summary>
    internal void LayOut(Vector2 size)
    {
        _originalSize = OriginalSize;
        if (Size != size) Size = size;
        _laidOutSize = Size;
    }
}
