/*
 * Looks up the pictures of boards and stones by id. The two shared registries are built from
 * BoardLook.All and StoneSet.All, and CosmeticOptions adds them to the stage's resources before it
 * loads them from there.
 */
using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Economy.Cosmetics;

/// <summary>The picture of something that the player can own.</summary>
public sealed record UIAssetType(string Id, Sprite Image);

/// <summary>Pictures by id. Ids are unique.</summary>
public sealed class AssetRegistry(string name, params IEnumerable<UIAssetType> assets)
{
    public static readonly AssetRegistry
        BoardCosmeticOptions = new("BoardCosmeticOptionAssetRegistry", BoardLook.All.Select(static look => new UIAssetType(look.Id, look.Miniature))),
        StoneCosmeticOptions = new("StoneCosmeticOptionAssetRegistry", StoneSet.All.Select(static set => new UIAssetType(set.Id, set.Miniature)));

    /// <summary>
    /// ToDictionary throws on a duplicate id, so a repeated id in either list would make this
    /// type's static initialisation fail.
    /// </summary>
    private readonly Dictionary<string, UIAssetType> _assets = assets.ToDictionary(static asset => asset.Id);

    public bool TryGetAsset(string id, [NotNullWhen(true)] out UIAssetType? asset)
    {
        if (_assets.TryGetValue(id, out asset)) return true;
        Log.Error($"[{name}] No asset found for id ({id})");
        return false;
    }
}
