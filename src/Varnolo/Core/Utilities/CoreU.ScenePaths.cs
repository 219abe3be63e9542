using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>
/// Converts nodes and components to paths and back. A path lists the names from the top of the scene. For example,
/// <c>Menu/Item|&lt;2-Label</c> is the component Label on child 2 of the menu, which has several children named Item.
/// </summary>
public static partial class CoreU
{
    private const string NamesakeMark = "|<";

    public sealed class ScenePathException(string message) : Exception(message);

    /// <summary>Returns the path of a node or component, or an empty string for anything else.</summary>
    public static string GetScenePath(object? thing) => thing switch
    {
        Stagenode node => GetStagenodePath(node),
        Stagelet { IsOnNode: true } stagelet => $"{GetStagenodePath(stagelet.Node)}-{stagelet.GetType().Name}",
        _ => "",
    };

    public static string GetStagenodePath(Stagenode node)
    {
        var name = GetAdjustedName(node);
        return node.Parent == null ? name : $"{GetStagenodePath(node.Parent)}/{name}";
    }

    /// <summary>Returns the node's name, followed by its index if a sibling has the same name.</summary>
    public static string GetAdjustedName(Stagenode node) =>
        HasNamesakeSiblings(node) ? $"{node.Name}{NamesakeMark}{node.SiblingIndex}" : node.Name;

    public static bool HasNamesakeSiblings(Stagenode node)
    {
        var siblings = node.Parent?.Children ?? node.Scene?.Roots ?? [];
        return siblings.Any(other => other != node && other.Name == node.Name);
    }

    /// <summary>
    /// Returns the node or component at a path that starts at one of the given nodes, or null if there is none. Throws if the path itself is null.
    /// </summary>
    public static Stageobject? GetByScenePath(string? path, IReadOnlyList<Stagenode> roots)
    {
        if (path == null) throw new ScenePathException("Provided scene path not valid");
        // The last hyphen separates the node's path from the component's name.
        var hyphen = path.LastIndexOf('-');
        if (hyphen < 0) return FindNode(path, roots);
        var node = FindNode(path[..hyphen], roots);
        var componentName = path[(hyphen + 1)..];
        return node?.Stagelets.FirstOrDefault(stagelet => stagelet.GetType().Name == componentName);
    }

    private static Stagenode? FindNode(string nodePath, IReadOnlyList<Stagenode> roots)
    {
        Stagenode? node = null;
        foreach (var piece in nodePath.Split('/'))
        {
            var next = FindByPiece(node?.Children ?? roots, piece);
            if (next == null)
            {
                if (node != null) Log.Info($"Unable to find {piece} in scene path {nodePath}");
                return null;
            }
            node = next;
        }
        return node;
    }

    /// <summary>Finds the node for one step of a path, such as "Item" or, if several siblings have this name, "Item|&lt;2" for the node with index 2.</summary>
    private static Stagenode? FindByPiece(IReadOnlyList<Stagenode> siblings, string piece)
    {
        var parts = piece.Split(NamesakeMark, count: 2);
        var firstWithName = siblings.FirstOrDefault(node => node.Name == parts[0]);
        if (firstWithName == null) return null;
        // The other nodes with this name may be gone by now. Then the index isn't needed any more, and may be wrong.
        var needsIndex = parts.Length == 2 && HasNamesakeSiblings(firstWithName);
        if (!needsIndex) return firstWithName;
        return int.TryParse(parts[1], out var index) && siblings.CanHaveIndex(index) ? siblings[index] : null;
    }
}
