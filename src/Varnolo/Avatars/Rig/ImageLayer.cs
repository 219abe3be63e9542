using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Shapes that always move together, such as those of the head. They're painted into an image once, with light from above. When the avatar moves, only the
/// image is moved.
/// </summary>
internal sealed class ImageLayer : AvatarLayer
{
    private readonly Stagenode _carrier;

    /// <summary>What the image shows: the shapes as they were when the avatar was at rest.</summary>
    private readonly RestingShape[] _restingShapes;

    /// <summary>The part of the image that the shapes cover.</summary>
    private readonly SKRect _area;

    /// <summary>Converts positions in the avatar to positions on the carrier, as they were at rest.</summary>
    private readonly Matrix3x2 _avatarToRestingCarrier = Matrix3x2.Identity;

    /// <summary>Creates the layer while the avatar is at rest.</summary>
    /// <param name="carrier">The node with which all shapes move.</param>
    /// <param name="previousLayers">If one of these layers looks the same, its image is reused.</param>
    public ImageLayer(Stagenode avatar, Stagenode carrier, List<AvatarShape> shapes, IEnumerable<ImageLayer> previousLayers) : base(avatar, shapes)
    {
        _carrier = carrier;
        if (Matrix3x2.Invert(carrier.World, out var worldToCarrier)) _avatarToRestingCarrier = avatar.World * worldToCarrier;
        _restingShapes = [.. shapes.Select(shape => new RestingShape(shape.Path, shape.Color, GetTransform(shape)))];
        foreach (var (shape, restingShape) in shapes.Zip(_restingShapes)) _area.Union(GetArea(shape, restingShape.Transform));
        var sameLayer = previousLayers.FirstOrDefault(layer => layer._restingShapes.SequenceEqual(_restingShapes));
        Image = sameLayer?.Image ?? new Sprite(PaintImage);
    }

    /// <summary>The lit shapes at rest. The image covers the area <see cref="AvatarDrawList.Reach"/>.</summary>
    public Sprite Image { get; }

    /// <summary>How the image must be moved to show the avatar's current pose, in avatar units.</summary>
    public SKMatrix Movement { get; private set; } = SKMatrix.Identity;

    public override void Move()
    {
        // An avatar that's scaled to nothing has no inverse. It's invisible, so its layers can stay where they are.
        if (!Matrix3x2.Invert(Avatar.World, out var worldToAvatar)) return;
        // Every point keeps its position on the carrier, and the carrier has moved in the avatar.
        var carrierToAvatar = _carrier.World * worldToAvatar;
        Movement = ToAvatarUnits(_avatarToRestingCarrier * carrierToAvatar);
    }

    /// <summary>Paints the shapes directly, without the image.</summary>
    public override void Paint(SKCanvas canvas)
    {
        // Use a separate layer, so that the light doesn't affect anything behind the shapes.
        canvas.SaveLayer(Movement.MapRect(_area), null);
        canvas.Concat(Movement);
        PaintAtRest(canvas);
        canvas.Restore();
    }

    private static SKRect GetArea(AvatarShape shape, SKMatrix transform)
    {
        var margin = shape.Stroke / 2 + .01f;
        return transform.MapRect(SKRect.Inflate(shape.Path.Bounds, margin, margin));
    }

    private void PaintImage(SKCanvas canvas, SKRect area)
    {
        var reach = AvatarDrawList.Reach;
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / reach.Width);
        canvas.Translate(-reach.Left, -reach.Top);
        PaintAtRest(canvas);
        canvas.Restore();
    }

    private void PaintAtRest(SKCanvas canvas)
    {
        using var paint = CreatePaint();
        foreach (var (shape, restingShape) in Shapes.Zip(_restingShapes)) PaintShape(canvas, paint, shape, restingShape.Color, restingShape.Transform);
        PaintLight(canvas);
    }

    /// <summary>Paints light from above over all shapes together, so that they look three-dimensional.</summary>
    private void PaintLight(SKCanvas canvas)
    {
        var shade = new SKColor(0x4A, 0x31, 0x91);
        using var light = SKShader.CreateRadialGradient(
            new(-.15f, -.55f),
            1.6f,
            [SKColors.White.WithAlpha(60), SKColors.White.WithAlpha(0), shade.WithAlpha(0), shade.WithAlpha(60)],
            [0, .4f, .5f, 1],
            SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, BlendMode = SKBlendMode.SrcATop };
        canvas.DrawRect(_area, paint);
    }

    private readonly record struct RestingShape(SKPath Path, Color Color, SKMatrix Transform);
}
