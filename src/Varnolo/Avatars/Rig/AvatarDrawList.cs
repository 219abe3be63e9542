using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The layers of an avatar, in drawing order. The node tree is only searched for shapes again after a piece has changed.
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

    private AvatarLayer[]? _layers;

    /// <summary>The layers before the last change of pieces. Images that still fit are reused.</summary>
    private AvatarLayer[] _lastLayers = [];

    /// <summary>Incremented whenever the avatar's appearance may have changed.</summary>
    public int Version { get; private set; }

    /// <summary>The layers, from back to front.</summary>
    internal IReadOnlyList<AvatarLayer> Layers => _layers ??= Build();

    /// <summary>Paints the avatar in its current pose. The canvas must be scaled to avatar units (see <see cref="AvatarShape"/>).</summary>
    public void Paint(SKCanvas canvas)
    {
        foreach (var layer in Layers) layer.Paint(canvas);
    }

    /// <summary>Called when a piece has been added, removed or coloured.</summary>
    internal void Invalidate()
    {
        if (_layers != null) _lastLayers = _layers;
        Replace(layers: null);
    }

    /// <summary>Called when the avatar has moved.</summary>
    internal void Move()
    {
        foreach (var layer in _layers ?? []) layer.Move();
        Version++;
    }

    /// <summary>Adds a temporary part in front of everything else, so that the other layers needn't be built again.</summary>
    internal void AddTemporary(Stagenode part)
    {
        List<AvatarShape> shapes = [.. part.AllBelow<AvatarShape>()];
        if (_layers == null || HasLitShape(shapes))
        {
            Invalidate();
            return;
        }
        // Pose the part now, because the avatar itself may not move in this frame.
        foreach (var set in part.AllBelow<BlenderSet>()) set.Pose();
        Replace([.. _layers, new RepaintedLayer(control.Node, shapes)]);
    }

    /// <summary>Removes the shapes of temporary parts that have been destroyed.</summary>
    internal void RemoveDestroyed()
    {
        if (_layers == null || HasLitShape(_layers.SelectMany(static layer => layer.Shapes).Where(static shape => shape.IsDestroyed)))
        {
            Invalidate();
            return;
        }
        foreach (var layer in _layers) layer.Shapes.RemoveAll(static shape => shape.IsDestroyed);
        Replace(Array.FindAll(_layers, static layer => layer.Shapes.Count > 0));
    }

    /// <param name="layers">The new layers, or null to build them when they're needed.</param>
    private void Replace(AvatarLayer[]? layers)
    {
        _layers = layers;
        control.Motion.Invalidate();
        Version++;
    }

    /// <summary>Whether one of the shapes is part of an image, which must be painted again if the shape comes or goes.</summary>
    private static bool HasLitShape(IEnumerable<AvatarShape> shapes) => shapes.Any(static shape => shape.IsLit);

    private AvatarLayer[] Build()
    {
        var groups = GroupShapes();
        // Images show the avatar at rest.
        control.Motion.PoseAtRest();
        var layers = groups.ConvertAll(CreateLayer);
        control.Motion.Pose();
        foreach (var layer in layers) layer.Move();
        return [.. layers];
    }

    private AvatarLayer CreateLayer(ShapeGroup group) => group.IsLit
        ? new ImageLayer(control.Node, group.Carrier, group.Shapes, _lastLayers.OfType<ImageLayer>())
        : new RepaintedLayer(control.Node, group.Shapes);

    /// <summary>Sorts all shapes from back to front, and divides them into groups that can be drawn together.</summary>
    private List<ShapeGroup> GroupShapes()
    {
        var movingNodes = control.Node.AllBelow<Blender>().SelectMany(static blender => blender.Blends).Select(static blend => blend.Affected).ToHashSet();
        // Shapes with the same order stay in the order of the node tree.
        var shapes = control.Node.AllBelow<AvatarShape>().OrderBy(static shape => shape.Node.GetAbove<SortingGroup>()?.Order ?? shape.Order);
        List<ShapeGroup> groups = [];
        foreach (var shape in shapes)
        {
            // Unlit shapes are repainted whenever the avatar moves, so they needn't move together.
            var carrier = shape.IsLit ? FindCarrier(shape.Node, movingNodes) : control.Node;
            var lastGroup = groups.LastOrDefault();
            var belongsToLastGroup = lastGroup != null && lastGroup.IsLit == shape.IsLit && lastGroup.Carrier == carrier;
            if (!belongsToLastGroup) groups.Add(new ShapeGroup(shape.IsLit, carrier, Shapes: []));
            groups[^1].Shapes.Add(shape);
        }
        return groups;
    }

    /// <summary>Returns the nearest node above that can move by itself. Pieces that follow another one, such as hats, move with that.</summary>
    private Stagenode FindCarrier(Stagenode node, HashSet<Stagenode> movingNodes)
    {
        for (var ancestor = node; ancestor != null && ancestor != control.Node; ancestor = ancestor.Parent)
        {
            if (movingNodes.Contains(ancestor)) return ancestor;
            if (ancestor.Get<Attach>()?.AttachedTo is { } followed) return FindCarrier(followed, movingNodes);
        }
        return control.Node;
    }

    /// <summary>Consecutive shapes in the drawing order that can be drawn together.</summary>
    /// <param name="IsLit">Whether the shapes are painted into an image, which then only has to be moved.</param>
    /// <param name="Carrier">The node with which all these shapes move.</param>
    private sealed record ShapeGroup(bool IsLit, Stagenode Carrier, List<AvatarShape> Shapes);
}
