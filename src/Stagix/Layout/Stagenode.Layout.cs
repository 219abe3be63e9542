using System.Numerics;

namespace Stagix;

/// <summary>Remembers a node's original size while a group gives it another one.</summary>
public sealed partial class Stagenode
{
    private Vector2 _givenSize, _laidOutSize;

    /// <summary>The size that the node should have in a group.</summary>
    internal Vector2 PreferredSize
    {
        get
        {
            var item = this.Get<LayoutItem>();
            var size = item?.Size ?? OwnSize;
            return item == null ? size : Vector2.Max(size, item.MinimumSize);
        }
    }

    private Vector2 OwnSize
    {
        get
        {
            // A size that wasn't set by a layout is a new preferred size.
            var size = Size;
            if (size.X != _laidOutSize.X) _givenSize.X = _laidOutSize.X = size.X;
            if (size.Y != _laidOutSize.Y) _givenSize.Y = _laidOutSize.Y = size.Y;
            if (_givenSize is { X: not 0, Y: not 0 }) return _givenSize;

            var content = Vector2.Zero;
            foreach (var stagelet in _stagelets)
                if (stagelet is IPreferredSize { PreferredSize: var wish }) content = Vector2.Max(content, wish);
            return new(_givenSize.X == 0 ? content.X : _givenSize.X, _givenSize.Y == 0 ? content.Y : _givenSize.Y);
        }
    }

    internal void LayOut(Vector2 size)
    {
        if (Size != size) Size = size;
        _laidOutSize = Size;
    }
}
