using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Navigation;

// Views without any behaviour. Most of them leave their region of the screen empty.

public sealed class NoneBackground : View, IView<MenuBackground>
{
    // Not null, because the introduction to the star chest waits until this content is active: the menu then has no background.
    public NoneBackground() => Content = new("Nothing");

    public MenuBackground ViewType => MenuBackground.None;
}

internal sealed class WoodBackground : View, IView<MenuBackground>
{
    public MenuBackground ViewType => MenuBackground.Wood;
}

internal sealed class HiddenNavigation : View, IView<BottomBarState>
{
    public BottomBarState ViewType => BottomBarState.None;
}

internal sealed class HideTopPanel : View, IView<TopBarState>
{
    public TopBarState ViewType => TopBarState.None;
}

internal sealed class AccessPointsNone : View, IView<AccessPointViewState>
{
    public AccessPointViewState ViewType => AccessPointViewState.None;
}

internal sealed class LeftSideNone : View, IView<LeftSideMenu>
{
    public LeftSideMenu ViewType => LeftSideMenu.None;
}

internal sealed class PopupsNone : View, IView<PopupMenu>
{
    public PopupMenu ViewType => PopupMenu.None;
}

internal sealed class HiddenBackcast : View, IView<PopupBackcast>
{
    public PopupBackcast ViewType => PopupBackcast.None;
}

/// <summary>Darkens everything behind a popup and blocks taps on it.</summary>
public sealed class ShowBackcast : View, IView<PopupBackcast>
{
    public ShowBackcast() => Content = Build();

    public PopupBackcast ViewType => PopupBackcast.Show;

    public static Stagenode Build() => new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) { CatchesInput = true } };
}
