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

    /// <summary>For features that can be unlocked now. Called before each check of whether the feature is locked.</summary>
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
        if (!Player.PerksUnlocked && HasPerkOrShard()) Player.UnlockPerks();
    }

    protected override bool OnShouldLock() => !Player.PerksUnlocked;

    private bool HasPerkOrShard()
    {
        var owned = Player.MultiWareInventory;
        return owned.GetMultiWaresWithContent<PerkShard>().Count > 0 || owned.GetMultiWareContents<Powerup>().Exists(static powerup => powerup.IsPerk);
    }
}

/// <summary>Unlocks the stones while the player has one besides the default, and permanently once they have had a shard of one.</summary>
internal sealed class StonesLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    private bool _isUnlocked;

    /// <summary>Returns whether the stones are unlocked. If only a shard can unlock them, this does so permanently.</summary>
    public static bool TryUnlock(PlayerProfile player)
    {
        var hasOwnStone = player.Inventory.GetWares<Ball>().Except(player.DefaultInventory.Wares).Any();
        return hasOwnStone || TryUnlockWithShard(player);
    }

    /// <summary>Unlocks the stones permanently if the player has a shard of one, which they may use up later. Returns whether they are unlocked.</summary>
    internal static bool TryUnlockWithShard(PlayerProfile player)
    {
        var isUnlockedPermanently = player.ShardsUnlocked;
        if (isUnlockedPermanently) return true;
        var hasShard = player.MultiWareInventory.GetMultiWaresWithContent<StoneShard>().Count > 0;
        if (hasShard) player.UnlockShards();
        return hasShard;
    }

    protected override void OnUpdateDisplay() => _isUnlocked = TryUnlock(Player);

    protected override bool OnShouldLock() => !_isUnlocked;
}
