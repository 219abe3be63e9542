namespace Stagix;

/// <summary>A component that can go back, such as a popup that closes.</summary>
public interface IBackTarget
{
    /// <summary>Goes back if possible. If not, returns false, and the next component below gets its turn.</summary>
    bool GoBack();
}

/// <summary>Handles Escape and the mouse's back button by going back in the topmost component that can.</summary>
internal static class BackNavigation
{
    /// <summary>Returns false if no component could go back.</summary>
    public static bool GoBack(Stage stage)
    {
        var targets = new List<(IBackTarget Target, int Layer)>();
        foreach (var root in stage.Scenes.Roots) Collect(root, layer: 0, targets);
        foreach (var (target, _) in targets.OrderBy(static found => found.Layer).Reverse())
            if (target.GoBack()) return true;
        return false;
    }

    /// <summary>Adds the components on the node and below it to the list, in drawing order.</summary>
    private static void Collect(Stagenode node, int layer, List<(IBackTarget, int)> targets)
    {
        if (!node.Active) return;
        layer = node.Order ?? layer;
        foreach (var stagelet in node.StageletList)
            if (stagelet is IBackTarget target && stagelet.IsRunning) targets.Add((target, layer));
        foreach (var child in node.ChildList) Collect(child, layer, targets);
    }
}
