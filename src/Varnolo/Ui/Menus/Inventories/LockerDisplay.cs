using Stagix;
using Varnolo.Players.Mercantile;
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

    /// <summary>Called before each check of <see cref="OnShouldLock"/>. Subclasses can unlock the feature here.</summary>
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

/// <summary>Shows the perks when the player has received a perk or a shard of one. They are never locked again.</summary>
internal sealed class PerksLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    protected override void OnUpdateDisplay() => InventoryUnlocks.UnlockPerksWithItem(Player);

    protected override bool OnShouldLock() => !Player.PerksUnlocked;
}
