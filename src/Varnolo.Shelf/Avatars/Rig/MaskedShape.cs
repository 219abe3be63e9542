using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Where a shape is visible, relative to the masks.</summary>
internal enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }

/// <summary>An area that clips shapes. It uses each shape's own coordinates, so it moves with the shape.</summary>
internal sealed class AvatarMask(SKPath area) : RigStagelet
{
    public SKPath Area { get; } = area;
}

/// <summary>
/// A shape that the masks of its avatar can clip. It isn't part of the lit body, which is painted only once and wouldn't follow the masks.
/// </summary>
internal sealed class MaskedShape : AvatarShape
{
    public MaskedShape(SKPath path, Vector2 origin = default) : base(path, origin) => IsLit = false;

    public MaskInteraction MaskInteraction { get; set; }

    public override void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        canvas.Save();
        if (MaskInteraction != MaskInteraction.None) ClipToMasks(canvas);
        base.Paint(canvas, paint, color);
        canvas.Restore();
    }

    private void ClipToMasks(SKCanvas canvas)
    {
        using var builder = new SKPathBuilder();
        var masks = Node.GetAbove<AvatarControl>()?.Node.AllBelow<AvatarMask>() ?? [];
        foreach (var mask in masks) builder.AddPath(mask.Area);
        using var area = builder.Detach();
        var clipping = MaskInteraction == MaskInteraction.VisibleInsideMask ? SKClipOperation.Intersect : SKClipOperation.Difference;
        canvas.ClipPath(area, clipping, antialias: true);
    }
}
