namespace Varnolo.Online.Cloud;

/// <summary>
/// A tree of plain values: maps, lists, strings, integers, doubles and booleans. Null and an empty map are the same as no
/// value. Writes accept <see cref="ServerTime.Now"/>, which becomes the milliseconds since the beginning of 1970.
/// </summary>
public interface ITreeStore
{
    Task<TreeSnapshot> Read(CloudPath path, CancellationToken cancellation = default);

    /// <summary>Replaces everything at the path with the value. Null removes it.</summary>
    Task Set(CloudPath path, object? value, CancellationToken cancellation = default);

    /// <summary>Sets the named children in one step and keeps the others. A name can also be a path, for example "users/abc".</summary>
    Task Update(CloudPath path, IReadOnlyDictionary<string, object?> children, CancellationToken cancellation = default);

    /// <summary>Replaces a value with the result of the function. Nothing else can change it in between.</summary>
    /// <param name="change">Called on the caller's thread, and again if another client was faster. Return null to leave everything unchanged.</param>
    /// <returns>The new value, or null if the function returned null.</returns>
    Task<TreeSnapshot?> Change(CloudPath path, Func<object?, TreeChange?> change, CancellationToken cancellation = default);

    /// <summary>Finds the children of a node that themselves have a child with this name and value.</summary>
    /// <returns>A map of the first matches, sorted by name, or null if there are none.</returns>
    Task<IReadOnlyDictionary<string, object?>?> Find(CloudPath path, string child, object value, int limit, CancellationToken cancellation = default);
}

/// <param name="Value">Replaces the previous value. Null removes it.</param>
public sealed record TreeChange(object? Value)
{
    public static readonly TreeChange Delete = new(Value: null);
}

/// <param name="Value">A map, a list or a plain value. Null if there is no value.</param>
/// <param name="Json">The value as JSON.</param>
public sealed record TreeSnapshot(string? Key, object? Value, string Json);

/// <summary>A node of the tree, whether or not it has a value.</summary>
internal sealed record TreeNode(ITreeStore Tree, CloudPath Path)
{
    /// <summary>The node's name, or null for the root.</summary>
    public string? Key => Path.Name;

    public TreeNode Child(string name) => new(Tree, Path.Child(name));

    /// <summary>Returns a child with a new name. Names created this way sort by creation time.</summary>
    public TreeNode NewChild() => Child($"{Guid.CreateVersion7(GameClock.Instance.GetUtcNow()):N}");
}
