using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The parts of an avatar to draw, in order. Neighbouring shapes that always move together are painted into one image, which then only has to be moved. Shapes
/// that move independently are drawn in between. The node tree is only searched again after a piece has changed.
/// </summary>
public sealed class AvatarDrawList(AvatarControl control)
{
    /// <summary>
    /// The area covered by the painted images, in avatar units. It has room for tall hats at the top, and ends
    /// below the visible part.
    /// </summary>
    public static readonly SKRect Reach = new(-1.1f, -1.4f, 1.1f, 2);

    /// <summary>The number of pixels in the node tree per avatar unit.</summary>
    public const float Unit = 100;

    // Found in the node tree when they're first needed, and forgotten when a piece has changed.
    private Layer[]? _layers;
    private BlenderSet[]? _blenderSets;
    private Attach[]? _attaches;
    private ExpressionProvider[]? _expressionProviders;

    /// <summary>The layers before the last change of pieces. Images that still fit are reused.</summary>
    private Layer[] _lastLayers = [];

    /// <summary>Incremented whenever the avatar's appearance may have changed.</summary>
    public int Version { get; private set; }

    internal BlenderSet[] BlenderSets => _blenderSets ??= [.. control.Node.AllBelow<BlenderSet>()];
    internal Attach[] Attaches => _attaches ??= [.. control.Node.AllBelow<Attach>()];

    internal ExpressionProvider[] ExpressionProviders => _expressionProviders ??= [.. control.Node.AllBelow<ExpressionProvider>()];

    /// <summary>The layers, from back to front.</summary>
    public IReadOnlyList<Layer> Layers => _layers ??= Build();

    /// <summary>Paints the avatar in its current pose. The canvas must be scaled to avatar units (see <see cref="AvatarShape"/>).</summary>
    public void Paint(SKCanvas canvas)
    {
        foreach (var layer in Layers) layer.Paint(canvas);
    }

    /// <summary>Called when a piece has been added or removed.</summary>
    internal void Invalidate()
    {
        if (_layers != null) _lastLayers = _layers;
        _layers = null;
        _blenderSets = null;
        _attaches = null;
        _expressionProviders = null;
        Version++;
    }

    /// <summary>Adds a temporary part in front of everything else, so that the other layers needn't be rebuilt.</summary>
    internal void AddTemporary(Stagenode part)
    {
        // Lit shapes are part of the body's images, which must then be painted again.
        var changesBody = part.AllBelow<AvatarShape>().Any(static shape => shape.IsLit);
        if (_layers == null || changesBody)
        {
            Invalidate();
            return;
        }
        // Update the blenders now, because the avatar itself may not move in this frame.
        foreach (var set in part.AllBelow<BlenderSet>()) set.UpdateBlenderSet();
        var layer = new Layer(control.Node, isLit: false);
        layer.Shapes.AddRange(part.AllBelow<AvatarShape>());
        _layers = [.. _layers, layer];
        // Building the layers has also filled these two lists, so that only the new part is missing.
        _blenderSets = [.. BlenderSets, .. part.AllBelow<BlenderSet>()];
        _attaches = [.. Attaches, .. part.AllBelow<Attach>()];
        Version++;
    }

    /// <summary>Removes temporary parts that have been destroyed.</summary>
    internal void RemoveDestroyed()
    {
        // Lit shapes are part of the body's images, which must then be painted again.
        var hasBodyChanged = _layers?.Any(static layer => layer.IsLit && layer.Shapes.Exists(static shape => shape.IsDestroyed)) == true;
        if (_layers == null || hasBodyChanged)
        {
            Invalidate();
            return;
        }
        foreach (var layer in _layers) layer.Shapes.RemoveAll(static shape => shape.IsDestroyed);
        _layers = Array.FindAll(_layers, static layer => layer.Shapes.Count > 0);
        _blenderSets = Array.FindAll(BlenderSets, static set => !set.IsDestroyed);
        _attaches = Array.FindAll(Attaches, static attach => !attach.IsDestroyed);
        Version++;
    }

    /// <summary>Called when the avatar's colours have changed. Only the images that show them are painted again.</summary>
    internal void Recolour() => Invalidate();

    /// <summary>Moves all attached nodes to their targets.</summary>
    internal void UpdateAttaches()
    {
        foreach (var attach in Attaches) attach.BeginFrame();
        foreach (var attach in Attaches) attach.Follow();
    }

    internal void Move()
    {
        Version++;
        if (_layers == null) return;
        foreach (var layer in _layers) layer.Move(control.Node);
    }

    private Layer[] Build()
    {
        var layers = GroupShapes();
        // The images show the avatar at rest.
        PoseAtRest();
        foreach (var layer in layers) layer.PrepareImage(control.Node, _lastLayers);
        RestorePose();
        foreach (var layer in layers) layer.Move(control.Node);
        return [.. layers];
    }

    private void PoseAtRest()
    {
        foreach (var blender in BlenderSets.SelectMany(static set => set.Blenders)) blender.DisplayDefaultTransforms();
        UpdateAttaches();
    }

    private void RestorePose()
    {
        foreach (var set in BlenderSets) set.UpdateBlenderSet();
        UpdateAttaches();
    }

    /// <summary>
    /// Sorts all shapes from back to front, and divides them into layers. A layer of lit shapes is painted once and then only moved, so they must all move
    /// with the same node, the layer's carrier. Unlit shapes are repainted whenever the avatar moves, so each of them can move differently.
    /// </summary>
    private List<Layer> GroupShapes()
    {
        var movedNodes = control.Node.AllBelow<Blender>().SelectMany(static blender => blender.Blends).Select(static blend => blend.Affected).ToHashSet();
        // Shapes with the same order stay in the order of the node tree.
        var shapes = control.Node.AllBelow<AvatarShape>().OrderBy(static shape => shape.Node.GetAbove<SortingGroup>()?.Order ?? shape.Order);
        List<Layer> layers = [];
        foreach (var shape in shapes)
        {
            var carrier = shape.IsLit ? FindCarrier(shape.Node) : control.Node;
            var previousLayer = layers.LastOrDefault();
            var belongsToPreviousLayer = previousLayer != null && previousLayer.IsLit == shape.IsLit && previousLayer.Carrier == carrier;
            if (!belongsToPreviousLayer) layers.Add(new Layer(carrier, shape.IsLit));
            layers[^1].Shapes.Add(shape);
        }
        return layers;

        // Returns the nearest node above that can move by itself. Pieces that follow another one, such as hats, move with that.
        Stagenode FindCarrier(Stagenode node)
        {
            for (var ancestor = node; ancestor != null && ancestor != control.Node; ancestor = ancestor.Parent)
            {
                if (movedNodes.Contains(ancestor)) return ancestor;
                if (ancestor.Get<Attach>()?.AttachedTo is { } followed) return FindCarrier(followed);
            }
            return control.Node;
        }
    }

    /// <summary>Paints one light from above over everything painted so far, so that the flat shapes look three-dimensional.</summary>
    private static void PaintLight(SKCanvas canvas, SKRect area)
    {
        var shade = new SKColor(0x4A, 0x31, 0x91);
        using var light = SKShader.CreateRadialGradient(
            new(-.15f, -.55f),
            1.6f,
            [SKColors.White.WithAlpha(60), SKColors.White.WithAlpha(0), shade.WithAlpha(0), shade.WithAlpha(60)],
            [0, .4f, .5f, 1],
            SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, BlendMode = SKBlendMode.SrcATop };
        canvas.DrawRect(area, paint);
    }

    /// <summary>A group of consecutive shapes in the drawing order.</summary>
    public sealed class Layer(Stagenode carrier, bool isLit)
    {
        private readonly List<(SKPath Path, Color Color, SKMatrix Transform)> _restingShapes = [];

        /// <summary>Converts positions in the avatar to positions on the carrier, as they were when the image was painted.</summary>
        private Matrix3x2 _avatarToRestingCarrier = Matrix3x2.Identity;
        private SKRect _area;

        internal Stagenode Carrier => carrier;
        internal List<AvatarShape> Shapes { get; } = [];

        /// <summary>Whether the shapes are lit from above. On the screen, they're then shown by moving <see cref="Image"/>.</summary>
        public bool IsLit => isLit;

        /// <summary>The lit shapes, painted at rest. It covers the area <see cref="Reach"/>. Null for unlit ones.</summary>
        public Sprite? Image { get; private set; }

        /// <summary>How the image must be moved to show the avatar's current pose, in avatar units.</summary>
        public SKMatrix Place { get; private set; } = SKMatrix.Identity;

        /// <summary>Paints the shapes in the avatar's current pose, without using <see cref="Image"/>.</summary>
        internal void Paint(SKCanvas canvas)
        {
            using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
            if (!isLit)
            {
                PaintInCurrentPose(canvas, paint);
                return;
            }
            // Use a separate layer, so that the light doesn't affect anything behind the body.
            canvas.SaveLayer(Place.MapRect(_area), null);
            canvas.Concat(Place);
            PaintAtRest(canvas, paint);
            canvas.Restore();
        }

        /// <summary>
        /// Stores how all shapes look at rest, which is how the image will show them. If a previous layer looked the same, its image is reused.
        /// </summary>
        internal void PrepareImage(Stagenode root, Layer[] previousLayers)
        {
            if (!isLit) return;
            var avatarToWorld = root.World;
            if (Matrix3x2.Invert(carrier.World, out var worldToCarrier)) _avatarToRestingCarrier = avatarToWorld * worldToCarrier;
            _restingShapes.AddRange(Shapes.Select(shape => (shape.Path, shape.Color, GetTransform(shape, root))));
            _area = default;
            foreach (var (shape, (path, _, transform)) in Shapes.Zip(_restingShapes))
            {
                var margin = shape.Stroke / 2 + .01f;
                _area.Union(transform.MapRect(SKRect.Inflate(path.Bounds, margin, margin)));
            }
            var sameLayer = previousLayers.FirstOrDefault(layer => layer.IsLit && layer._restingShapes.SequenceEqual(_restingShapes));
            Image = sameLayer?.Image ?? new(PaintImage);
        }

        /// <summary>Updates <see cref="Place"/> after the avatar has moved.</summary>
        internal void Move(Stagenode root)
        {
            // An avatar that's scaled to nothing has no inverse. It's invisible, so its layers can stay where they are.
            if (!isLit || !Matrix3x2.Invert(root.World, out var worldToAvatar)) return;
            // Every point keeps its position on the carrier, and the carrier has moved in the avatar.
            var carrierToWorld = carrier.World;
            var carrierToAvatar = carrierToWorld * worldToAvatar;
            Place = ToAvatarUnits(_avatarToRestingCarrier * carrierToAvatar);
        }

        private void PaintImage(SKCanvas canvas, SKRect area)
        {
            using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
            canvas.Save();
            canvas.Translate(area.Left, area.Top);
            canvas.Scale(area.Width / Reach.Width);
            canvas.Translate(-Reach.Left, -Reach.Top);
            PaintAtRest(canvas, paint);
            canvas.Restore();
        }

        /// <summary>Paints the shapes as they were when the avatar was at rest, and the light on them.</summary>
        private void PaintAtRest(SKCanvas canvas, SKPaint paint)
        {
            for (var i = 0; i < Shapes.Count; i++)
            {
                canvas.Save();
                canvas.Concat(_restingShapes[i].Transform);
                Shapes[i].Paint(canvas, paint, _restingShapes[i].Color);
                canvas.Restore();
            }
            PaintLight(canvas, _area);
        }

        private void PaintInCurrentPose(SKCanvas canvas, SKPaint paint)
        {
            foreach (var shape in Shapes)
            {
                canvas.Save();
                canvas.Concat(GetTransform(shape, carrier));
                shape.Paint(canvas, paint, shape.Color);
                canvas.Restore();
            }
        }

        // Paths use avatar units, with y pointing down. The node tree uses pixels, with y pointing up.

        /// <summary>Returns how the shape's node moves, turns and scales its path, in avatar units.</summary>
        private static SKMatrix GetTransform(AvatarShape shape, Stagenode root)
        {
            if (!Matrix3x2.Invert(root.World, out var worldToRoot)) return SKMatrix.Identity;
            // The path's origin is the point that lies on the node.
            var originInPixels = new Vector2(shape.Origin.X * Unit, -shape.Origin.Y * Unit);
            var pathToNode = Matrix3x2.CreateTranslation(-originInPixels);
            return ToAvatarUnits(pathToNode * shape.Node.World * worldToRoot);
        }

        /// <summary>Converts a transform from pixels to avatar units. Only distances depend on the size of the unit, not rotation or scale.</summary>
        private static SKMatrix ToAvatarUnits(in Matrix3x2 pixels) => new()
        {
            ScaleX = pixels.M11,
            ScaleY = pixels.M22,
            SkewX = -pixels.M21,
            SkewY = -pixels.M12,
            TransX = pixels.M31 / Unit,
            TransY = -pixels.M32 / Unit,
            Persp2 = 1,
        };
    }
}
