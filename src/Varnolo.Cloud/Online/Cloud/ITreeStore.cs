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

    /// <summary>Sets the named children in one step and keeps the others. A name can lead deeper, for example "users/abc".</summary>
    Task Update(CloudPath path, IReadOnlyDictionary<string, object?> children, CancellationToken cancellation = default);

    /// <summary>Replaces a value with the result of the function. Nothing else can change it in between.</summary>
    /// <param name="change">Called on the caller's thread, and again whenever another client was faster. Null leaves everything
    /// unchanged.</param>
    /// <returns>The new value, or null if the function returned null.</returns>
    Task<TreeSnapshot?> Change(CloudPath path, Func<object?, TreeChange?> change, CancellationToken cancellation = default);

    /// <summary>Finds the children of a node by the plain value of one of their own children.</summary>
    /// <returns>A map of the first ones, sorted by name, or null if there are none.</returns>
    Task<IReadOnlyDictionary<string, object?>?> Find(CloudPath path, string child, object value, int limit, CancellationToken cancellation = default);
}

/// <param name="Value">Replaces the previous value. Null removes it.</param>
public sealed record TreeChange(object? Value);

/// <param name="Value">A map, a list or a plain value. Null if there is nothing.</param>
/// <param name="Json">The same as JSON text.</param>
public sealed record TreeSnapshot(string? Key, object? Value, string Json);

/// <summary>One place in the tree.</summary>
internal sealed record TreeNode(ITreeStore Tree, CloudPath Path)
{
    /// <summary>Its own name, or null for the root.</summary>
    public string? Key => Path.Name;

    public TreeNode Child(string name) => new(Tree, Path.Child(name));

    /// <summary>A child with a new name. The names sort by the time at which they were created.</summary>
    public TreeNode NewChild() => Child($"{Guid.CreateVersion7(GameClock.Instance.GetUtcNow()):N}");
}
