using System.Numerics;

namespace Stagix;

/// <summary>Finds the topmost node that catches input at a position, which is the one drawn last.</summary>
internal static class HitTest
{
    private struct Hit
    {
        public Stagenode? Node;
        public int Layer;
        public List<(Stagenode Node, int Layer)>? All;
    }

    public static Stagenode? Topmost(Stage stage, Vector2 world)
    {
        var hit = new Hit { Layer = int.MinValue };
        foreach (var root in stage.Scenes.Roots) Visit(root, world, 0, ref hit);
        return hit.Node;
    }

    /// <summary>Returns all nodes that catch input at a position, topmost first.</summary>
    public static IEnumerable<Stagenode> All(Stage stage, Vector2 world)
    {
        var all = new List<(Stagenode Node, int Layer)>();
        var hit = new Hit { All = all };
        foreach (var root in stage.Scenes.Roots) Visit(root, world, 0, ref hit);
        return all.OrderBy(static found => found.Layer).Reverse().Select(static found => found.Node);
    }

    private static void Visit(Stagenode node, Vector2 world, int layer, ref Hit best)
    {
        // A node scaled to zero contains no point, rather than every point.
        if (!node.Active || node.Scale.X == 0 || node.Scale.Y == 0 || node.Group is { IsRunning: true, CatchesInput: false }) return;
        layer = node.Order ?? layer;
        if (node.Mask is { IsRunning: true } && !node.Rect.Contains(node.ToLocal(world))) return;
        if ((layer >= best.Layer || best.All != null) && Catches(node) && Contains(node, node.ToLocal(world)))
        {
            best.Node = node;
            best.Layer = layer;
            best.All?.Add((node, layer));
        }
        foreach (var child in node.ChildList) Visit(child, world, layer, ref best);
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
