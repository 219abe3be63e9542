using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Loadouts;

/// <summary>
/// What a player or opponent brings to a match: stones, boosts in slots, and one perk. Boosts and perks are both powerups, and a "ball" is a stone.
/// The <see cref="PowerupSource"/> knows how many there are of each powerup.
/// </summary>
public sealed partial class Loadout : Loadout.ILoadout
{
    /// <summary>Creates a loadout with one empty slot of each kind.</summary>
    public Loadout() { }

    public Loadout(IEnumerable<Powerup?> boosts, List<Ball?> balls)
    {
        Boosts = [.. boosts];
        Balls = balls;
    }

    /// <summary>Creates a loadout from IDs. Unknown IDs leave their slots empty.</summary>
    public Loadout(IEnumerable<string> boostIds, string ballId, string perkId, AssetRepository assets)
    {
        _boosts = [.. boostIds];
        _balls = [ballId];
        _perk = perkId;
        AfterLoad(assets);
    }

    /// <summary>Keeps count of the powerups in the player's inventory, or of those given to an opponent.</summary>
    public interface PowerupSource
    {
        event Action<Powerup, int>? OnPowerupAmountChanged;
        int GetPowerupAmount(Powerup powerup);
        bool HasPowerupAvailable(Powerup powerup);
        void ConsumePowerup(Powerup powerup);
    }

    public interface LoadoutProvider
    {
        ILoadout GetLoadout();
    }

    public interface ILoadout
    {
        /// <summary>The boosts by slot. Null for an empty slot.</summary>
        List<Powerup?> Boosts { get; }

        /// <summary>The stones by slot. Null for an empty slot.</summary>
        List<Ball?> Balls { get; }
        Powerup? Perk { get; }

        /// <summary>The boosts, without the empty slots.</summary>
        List<Powerup> EquippedBoosts { get; }
        PowerupSource? Source { get; set; }
        void EquipPerk(Powerup? powerup);
        void EquipBoost(Powerup powerup);
        void EquipBoost(Powerup? powerup, int index);

        /// <summary>Whether the boost or perk is in this loadout, even if none of it is left.</summary>
        bool IsEquipped(Powerup? powerup);
        void SetBoosts(IEnumerable<Powerup?> powerups);
    }

    public List<Powerup?> Boosts { get; private set; } = [null];
    public List<Ball?> Balls { get; internal set; } = [null];
    public Powerup? Perk { get; private set; }
    public PowerupSource? Source { get; set; }

    public List<Powerup> EquippedBoosts => [.. Boosts.OfType<Powerup>()];
    public List<Powerup> AllBoostsAndPerks => Perk == null ? EquippedBoosts : [.. EquippedBoosts, Perk];
    public bool HasBoostOrPerk => AllBoostsAndPerks.Count > 0;

    /// <summary>Puts the boost into the first free slot, unless it is already equipped.</summary>
    public void EquipBoost(Powerup powerup)
    {
        if (!CanEquipBoost(powerup)) return;
        var freeSlot = Boosts.IndexOf(null);
        if (freeSlot < 0) Log.Error($"No free slots for powerUp {powerup.ID}");
        else Boosts[freeSlot] = powerup;
    }

    /// <summary>Puts the boost into this slot, unless it is already equipped. Null empties the slot.</summary>
    public void EquipBoost(Powerup? powerup, int index)
    {
        if (powerup == null || CanEquipBoost(powerup)) Boosts[index] = powerup;
    }

    public void EquipPerk(Powerup? powerup)
    {
        if (powerup is { IsPerk: false }) Log.Error($"PowerUp is not a perk {powerup.ID}");
        else Perk = powerup;
    }

    /// <inheritdoc/>
    public bool IsEquipped(Powerup? powerup) => AllBoostsAndPerks.Exists(equipped => Powerup.Equals(equipped, powerup));

    public void SetBoosts(IEnumerable<Powerup?> powerups) => Boosts = [.. powerups];

    public Ball? GetFirstBall() => Balls.FirstOrDefault();

    /// <summary>Whether the powerup is a boost that isn't equipped yet.</summary>
    private bool CanEquipBoost(Powerup powerup)
    {
        if (!powerup.IsBoost)
        {
            Log.Error($"PowerUp is not a boost {powerup.ID}");
            return false;
        }
        return !Boosts.Exists(equipped => Powerup.Equals(equipped, powerup));
    }
}
