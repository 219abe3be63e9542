using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Mercantile;

public static class AssetRepositoryExtensions
{
    public static Currency? GetCurrency(this AssetRepository assets, string currencyId) => assets.GetStageasset<Currency>(currencyId);

    /// <summary>Returns the powerup for each ID, or null for unknown IDs.</summary>
    public static List<Powerup?> GetPowerUps(this AssetRepository assets, IEnumerable<string> powerUpIds) =>
        [.. powerUpIds.Select(assets.GetComponent<Powerup>)];

    /// <summary>Returns the wares with any of these tags, in the order of the repository.</summary>
    public static List<Ware> GetAllLookStageasset(this AssetRepository assets, params string[] tags) =>
        [.. from ware in assets.AssetMap.Values.OfType<Ware>() from tag in tags where tag == ware.Tag select ware];

    /// <summary>
    /// Returns the requested powerup if it is available, or else the first available one. Available powerups are
    /// those equipped for the match or, if none are equipped, all boosts that the player owns.
    /// </summary>
    public static Powerup? SelectAvailablePowerUp(this AssetRepository assets, string powerUpID, IReadOnlyList<Powerup> equipped, MultiWareInventory owned)
    {
        if (assets.GetComponent<Powerup>(powerUpID) is not { } requested) return null;
        var available = equipped.Count > 0
            ? equipped
            : [.. owned.MultiItems.Select(static item => item.Ware?.GetContent<Powerup>()).OfType<Powerup>().Where(static powerup => powerup.IsBoost)];
        return available.Contains(requested) ? requested : available.FirstOrDefault();
    }
}
