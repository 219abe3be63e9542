using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Where masks let a shape show.</summary>
internal enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }

/// <summary>An area by which shapes are cut. It moves with each of them.</summary>
internal sealed class AvatarMask(SKPath area) : RigStagelet
{
    public SKPath Area { get; } = area;
}

/// <summary>A shape that the masks of its avatar can cut. It is no part of a painted body, which is cut only once.</summary>
internal sealed class MaskedShape : AvatarShape
{
    public MaskedShape(SKPath path, Vector2 origin = default) : base(path, origin) => IsLit = false;

    public MaskInteraction MaskInteraction { get; set; }

    public override void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        canvas.Save();
        if (MaskInteraction != MaskInteraction.None) Cut(canvas);
        base.Paint(canvas, paint, color);
        canvas.Restore();
    }

    private void Cut(SKCanvas canvas)
    {
        using var builder = new SKPathBuilder();
        foreach (var mask in Node.GetAbove<AvatarControl>()?.Node.AllBelow<AvatarMask>() ?? []) builder.AddPath(mask.Area);
        using var area = builder.Detach();
        canvas.ClipPath(area, MaskInteraction == MaskInteraction.VisibleInsideMask ? SKClipOperation.Intersect : SKClipOperation.Difference, antialias: true);
    }
}
