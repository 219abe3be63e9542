namespace Varnolo.Ui.Navigation;

/// <summary>The bars around the menus.</summary>
public sealed partial class UIService
{
    private IHUDController? _hud;

    // The states that were requested last. The controller receives them when it registers.
    private BottomBarState? _bottomBar;
    private TopBarState? _topBar;
    private AccessPointViewState? _accessPoints;

    /// <summary>Shows the navigation bar and the wallet bar, which surround the map and most other menus.</summary>
    public void ShowMenuBars()
    {
        SetBottomBar(BottomBarState.Navigation);
        SetTopPanel(TopBarState.WalletBar);
    }

    public void SetBottomBar(BottomBarState state)
    {
        Log.Info($"[UIService] SetNavigationBar requested: {state}");
        _bottomBar = state;
        _hud?.SetHUD(state);
    }

    public void SetTopPanel(TopBarState state)
    {
        Log.Info($"[UIService] SetTopPanel requested: {state}");
        _topBar = state;
        _hud?.SetTopPanel(state);
    }

    public void SetAccessPoints(AccessPointViewState state)
    {
        Log.Info($"[UIService] SetAccessPoints requested: {state}");
        _accessPoints = state;
        _hud?.SetAccessPoints(state);
    }

    public void RegisterHUDController(IHUDController? controller)
    {
        if (controller == null || _hud != null) return;
        _hud = controller;
        if (_bottomBar is { } bottom) controller.SetHUD(bottom);
        if (_topBar is { } top) controller.SetTopPanel(top);
        if (_accessPoints is { } accessPoints) controller.SetAccessPoints(accessPoints);
    }
}
