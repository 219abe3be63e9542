using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>The powerups for a duel. Each works once, because the opponent must know what to expect.</summary>
/// <param name="stock">The stock that they are taken from, or null for a player on another machine.</param>
internal sealed class DuelPowerups(string[] powerups, IPowerupStock? stock) : IPowerupStock
{
    private readonly HashSet<string> _unusedPowerups = [.. powerups];

    public IReadOnlyList<string> Powerups => powerups;

    /// <summary>Returns the powerups for a duel without a referee, which is one against a bot.</summary>
    public static DuelPowerups FromLoadout(Profile profile)
    {
        var loadout = new LoadoutPowerups(profile);
        return new([.. loadout.Powerups], loadout);
    }

    public int Count(string powerup)
    {
        var isInStock = stock == null || stock.Count(powerup) != 0;
        return isInStock && _unusedPowerups.Contains(powerup) ? 1 : 0;
    }

    public void Use(string powerup)
    {
        _unusedPowerups.Remove(powerup);
        stock?.Use(powerup);
    }
}
