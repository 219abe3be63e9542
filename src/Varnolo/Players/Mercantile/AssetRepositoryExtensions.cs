using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Mercantile;

public static class AssetRepositoryExtensions
{
    public static Currency? GetCurrency(this AssetRepository assets, string currencyId) => assets.GetStageasset<Currency>(currencyId);

    /// <summary>One for each id, and nothing for an id that names none.</summary>
    public static List<Powerup?> GetPowerUps(this AssetRepository assets, IEnumerable<string> powerUpIds) =>
        [.. powerUpIds.Select(assets.GetComponent<Powerup>)];

    /// <summary>The wares with one of these tags, in the order of the table.</summary>
    public static List<Ware> GetAllLookStageasset(this AssetRepository assets, params string[] tags) =>
        [.. from ware in assets.AssetMap.Values.OfType<Ware>() from tag in tags where tag == ware.Tag select ware];

    /// <summary>
    /// The powerup that was asked for if it is at hand, else the first one that is. At hand is what the player took into
    /// the match, or, when that is nothing, every boost he owns.
    /// </summary>
    public static Powerup? SelectAvailablePowerUp(this AssetRepository assets, string powerUpID, IReadOnlyList<Powerup> taken, MultiWareInventory owned)
    {
        if (assets.GetComponent<Powerup>(powerUpID) is not { } requested) return null;
        var atHand = taken.Count > 0
            ? taken
            : [.. owned.MultiItems.Select(static item => item.Ware?.GetContent<Powerup>()).OfType<Powerup>().Where(static powerup => powerup.IsBoost)];
        return atHand.Contains(requested) ? requested : atHand.FirstOrDefault();
    }
}
