using System.Numerics;

namespace Stagix;

/// <summary>Finds the nodes that catch input at a position.</summary>
internal static class HitTest
{
    /// <summary>Returns the topmost node, which is the one drawn last.</summary>
    public static Stagenode? Topmost(Stage stage, Vector2 world) => All(stage, world).FirstOrDefault();

    /// <summary>Returns all nodes, topmost first.</summary>
    public static IEnumerable<Stagenode> All(Stage stage, Vector2 world)
    {
        var hits = new List<(Stagenode Node, int Layer)>();
        foreach (var root in stage.Scenes.Roots) Collect(root, world, layer: 0, hits);
        return hits.OrderBy(static hit => hit.Layer).Reverse().Select(static hit => hit.Node);
    }

    /// <summary>Adds the node and everything below it to the list, in drawing order.</summary>
    private static void Collect(Stagenode node, Vector2 world, int layer, List<(Stagenode, int)> hits)
    {
        // A node scaled to zero contains no point, rather than every point.
        if (!node.Active || node.Scale.X == 0 || node.Scale.Y == 0) return;
        if (node.Group is { IsRunning: true, CatchesInput: false }) return;
        if (node.Mask is { IsRunning: true } && !node.Rect.Contains(node.ToLocal(world))) return;
        layer = node.Order ?? layer;
        if (Catches(node) && Contains(node, node.ToLocal(world))) hits.Add((node, layer));
        foreach (var child in node.ChildList) Collect(child, world, layer, hits);
    }

    private static bool Catches(Stagenode node)
    {
        if (node.CatchesInput) return true;
        foreach (var graphic in node.Graphics)
            if (graphic is { CatchesInput: true, IsRunning: true }) return true;
        return false;
    }

    private static bool Contains(Stagenode node, Vector2 local) =>
        node.Get<IPointerShape>() is { } shape ? shape.Contains(local) : node.Rect.Contains(local);
}
