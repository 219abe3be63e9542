using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>The powerups in a player's loadout. Boosts that are used are taken from the player's stock. The perk stays.</summary>
internal sealed class LoadoutPowerups : IPowerupStock
{
    private readonly Loadout.ILoadout? _loadout;

    /// <summary>The stock, which knows how many of each boost are left. Null if the player has none.</summary>
    private readonly Loadout.PowerupSource? _source;
    private readonly List<Powerup> _powerups;

    public LoadoutPowerups(Profile profile)
    {
        _loadout = (profile as Loadout.LoadoutProvider)?.GetLoadout();
        // Most profiles are their own stock. For online opponents, the loadout has one.
        _source = profile as Loadout.PowerupSource ?? _loadout?.Source;
        _powerups = [.. _loadout?.EquippedBoosts ?? []];
        if (_loadout?.Perk is { } perk) _powerups.Add(perk);
    }

    public IReadOnlyList<string> Powerups => _powerups.ConvertAll(static powerup => powerup.ID);

    public int Count(string powerup)
    {
        if (Find(powerup) is not { } found) return 0;
        return found.IsPerk ? 1 : _source?.GetPowerupAmount(found) ?? 0;
    }

    public void Use(string powerup)
    {
        if (Find(powerup) is { IsPerk: false } found) _source?.ConsumePowerup(found);
    }

    /// <summary>Adds a powerup that was bought during a game.</summary>
    public void Add(Powerup powerup)
    {
        if (Find(powerup.ID) != null) return;
        _powerups.Add(powerup);
        var hasFreeSlot = _loadout?.Boosts.Contains(null) == true;
        if (hasFreeSlot) _loadout!.EquipBoost(powerup);
    }

    public Powerup? Find(string id) => _powerups.Find(powerup => powerup.ID == id);
}
