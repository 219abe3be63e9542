using Stagix;

namespace Varnolo.Config;

/// <summary>
/// The game's shared content by id: store items, currencies, powerups and stones. Looking up an unknown id, or an asset of the wrong type, returns null.
/// </summary>
public sealed class AssetRepository : Stageasset
{
    private readonly Dictionary<string, object> _assetMap = [];

    /// <summary>All content, in the order in which it was added.</summary>
    public IReadOnlyDictionary<string, object> AssetMap => _assetMap;

    /// <summary>Adds content under a unique id. Ids can't contain white space, since some strings list several ids separated by spaces.</summary>
    public void Add(string id, object asset)
    {
        if (id.Length == 0 || id.Any(char.IsWhiteSpace)) throw new ArgumentException($"'{id}' is not a valid id", nameof(id));
        _assetMap.Add(id, asset);
    }

    public T? GetAsset<T>(string? id) where T : class => id == null ? null : _assetMap.GetValueOrDefault(id) as T;

    public T? GetStageasset<T>(string? id) where T : Stageasset => GetAsset<T>(id);

    public Stagemold? GetStagemold(string? id) => GetAsset<Stagemold>(id);

    /// <summary>Returns the component stored under the id or, if it has a different type, one of this type on the same node.</summary>
    public T? GetComponent<T>(string? id) where T : class => GetAsset<Stagelet>(id)?.As<T>();
}

public static class ComponentExtensions
{
    /// <summary>Returns the component itself if it has this type, otherwise the first component of this type on its node.</summary>
    public static T? As<T>(this Stagelet component) where T : class =>
        component as T ?? (component.IsOnNode ? component.Node.Get<T>() : null);
}
