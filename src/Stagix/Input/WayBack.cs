namespace Stagix;

/// <summary>A component with a way back, such as a popup that closes.</summary>
public interface IBackTarget
{
    /// <summary>Answers whether it went back. If not, the one that lies below it is asked.</summary>
    bool GoBack();
}

/// <summary>Finds who is meant by Escape: of all that lie on top of each other, the topmost that has a way back.</summary>
internal static class WayBack
{
    public static bool Take(Stage stage)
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
