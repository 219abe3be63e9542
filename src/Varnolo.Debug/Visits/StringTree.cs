using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Visits;

/// <summary>A tree of paths that stores common prefixes only once. A/B and A/C become A with the children /B and /C.</summary>
internal sealed class StringTree
{
    private const string Separator = "/";

    private List<StringTree> _children = [];

    public string Value { get; private set; } = "";

    public IReadOnlyList<StringTree> Children => _children;

    /// <summary>Fills an empty tree: the first path becomes the root, and the others are merged into it. Only meant to be called once.</summary>
    public void AddPaths(IReadOnlyList<string> paths)
    {
        var isEmpty = _children.Count == 0 && Value == "";
        if (isEmpty && paths.Count > 0) Value = paths[0];
        foreach (var path in paths.Skip(1))
        {
            var isAdded = AddSubTree(path);
            // "/A" and "/B" have nothing in common but the separator. They become children of a root without a name.
            if (!isAdded) SplitTree(path);
        }
    }

    /// <summary>Adds the path if it has a prefix in common with this node. Returns whether it does.</summary>
    public bool AddSubTree(string path)
    {
        var sharedLength = FindSharedLength(path);
        var hasCommonPrefix = sharedLength > 0;
        if (!hasCommonPrefix) return false;
        if (sharedLength < Value.Length)
        {
            SplitTree(path);
            return true;
        }
        var rest = path[sharedLength..];
        foreach (var child in _children)
            if (child.AddSubTree(rest)) return true;
        _children.Add(new StringTree { Value = rest });
        return true;
    }

    /// <summary>Splits this node at the point where the path differs from it.</summary>
    public void SplitTree(string path)
    {
        var sharedLength = FindSharedLength(path);
        var hasSharedSeparator = sharedLength >= 0;
        if (!hasSharedSeparator) return;
        var oldBranch = new StringTree { Value = Value[sharedLength..], _children = _children };
        var newBranch = new StringTree { Value = path[sharedLength..] };
        _children = [oldBranch, newBranch];
        Value = path[..sharedLength];
    }

    /// <summary>
    /// Returns the length of the common prefix before the last shared separator: 3 for "A/B/C" and "A/B/D", and 0 for "/A" and "/B". Returns −1 if they share
    /// no separator, or are equal.
    /// </summary>
    private int FindSharedLength(string path) => path.Different(Value, Separator);
}
