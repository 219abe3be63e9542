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

    /// <summary>Makes taps on the button open its menu or popup through the bar.</summary>
    void ConnectTo(NavigationBar bar);
}

/// <summary>A button that opens a menu, or a different menu while it is locked.</summary>
internal sealed class NavigationButton : LockableTouchable, INavigationButton, Discoverable.UndiscoveredProvider
{
    private bool _hasNews;

    /// <summary>Raised by a tap, with the menu to open.</summary>
    public event Action<GameMenu>? NavButtonAction;

    public required GameMenu ViewMenu { get; init; }

    /// <summary>The menu that opens while the button is locked.</summary>
    public GameMenu LockedViewMenu { get; init; }

    /// <summary>The badge that is visible while the menu contains something new.</summary>
    public Discoverable? News { get; set; }

    public override void Touch()
    {
        base.Touch();
        NavButtonAction?.Invoke(IsLocked ? LockedViewMenu : ViewMenu);
    }

    public override void Activate(bool isActive)
    {
        // The player has opened the menu and sees the news there.
        if (isActive) SetNews(false);
        base.Activate(isActive);
    }

    public void ConnectTo(NavigationBar bar) => NavButtonAction += bar.RequestShowMenu;

    /// <summary>Shows the badge until the player opens the menu.</summary>
    public void AnnounceNews() => SetNews(true);

    public bool HasUndiscovered() => _hasNews;

    private void SetNews(bool hasNews)
    {
        _hasNews = hasNews;
        News?.UpdateDiscovery(this);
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
        // When the bar opens a popup, it ends the highlighting of all buttons, including this one.
        Activate(true);
    }

    public void ConnectTo(NavigationBar bar)
    {
        NavUnlockedButtonAction += bar.RequestShowMenu;
        NavLockedButtonAction += bar.RequestShowPopup;
    }
}
