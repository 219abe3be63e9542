namespace Varnolo.Ui.Navigation;

public interface IHUDController
{
    void Setup(
        ViewController<BottomBarState> bottomBar,
        ViewController<AccessPointViewState> accessPoints,
        ViewController<TopBarState> topBar,
        TransitionData transitionData);
    void UpdateController();

    /// <summary>Changes the bottom bar.</summary>
    void SetHUD(BottomBarState state);

    /// <summary>Changes the top bar.</summary>
    void SetTopPanel(TopBarState state);

    /// <summary>Changes the row of shortcuts above the map.</summary>
    void SetAccessPoints(AccessPointViewState state);
}

/// <summary>Controls the three bars around a menu: the bottom bar, the top bar, and the row of shortcuts to offers and events above the map.</summary>
internal sealed class HUDController : IHUDController
{
    private ViewController<BottomBarState>? _bottomBar;
    private ViewController<AccessPointViewState>? _accessPoints;
    private ViewController<TopBarState>? _topBar;
    private TransitionDataSet _slideDown, _scale;

    public void Setup(
        ViewController<BottomBarState> bottomBar,
        ViewController<AccessPointViewState> accessPoints,
        ViewController<TopBarState> topBar,
        TransitionData transitionData)
    {
        _bottomBar = bottomBar;
        _accessPoints = accessPoints;
        _topBar = topBar;
        _slideDown = transitionData.GetTransition(ViewTransition.SlideDown);
        _scale = transitionData.GetTransition(ViewTransition.Scale);
    }

    public void SetHUD(BottomBarState state) => Show(_bottomBar, state, _slideDown);

    public void SetTopPanel(TopBarState state) => Show(_topBar, state, _scale);

    public void SetAccessPoints(AccessPointViewState state) => Show(_accessPoints, state, _slideDown);

    public void UpdateController()
    {
        _bottomBar?.UpdateViewController();
        _accessPoints?.UpdateViewController();
        _topBar?.UpdateViewController();
    }

    /// <summary>Shows a bar in the given state, or empty if it has no view for that state.</summary>
    private static void Show<TEnum>(ViewController<TEnum>? bar, TEnum state, in TransitionDataSet transition) where TEnum : struct, Enum =>
        bar?.Show(bar.Has(state) ? state : default, transition.OnClip, transition.OffClip, immediate: true);
}
