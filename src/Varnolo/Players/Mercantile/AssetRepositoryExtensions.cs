using Varnolo.Config;

namespace Varnolo.Players.Mercantile;

public static class AssetRepositoryExtensions
{
    /// <summary>Returns the wares with any of these tags, in the order of the repository.</summary>
    public static List<Ware> GetAllLookStageasset(this AssetRepository assets, params string[] tags) =>
        [.. assets.AssetMap.Values.OfType<Ware>().Where(ware => tags.Contains(ware.Tag))];
}
