using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>The powerups in a player's loadout. Boosts that are used are taken from the player's stock. The perk stays.</summary>
internal sealed class LoadoutPowerups : IPowerupStock
{
    private readonly Loadout.ILoadout? _loadout;
    private readonly Loadout.PowerupSource? _source;
    private readonly List<Powerup> _powerups;

    public LoadoutPowerups(Profile profile)
    {
        _loadout = (profile as Loadout.LoadoutProvider)?.GetLoadout();
        _source = profile as Loadout.PowerupSource ?? _loadout?.Source;
        _powerups = [.. _loadout?.NonNullPowerups ?? []];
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
        if (_loadout?.Boosts.Contains(null) == true) _loadout.EquipBoost(powerup);
    }

    public Powerup? Find(string id) => _powerups.Find(powerup => powerup.ID == id);
}
