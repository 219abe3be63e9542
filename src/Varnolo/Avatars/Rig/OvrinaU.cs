using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Helper functions of the rig. Avatar editors use more of them than the game.</summary>
public static partial class OvrinaU
{
    /// <summary>Returns all components of a type on the node and above it, nearest first.</summary>
    public static List<T> GetComponentsInParents<T>(Stagenode node) where T : class => GetComponentsInParents<T>(node, null);

    /// <inheritdoc cref="GetComponentsInParents{T}(Stagenode)"/>
    public static List<T> GetComponentsInParents<T>(Stagelet component) where T : class => GetComponentsInParents<T>(component.Node, null);

    /// <inheritdoc cref="GetComponentsInParents{T}(Stagenode)"/>
    /// <param name="upto">The search stops before this component's node.</param>
    public static List<T> GetComponentsInParents<T>(Stagelet component, Stagelet upto) where T : class => GetComponentsInParents<T>(component.Node, upto.Node);

    private static List<T> GetComponentsInParents<T>(Stagenode node, Stagenode? end) where T : class
    {
        List<T> found = [];
        for (var ancestor = node; ancestor != null && ancestor != end; ancestor = ancestor.Parent) found.AddRange(ancestor.GetAll<T>());
        return found;
    }
}
