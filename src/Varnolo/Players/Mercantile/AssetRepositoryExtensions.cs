using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Mercantile;

public static class AssetRepositoryExtensions
{
    public static Currency? GetCurrency(this AssetRepository assets, string currencyId) => assets.GetStageasset<Currency>(currencyId);

    /// <summary>Returns one entry for each ID, which is null if the ID is unknown.</summary>
    public static List<Powerup?> GetPowerUps(this AssetRepository assets, IEnumerable<string> powerUpIds) =>
        [.. powerUpIds.Select(assets.GetComponent<Powerup>)];

    /// <summary>Returns the wares with any of these tags, in the order of the table.</summary>
    public static List<Ware> GetAllLookStageasset(this AssetRepository assets, params string[] tags) =>
        [.. from ware in assets.AssetMap.Values.OfType<Ware>() from tag in tags where tag == ware.Tag select ware];

    /// <summary>
    /// Returns the requested powerup if it is available, or else the first available one. The available powerups are
    /// those that the player has equipped for the match or, if there are none, all boosts that they own.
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
