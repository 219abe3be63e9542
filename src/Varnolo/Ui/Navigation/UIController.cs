using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

/// <summary>
/// The root of all screens. It builds the regions from the views below its node and registers them with the <see cref="UIService"/>. Escape closes the popup in
/// front. If there is none, it leaves the screen or offers to quit the game.
/// </summary>
public sealed partial class UIController : StageletServiceReceiver, IBackTarget
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    private ViewController<GameMenu>? _menuViews;
    private ViewController<PopupMenu>? _popupViews;

    public TransitionData MenuTransitionData { get; init; } = ViewTransitions.Default;
    public TransitionData HudTransitionData { get; init; } = ViewTransitions.Bars;
    public TransitionData PopupTransitionData { get; init; } = ViewTransitions.Default;
    public TransitionData LeftSideTransitionData { get; init; } = ViewTransitions.Bars;

    /// <summary>Creates the regions over several frames, because building their views takes time. Called once, when the player's progress is known.</summary>
    public async Task Initialize()
    {
        var isMapUnlocked = UIService.IsSagaMapUnlocked;
        var menus = new MenuController(CrashReporter);
        _menuViews = Create(isMapUnlocked ? GameMenu.Saga : GameMenu.None);
        var backgrounds = Create(isMapUnlocked ? MenuBackground.None : MenuBackground.Wood);
        menus.Setup(_menuViews, backgrounds, MenuTransitionData);
        UIService.RegisterMenuController(menus);
        await Task.Yield();

        var popups = new PopupViewController();
        _popupViews = Create(PopupMenu.None);
        popups.Setup(_popupViews, Create(PopupBackcast.None), PopupTransitionData);
        UIService.RegisterPopupViewController(popups);
        await Task.Yield();

        // Create the bars after the menus and popups, because they only show buttons for views that exist.
        var hud = new HUDController();
        var accessPoints = Create(isMapUnlocked ? AccessPointViewState.Show : AccessPointViewState.None);
        var bottomBar = Create(isMapUnlocked ? BottomBarState.Navigation : BottomBarState.None);
        var topBar = Create(isMapUnlocked ? TopBarState.WalletBar : TopBarState.None);
        hud.Setup(bottomBar, accessPoints, topBar, HudTransitionData);
        UIService.RegisterHUDController(hud);
        await Task.Yield();

        var leftSide = new LeftSideMenuController(CrashReporter);
        leftSide.Setup(Create(LeftSideMenu.None), LeftSideTransitionData);
        UIService.RegisterLeftSideMenuController(leftSide);
    }

    public bool GoBack()
    {
        if (_popupViews == null || _menuViews == null) return false;
        if (_popupViews.IsTransitioning) return true;
        if (_popupViews.CurrentView != PopupMenu.None)
        {
            _popupViews.CurrentState!.GoBack();
            return true;
        }
        if (_menuViews.IsTransitioning) return true;
        var hasLeftScreen = _menuViews.CurrentState?.GoBack() == true;
        if (!hasLeftScreen) UIService.ShowPopup(PopupMenu.ExitAppPopup);
        return true;
    }

    private ViewController<TEnum> Create<TEnum>(TEnum start) where TEnum : struct, Enum => new(Node.AllBelow<IView<TEnum>>(), start);
}
