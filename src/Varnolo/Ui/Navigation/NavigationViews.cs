using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>The views that every region starts with: the empty ones and the dimmed layer behind popups.</summary>
public static class NavigationViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new NoneBackground(), new WoodBackground(), new LeftSideNone(),
        new HiddenNavigation(), new HideTopPanel(), new AccessPointsNone(),
        new PopupsNone(), new HiddenBackcast(), new ShowBackcast(),
    ];
}
