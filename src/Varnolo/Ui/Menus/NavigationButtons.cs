using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>A button in the navigation bar.</summary>
internal interface INavigationButton : ILockable
{
    /// <summary>The menu that the button opens unless it is locked.</summary>
    GameMenu ViewMenu { get; }

    /// <summary>Highlights the button, or ends its highlighting.</summary>
    void Activate(bool isActive);

    /// <summary>Returns whether the button is highlighted while this menu is open.</summary>
    bool AssociateView(GameMenu key);

    /// <summary>Returns whether the button can open this popup.</summary>
    bool AssociateView(PopupMenu key);

    /// <summary>Makes the bar open the button's menu or popup when the player taps it.</summary>
    void InitializeButton(NavigationBar controller);

    /// <summary>Marks the button, because its menu contains something new.</summary>
    void ShowCallToActionIcon();
}

/// <summary>A button that opens a menu, or a different menu while it is locked.</summary>
internal sealed class NavigationButton : LockableTouchable, INavigationButton, Discoverable.UndiscoveredProvider
{
    private bool _isMarked;

    public event Action<GameMenu>? NavButtonAction;

    public required GameMenu ViewMenu { get; init; }

    /// <summary>The menu that opens while the button is locked.</summary>
    public GameMenu LockedViewMenu { get; init; }

    /// <summary>The mark that shows that the menu contains something new.</summary>
    public Discoverable? Mark { get; set; }

    public override void Touch()
    {
        base.Touch();
        NavButtonAction?.Invoke(IsLocked ? LockedViewMenu : ViewMenu);
    }

    public override void Activate(bool isActive)
    {
        // The player has opened the menu, so the mark is no longer needed.
        if (isActive) SetMarked(false);
        base.Activate(isActive);
    }

    public bool AssociateView(GameMenu key) => PlaceOrder.AreInSamePlace(key, ViewMenu);

    /// <summary>Returns false, because this button only opens menus.</summary>
    public bool AssociateView(PopupMenu key) => false;

    public void InitializeButton(NavigationBar controller) => NavButtonAction += controller.RequestShowMenu;

    public void ShowCallToActionIcon() => SetMarked(true);

    /// <summary>Called by the mark to ask whether it should be visible.</summary>
    public bool HasUndiscovered() => _isMarked;

    private void SetMarked(bool isMarked)
    {
        _isMarked = isMarked;
        Mark?.UpdateDiscovery(this);
    }
}

/// <summary>A button that opens a menu or, while it is locked, a popup that explains why.</summary>
internal sealed class HybridNavigationButton : LockableTouchable, INavigationButton
{
    /// <summary>Raised by a tap on the unlocked button, with the menu to open.</summary>
    public event Action<GameMenu>? NavUnlockedButtonAction;

    /// <summary>Raised by a tap on the locked button, with the popup to open.</summary>
    public event Action<PopupMenu>? NavLockedButtonAction;

    public required GameMenu ViewMenu { get; init; }
    public required PopupMenu LockedViewPopup { get; init; }

    public override void Touch()
    {
        base.Touch();
        if (IsLocked) NavLockedButtonAction?.Invoke(LockedViewPopup);
        else NavUnlockedButtonAction?.Invoke(ViewMenu);
        // If a popup has opened, the bar has ended all highlighting. Highlight this button again.
        Activate(true);
    }

    public bool AssociateView(GameMenu key) => PlaceOrder.AreInSamePlace(key, ViewMenu);

    public bool AssociateView(PopupMenu key) => key == LockedViewPopup;

    public void InitializeButton(NavigationBar controller)
    {
        NavUnlockedButtonAction += controller.RequestShowMenu;
        NavLockedButtonAction += controller.RequestShowPopup;
    }

    /// <summary>Does nothing, because this button can't show that its menu contains something new.</summary>
    public void ShowCallToActionIcon() { }
}
