using Stagix;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Shows one of two pages, depending on whether a feature is locked. Updated whenever it appears.</summary>
public abstract class LockerDisplay : Stagelet
{
    public required Page Locked { get; init; }
    public required Page Unlocked { get; init; }

    public void UpdateDisplay()
    {
        OnUpdateDisplay();
        var page = OnShouldLock() ? Locked : Unlocked;
        // A book can't start a transition while another is running, so switch its page without an animation.
        if (page.GetBook() is { IsMoving: true } book) book.OpenPage(page);
        else page.VisibleGoTo();
    }

    protected abstract bool OnShouldLock();

    /// <summary>Called before each check of whether the feature is locked.</summary>
    protected virtual void OnUpdateDisplay() { }

    protected override void OnEnable() => UpdateDisplay();
}

/// <summary>A locker that depends on one of the player's inventories, and is also updated whenever that inventory changes.</summary>
internal abstract class PossessionLockerDisplay(PlayerProfile player, Inventory inventory) : LockerDisplay
{
    protected PlayerProfile Player => player;

    protected override void OnEnable()
    {
        base.OnEnable();
        inventory.InventoryUpdated += UpdateDisplay;
    }

    protected override void OnDisable() => inventory.InventoryUpdated -= UpdateDisplay;
}

/// <summary>Unlocks the inventory while the player has a boost or perk.</summary>
internal sealed class InventoryLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    public static bool ShouldLock(PlayerProfile player) => player.MultiWareInventory.GetMultiWaresWithContent<Powerup>().Count == 0;

    protected override bool OnShouldLock() => ShouldLock(Player);
}

/// <summary>Unlocks the perks when the player has received a perk or a shard of one. They are never locked again.</summary>
internal sealed class PerksLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    protected override void OnUpdateDisplay()
    {
        if (Player.PerksUnlocked) return;
        var owned = Player.MultiWareInventory;
        var hasShard = owned.GetMultiWaresWithContent<PerkShard>().Count > 0;
        var hasPerk = owned.GetMultiWareContents<Powerup>().Exists(static powerup => powerup.IsPerk);
        if (hasShard || hasPerk) Player.UnlockPerks();
    }

    protected override bool OnShouldLock() => !Player.PerksUnlocked;
}

/// <summary>Unlocks the stones while the player has one besides the default. The first shard of a stone unlocks them permanently.</summary>
internal sealed class StonesLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    /// <summary>Calls <see cref="ShardsUnlocked"/>, which may change the profile, if the player has no stone of their own.</summary>
    public static bool ShouldLock(PlayerProfile player)
    {
        var hasOwnStone = player.Inventory.GetWares<Ball>().Except(player.DefaultInventory.Wares).Any();
        return !hasOwnStone && !ShardsUnlocked(player);
    }

    /// <summary>
    /// Records in the profile whether the player has a shard of a stone, because it may be used up later. Returns whether they have ever had one.
    /// </summary>
    public static bool ShardsUnlocked(PlayerProfile player)
    {
        var hasShard = player.MultiWareInventory.GetMultiWaresWithContent<StoneShard>().Count > 0;
        if (hasShard && !player.ShardsUnlocked) player.UnlockShards();
        return player.ShardsUnlocked;
    }

    protected override bool OnShouldLock() => ShouldLock(Player);
}
