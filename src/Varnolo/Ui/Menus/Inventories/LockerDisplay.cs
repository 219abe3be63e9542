using Stagix;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Leads its book to one page while something is locked, else to the other. It looks again whenever it appears.</summary>
public abstract class LockerDisplay : Stagelet
{
    public required Page Locked { get; init; }
    public required Page Unlocked { get; init; }

    public void UpdateDisplay()
    {
        OnUpdateDisplay();
        var page = OnShouldLock() ? Locked : Unlocked;
        // On its way the book goes nowhere else, and would show the wrong page from then on.
        if (page.Book is { IsMoving: true } book) book.OpenPage(page);
        else page.VisibleGoTo();
    }

    protected abstract bool OnShouldLock();

    /// <summary>Before each decision.</summary>
    protected virtual void OnUpdateDisplay() { }

    protected override void OnEnable() => UpdateDisplay();
}

/// <summary>A locker that also looks again whenever an inventory of the player changes.</summary>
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

/// <summary>Opens with the first boost or perk.</summary>
internal sealed class InventoryLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    public static bool ShouldLock(PlayerProfile player) => player.MultiWareInventory.GetMultiWaresWithContent<Powerup>().Count == 0;

    protected override bool OnShouldLock() => ShouldLock(Player);
}

/// <summary>Opens with the first perk, or the first shard of one, and stays open.</summary>
internal sealed class PerksLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    protected override bool OnShouldLock()
    {
        if (Player.PerksUnlocked) return false;
        var owned = Player.MultiWareInventory;
        if (owned.GetMultiWaresWithContent<PerkShard>().Count > 0 || owned.GetMultiWareContents<Powerup>().Exists(static powerup => powerup.IsPerk))
            Player.UnlockPerks();
        return !Player.PerksUnlocked;
    }
}

/// <summary>Opens with a stone of one's own. The first shard of a stone opens it for good.</summary>
internal sealed class StonesLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    public static bool ShouldLock(PlayerProfile player) =>
        !player.Inventory.GetWares<Ball>().Except(player.DefaultInventory.Wares).Any() && !ShardsUnlocked(player);

    public static bool ShardsUnlocked(PlayerProfile player)
    {
        if (!player.ShardsUnlocked && player.MultiWareInventory.GetMultiWaresWithContent<StoneShard>().Count > 0) player.UnlockShards();
        return player.ShardsUnlocked;
    }

    protected override bool OnShouldLock() => ShouldLock(Player);
}
