using SkiaSharp;

namespace Stagix;

/// <summary>Hides what lies outside its node's rectangle, also for input.</summary>
public sealed class Mask : Stagelet
{
    private SKRoundRect? _shape;
    private (Rect, float) _shaped;

    public float Corner { get; set; }

    internal SKRoundRect Shape
    {
        get
        {
            var area = Node.Rect;
            if (_shape != null && _shaped == (area, Corner)) return _shape;
            _shaped = (area, Corner);
            return _shape = new(new(area.XMin, -area.YMax, area.XMax, -area.YMin), Corner);
        }
    }
}
