using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Visits;

/// <summary>Paths that say only once what they have in common: A/B and A/C are A, with /B and /C below it.</summary>
internal sealed class StringTree
{
    private const string Separator = "/";

    private List<StringTree> _children = [];

    public string Value { get; private set; } = "";

    public IReadOnlyList<StringTree> Children => _children;

    public void AddPaths(IReadOnlyList<string> paths)
    {
        if (_children.Count == 0 && Value == "" && paths.Count > 0) Value = paths[0];
        foreach (var path in paths.Skip(1))
            if (!AddSubTree(path)) SplitTree(path);
    }

    /// <summary>Answers whether the path belongs here.</summary>
    public bool AddSubTree(string path)
    {
        var shared = path.Different(Value, Separator);
        if (shared < 1) return false;
        if (shared < Value.Length) SplitTree(path);
        else if (!_children.Exists(child => child.AddSubTree(path[shared..]))) _children.Add(new() { Value = path[shared..] });
        return true;
    }

    /// <summary>Cuts this piece where the path leaves it.</summary>
    public void SplitTree(string path)
    {
        var shared = path.Different(Value, Separator);
        if (shared < 0) return;
        _children = [new() { Value = Value[shared..], _children = _children }, new() { Value = path[shared..] }];
        Value = path[..shared];
    }
}
