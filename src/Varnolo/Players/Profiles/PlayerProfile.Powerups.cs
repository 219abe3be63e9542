using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Profiles;

// The player's boosts and perks, which are both powerups. The MultiWareInventory says how many the player owns. "Tutored" ones are those that the player has
// learnt to use. Menus and matches also call these boosts unlocked.
public sealed partial class PlayerProfile
{
    /// <summary>Raised when the amount of a powerup changes, with the powerup and its new amount.</summary>
    public event Action<Powerup, int>? OnPowerupAmountChanged;

    /// <summary>The powerups that the player has learnt to use.</summary>
    public List<Powerup?> TutoredPowerUps => SavedTutoredPowerups.ConvertAll(_assets.GetComponent<Powerup>);

    public override Loadout.ILoadout GetLoadout() => Loadout;

    /// <summary>Marks a powerup as learnt.</summary>
    public void AddTutoredPowerUp(Powerup powerup) => SavedTutoredPowerups.AddUnique(powerup.ID);

    /// <summary>Whether the player has learnt to use the boost.</summary>
    public bool IsBoosterUnlocked(string boosterId) => SavedTutoredPowerups.Contains(boosterId);

    /// <summary>Returns a boost that the player owns but hasn't learnt to use yet, or null.</summary>
    public Powerup? FindNewBoost()
    {
        var ownedPowerups = MultiWareInventory.MultiItems.Select(static item => item.Ware?.GetContent<Powerup>()).OfType<Powerup>();
        return ownedPowerups.FirstOrDefault(powerup => !powerup.IsPerk && HasLesson(powerup) && !IsBoosterUnlocked(powerup.ID));

        // There are no lessons for the boosts that only the older board supports.
        static bool HasLesson(Powerup powerup) => BoostKind.Find(powerup.ID) != null;
    }

    public int GetPowerupAmount(Powerup powerup) => FindMultiWare(powerup).Amount;

    public bool HasPowerupAvailable(Powerup powerup) => GetPowerupAmount(powerup) > 0;

    /// <summary>Returns the boosts and the perk that the player brings to a match. There is only ever one of a perk.</summary>
    public IEnumerable<BoostData> GetEquippedBoosts() =>
        Loadout.AllBoostsAndPerks.Select(powerup => new BoostData(powerup.ID, powerup.IsPerk ? 1 : GetPowerupAmount(powerup)));

    /// <summary>Returns a boost that the player has learnt to use but has run out of, or null.</summary>
    public Powerup? FindMissingBoost() => TutoredPowerUps.Find(powerup => powerup is { IsBoost: true } && !HasPowerupAvailable(powerup));

    /// <summary>Uses up one boost. Perks aren't used up.</summary>
    public void ConsumePowerup(Powerup powerup)
    {
        if (powerup.IsPerk) return;
        if (!HasPowerupAvailable(powerup))
        {
            Log.Error($"Attempting to consume powerup {powerup.ID} with amount of 0");
            return;
        }
        MultiWareInventory.RemoveMultiWare(FindMultiWare(powerup) with { Amount = 1 });
        if (SpentBoosts is { IsDuelRunning: true } duel) duel.Boosts.Add(powerup.ID);
    }

    /// <summary>Gives back a boost that was used in the last duel, because the duel didn't count. Each use is given back only once.</summary>
    public void ReturnBoost(string id)
    {
        var wasSpent = SpentBoosts?.Boosts.Remove(id) == true;
        if (wasSpent && _assets.GetComponent<Powerup>(id) is { } boost) MultiWareInventory.AddMultiWare(FindMultiWare(boost) with { Amount = 1 });
    }

    /// <summary>Gives the player the perk if they have opened a star chest but don't have it yet.</summary>
    public void GivePerkOfStarChest(AssetRepository assets)
    {
        if (!HasOpenedStarChest || assets.GetStageasset<Ware>(BoostKind.Perk.WareId) is not { } ware) return;
        var perk = ware.OfAmount(1);
        if (!MultiWareInventory.HasMultiWare(perk)) MultiWareInventory.AddMultiWare(perk);
    }

    public void UnlockShards() => ShardsUnlocked = true;

    public void UnlockPerks() => PerksUnlocked = true;

    private MultiWare FindMultiWare(Powerup powerup) => MultiWareInventory.MultiItems.Find(item => Powerup.Equals(item.Ware?.GetContent<Powerup>(), powerup));

    private void RaisePowerupAmountChanged(MultiWare item)
    {
        if (item.Ware?.GetContent<Powerup>() is { } powerup) OnPowerupAmountChanged?.Invoke(powerup, item.Amount);
    }

    /// <summary>Adds a powerup to the loadout when the player gets it for the first time, if there is a free slot.</summary>
    private void EquipNewPowerup(MultiWare item)
    {
        if (item.Ware?.GetContent<Powerup>() is not { } powerup) return;
        if (!powerup.IsPerk)
        {
            Loadout.EquipBoost(powerup);
            return;
        }
        var isFirstPerk = MultiWareInventory.MultiItems.Count(static item => item.Ware?.GetTag() == Powerup.PerkTag) == 1;
        if (!isFirstPerk) return;
        // The perk is already in the MultiWareInventory. This only marks it as new in the menus.
        AddWare(item.Ware);
        Loadout.EquipPerk(powerup);
    }
}
