using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>The view of a region that shows nothing, or nothing but its own picture.</summary>
public abstract class PlainView : View
{
    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
}

public sealed class NoneBackground : PlainView, IView<MenuBackground>
{
    // Some wait until there is nothing behind the menu, and look at this.
    public NoneBackground() => Content = new("Nothing");

    public MenuBackground ViewType => MenuBackground.None;
}

public sealed class WoodBackground : PlainView, IView<MenuBackground>
{
    public MenuBackground ViewType => MenuBackground.Wood;
}

public sealed class HiddenNavigation : PlainView, IView<BottomBarState>
{
    public BottomBarState ViewType => BottomBarState.None;
}

public sealed class HideTopPanel : PlainView, IView<TopBarState>
{
    public TopBarState ViewType => TopBarState.None;
}

public sealed class AccessPointsNone : PlainView, IView<AccessPointViewState>
{
    public AccessPointViewState ViewType => AccessPointViewState.None;
}

public sealed class LeftSideNone : PlainView, IView<LeftSideMenu>
{
    public LeftSideMenu ViewType => LeftSideMenu.None;
}

public sealed class PopupsNone : PlainView, IView<PopupMenu>
{
    public PopupMenu ViewType => PopupMenu.None;
}

public sealed class HiddenBackcast : PlainView, IView<PopupBackcast>
{
    public PopupBackcast ViewType => PopupBackcast.None;
}

/// <summary>Darkens everything behind a popup, and keeps taps from it.</summary>
public sealed class ShowBackcast : PlainView, IView<PopupBackcast>
{
    public ShowBackcast() => Content = Build();

    public PopupBackcast ViewType => PopupBackcast.Show;

    public static Stagenode Build() => new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) { CatchesInput = true } };
}
