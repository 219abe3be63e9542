using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Mercantile;

/// <summary>Extension methods that the game doesn't use. <see cref="AssetRepositoryExtensions"/> has the others.</summary>
internal static class MoreAssetRepositoryExtensions
{
    public static Currency? GetCurrency(this AssetRepository assets, string currencyId) => assets.GetStageasset<Currency>(currencyId);

    /// <summary>Returns the powerup for each ID, or null for unknown IDs.</summary>
    public static List<Powerup?> GetPowerUps(this AssetRepository assets, IEnumerable<string> powerUpIds) =>
        [.. powerUpIds.Select(assets.GetComponent<Powerup>)];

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
