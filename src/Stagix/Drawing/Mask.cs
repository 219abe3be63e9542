/*
 * Builds the rounded clip shape on request, and again only after the node's rectangle or corner
 * changes.
 */
using SkiaSharp;

namespace Stagix;

/// <summary>Hides everything outside its node's rectangle, and blocks input there.</summary>
public sealed class Mask : Stagelet
{
    private SKRoundRect? _shape;
    private (Rect, float) _shapeKey;

    public float Corner { get; set; }

    internal SKRoundRect Shape
    {
        get
        {
            var area = Node.Rect;
            // Keep the same object: clip shapes compare by reference, so an equal new one would
            // count as changed.
            if (_shape != null && _shapeKey == (area, Corner)) return _shape;
            _shapeKey = (area, Corner);
            _shape = new SKRoundRect(area.ToSkia(), Corner);
            return _shape;
        }
    }
}
