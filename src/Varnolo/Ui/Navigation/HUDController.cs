namespace Varnolo.Ui.Navigation;

public interface IHUDController
{
    void Setup(
        ViewController<BottomBarState> bottomBar,
        ViewController<AccessPointViewState> accessPoints,
        ViewController<TopBarState> topPanel,
        TransitionData transitionData);
    void UpdateController();
    void SetHUD(BottomBarState state);
    void SetTopPanel(TopBarState state);
    void SetAccessPoints(AccessPointViewState state);
}

/// <summary>Controls the bars around a menu: the bottom bar, the top panel, and the shortcuts to offers and events above the map.</summary>
internal sealed class HUDController : IHUDController
{
    private ViewController<BottomBarState>? _bottomBar;
    private ViewController<AccessPointViewState>? _accessPoints;
    private ViewController<TopBarState>? _topPanel;
    private TransitionDataSet _slideDown, _scale;

    public void Setup(
        ViewController<BottomBarState> bottomBar,
        ViewController<AccessPointViewState> accessPoints,
        ViewController<TopBarState> topPanel,
        TransitionData transitionData)
    {
        _bottomBar = bottomBar;
        _accessPoints = accessPoints;
        _topPanel = topPanel;
        _slideDown = transitionData.GetTransition(ViewTransition.SlideDown);
        _scale = transitionData.GetTransition(ViewTransition.Scale);
    }

    /// <summary>Changes the bottom bar.</summary>
    public void SetHUD(BottomBarState state) => Show(_bottomBar, state, _slideDown);

    public void SetTopPanel(TopBarState state) => Show(_topPanel, state, _scale);

    public void SetAccessPoints(AccessPointViewState state) => Show(_accessPoints, state, _slideDown);

    public void UpdateController()
    {
        _bottomBar?.UpdateViewController();
        _accessPoints?.UpdateViewController();
        _topPanel?.UpdateViewController();
    }

    /// <summary>Shows a bar in the given state, or empty if it has no view for that state.</summary>
    private static void Show<TEnum>(ViewController<TEnum>? bar, TEnum state, in TransitionDataSet transition) where TEnum : struct, Enum =>
        bar?.Show(bar.Has(state) ? state : default, transition.OnClip, transition.OffClip, immediate: true);
}
