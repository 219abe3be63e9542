using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Session.Sagas;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Menus;

/// <summary>A menu with five tabs, each with its own page. Any button can open these pages, and passes a name that identifies it in tracking.</summary>
internal sealed partial class MenuManager : StageletServiceReceiver
{
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IPwFService PwFService { get; }

    // Raised whenever the player selects a tab, even if it is already open.
    public static event Action? OnLooksMenuClicked, OnInventoryMenuClicked, OnHomeMenuClicked, OnPvpMenuClicked, OnMainStoreMenuClicked;

    // Raised when a tab opens.
    public static event Action? OnLooksMenuOpen, OnInventoryMenuOpen, OnPvpMenuOpen, OnMainStoreMenuOpen;

    /// <summary>Raised when the home tab of this menu opens. The other events are raised for all menus.</summary>
    public event Action? OnHomeMenuOpen;

    public required Page MenuPage { get; init; }
    public required Book MenuBook { get; init; }
    public required ToggleButtonAnimatable LooksToggleButton { get; init; }
    public required ToggleButtonAnimatable InventoryToggleButton { get; init; }
    public required ToggleButtonAnimatable HomeToggleButton { get; init; }
    public required ToggleButtonAnimatable PvpToggleButton { get; init; }
    public required ToggleButtonAnimatable MainStoreToggleButton { get; init; }
    public IReadOnlyList<TabSelector> TabSelectors { get; init; } = [];

    public void Init()
    {
        foreach (var selector in TabSelectors) selector.Init();
        SagaManagerEventSystem.OnSagaMapLoaded += UpdateButtonState;
        Own(new Subscription(() => SagaManagerEventSystem.OnSagaMapLoaded -= UpdateButtonState));
        UpdateButtonState();
    }

    /// <summary>Returns to the book's default page, with no tab selected.</summary>
    public void SetMenuToNothing()
    {
        MenuBook.GoToDefault();
        foreach (var selector in TabSelectors) selector.DeactivateSelector();
    }

    public void GoToLooksStorePage(string source) => GoTo(LooksToggleButton, Constants.AvatarOpen, source, OnLooksMenuClicked, OnLooksMenuOpen);

    public void GoToInventoryPage(string source) => GoTo(InventoryToggleButton, Constants.ItemsOpen, source, OnInventoryMenuClicked, OnInventoryMenuOpen);

    public void GoToHomePage(string source)
    {
        if (!GoTo(HomeToggleButton, Constants.HomeOpen, source, OnHomeMenuClicked, OnHomeMenuOpen))
            Log.Warning($"[GoToHomePage]-The page is already open or transitioning there. Caller ({source})");
    }

    public void GoToPvpPage(string source) => GoTo(PvpToggleButton, Constants.PvPOpen, source, OnPvpMenuClicked, OnPvpMenuOpen);

    public void GoToMainStorePage(string source) => GoTo(MainStoreToggleButton, Constants.MainShopOpen, source, OnMainStoreMenuClicked, OnMainStoreMenuOpen);

    /// <summary>Selects a tab. Returns whether that has opened it.</summary>
    private bool GoTo(ToggleButtonAnimatable tab, string panel, string source, Action? clicked, Action? opened)
    {
        clicked?.Invoke();
        if (!MenuPage.IsShowing()) MenuPage.GetBook()?.GoToPage(MenuPage);
        UpdateButtonState();
        var wasOpen = tab.IsChosen;
        if (wasOpen) return false;
        // Does nothing while the book is still turning to another page.
        tab.PlayToggle();
        var isOpen = tab.IsChosen;
        if (!isOpen) return false;
        TrackingManager.LogPanelEvent(source, panel);
        foreach (var selector in TabSelectors) selector.UpdateSelector();
        opened?.Invoke();
        return true;
    }

    private void UpdateButtonState()
    {
        // Show the inventory tab as locked, although it still opens its page.
        InventoryToggleButton.UpdateLockedState(isUnlocked: false);
        // Both checks raise events, which lock or unlock the online menus.
        PvPService.CheckPvPUnlockStatus();
        PwFService.CheckPwFUnlockStatus();
    }
}
