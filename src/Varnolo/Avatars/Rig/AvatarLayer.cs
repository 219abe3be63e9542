using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Shapes of an avatar that are drawn together.</summary>
/// <param name="avatar">The avatar's root. Shapes are painted relative to it.</param>
internal abstract class AvatarLayer(Stagenode avatar, List<AvatarShape> shapes)
{
    public List<AvatarShape> Shapes => shapes;

    protected Stagenode Avatar => avatar;

    /// <summary>Paints the shapes in the avatar's current pose.</summary>
    public abstract void Paint(SKCanvas canvas);

    /// <summary>Called when the avatar has moved.</summary>
    public virtual void Move() { }

    protected static SKPaint CreatePaint() => new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };

    protected static void PaintShape(SKCanvas canvas, SKPaint paint, AvatarShape shape, Color color, in SKMatrix transform)
    {
        canvas.Save();
        canvas.Concat(transform);
        shape.Paint(canvas, paint, color);
        canvas.Restore();
    }

    // Paths use avatar units, with y pointing down. The node tree uses pixels, with y pointing up.

    /// <summary>Returns how the shape's node currently moves, turns and scales its path, in avatar units.</summary>
    protected SKMatrix GetTransform(AvatarShape shape)
    {
        if (!Matrix3x2.Invert(avatar.World, out var worldToAvatar)) return SKMatrix.Identity;
        // The path's origin is the point that lies on the node.
        var originInPixels = new Vector2(shape.Origin.X * AvatarDrawList.Unit, -shape.Origin.Y * AvatarDrawList.Unit);
        var pathToNode = Matrix3x2.CreateTranslation(-originInPixels);
        return ToAvatarUnits(pathToNode * shape.Node.World * worldToAvatar);
    }

    /// <summary>Converts a transform from pixels to avatar units. Only distances depend on the size of the unit, not rotation or scale.</summary>
    protected static SKMatrix ToAvatarUnits(in Matrix3x2 pixels) => new()
    {
        ScaleX = pixels.M11,
        ScaleY = pixels.M22,
        SkewX = -pixels.M21,
        SkewY = -pixels.M12,
        TransX = pixels.M31 / AvatarDrawList.Unit,
        TransY = -pixels.M32 / AvatarDrawList.Unit,
        Persp2 = 1,
    };
}

/// <summary>Shapes that can all move differently, such as those of the eyes. They're painted again whenever the avatar moves.</summary>
internal sealed class RepaintedLayer(Stagenode avatar, List<AvatarShape> shapes) : AvatarLayer(avatar, shapes)
{
    public override void Paint(SKCanvas canvas)
    {
        using var paint = CreatePaint();
        foreach (var shape in Shapes) PaintShape(canvas, paint, shape, shape.Color, GetTransform(shape));
    }
}
