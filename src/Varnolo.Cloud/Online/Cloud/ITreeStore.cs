namespace Varnolo.Online.Cloud;

/// <summary>
/// One tree of plain values: maps, lists, texts, whole numbers, doubles and booleans. A null or an empty map is
/// nothing there. Writes take <see cref="ServerTime.Now"/>, which becomes milliseconds since the beginning of 1970.
/// </summary>
public interface ITreeStore
{
    Task<TreeSnapshot> Read(CloudPath path, CancellationToken cancellation = default);

    /// <summary>Puts the value in the place of all that lies at the path; a null removes it.</summary>
    Task Set(CloudPath path, object? value, CancellationToken cancellation = default);

    /// <summary>Sets the named children at one stroke and leaves the others. A name may lead deeper, as "users/abc".</summary>
    Task Update(CloudPath path, IReadOnlyDictionary<string, object?> children, CancellationToken cancellation = default);

    /// <summary>Puts what the function makes of a value in its place, and nobody else comes between.</summary>
    /// <param name="change">Called on the caller's thread, and again whenever somebody else was faster. Null refuses: all stays as it is.</param>
    /// <returns>What lies there afterwards; null if the change was refused.</returns>
    Task<TreeSnapshot?> Change(CloudPath path, Func<object?, TreeChange?> change, CancellationToken cancellation = default);

    /// <summary>Finds children by a plain value below them.</summary>
    /// <returns>A map of the first ones, in the order of their names; null without any.</returns>
    Task<IReadOnlyDictionary<string, object?>?> Find(CloudPath path, string child, object value, int limit, CancellationToken cancellation = default);
}

/// <param name="Value">Takes the place of what was there; null removes it.</param>
public sealed record TreeChange(object? Value);

/// <param name="Value">A map, a list or a plain value; null where nothing lies.</param>
/// <param name="Json">The same as JSON text.</param>
public sealed record TreeSnapshot(string? Key, object? Value, string Json);

/// <summary>One place in the tree.</summary>
internal sealed record TreeNode(ITreeStore Tree, CloudPath Path)
{
    /// <summary>Its own name; none at the root.</summary>
    public string? Key => Path.Name;

    public TreeNode Child(string name) => new(Tree, Path.Child(name));

    /// <summary>A child with a new name. Names that are made later come later in their order.</summary>
    public TreeNode NewChild() => Child($"{Guid.CreateVersion7(GameClock.Instance.GetUtcNow()):N}");
}
