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
    public static bool GoBack(Stage stage)
    {
        var targets = new List<(IBackTarget Target, int Layer)>();
        foreach (var root in stage.Scenes.Roots) Collect(root, 0, targets);
        return targets.OrderBy(static found => found.Layer).Reverse().Any(static found => found.Target.GoBack());
    }

    private static void Collect(Stagenode node, int layer, List<(IBackTarget, int)> targets)
    {
        if (!node.Active) return;
        layer = node.Order ?? layer;
        foreach (var stagelet in node.StageletList)
            if (stagelet is IBackTarget target && stagelet.IsRunning) targets.Add((target, layer));
        foreach (var child in node.ChildList) Collect(child, layer, targets);
    }
}
