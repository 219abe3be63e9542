namespace Stagix;

/// <summary>Finds components on a node, above it and below it. Below a node, parents come before their children.</summary>
public static class Search
{
    /// <summary>Returns the first component of a type on the node itself.</summary>
    public static T? Get<T>(this Stagenode node) where T : class
    {
        foreach (var stagelet in node.StageletList)
            if (stagelet is T found && !stagelet.IsDestroyed)
                return found;
        return null;
    }

    public static IEnumerable<T> GetAll<T>(this Stagenode node) where T : class =>
        node.StageletList.Where(static stagelet => !stagelet.IsDestroyed).OfType<T>();

    /// <summary>Returns the nearest component of a type on the node or above it.</summary>
    public static T? GetAbove<T>(this Stagenode node) where T : class
    {
        for (var at = node; at != null; at = at.Parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Returns the first component of a type on the node or below it.</summary>
    public static T? GetBelow<T>(this Stagenode node, bool onlyActive = true) where T : class =>
        node.AllBelow<T>(onlyActive).FirstOrDefault();

    /// <summary>Returns all components of a type on the node and below it, in drawing order.</summary>
    public static IEnumerable<T> AllBelow<T>(this Stagenode node, bool onlyActive = true) where T : class =>
        node.SelfAndBelow(onlyActive).SelectMany(static at => at.GetAll<T>());

    public static IEnumerable<Stagenode> SelfAndBelow(this Stagenode node, bool onlyActive = true) =>
        onlyActive && !node.IsSwitchedOn() ? [] : node.Walk(onlyActive);

    /// <summary>Finds a node by its path, for example "Panel/Title".</summary>
    public static Stagenode? Find(this Stagenode node, string path)
    {
        var at = node;
        foreach (var name in path.Split('/'))
        {
            at = at.Children.FirstOrDefault(child => child.Name == name);
            if (at == null) return null;
        }
        return at;
    }

    /// <summary>
    /// Whether the node and all nodes above it are switched on. While a tree is waking, this is true earlier than <see cref="Stagenode.ActiveInTree"/>, so that
    /// components can find nodes that wake after them.
    /// </summary>
    public static bool IsSwitchedOn(this Stagenode node)
    {
        if (node.IsDestroyed) return false;
        for (var at = node; at != null; at = at.Parent)
            if (!at.Active) return false;
        return true;
    }

    private static IEnumerable<Stagenode> Walk(this Stagenode node, bool onlyActive)
    {
        yield return node;
        foreach (var child in node.Children)
        {
            if (onlyActive && !child.Active) continue;
            foreach (var below in child.Walk(onlyActive)) yield return below;
        }
    }
}
