using Stagix;

namespace Varnolo.Ui.Menus;

/// <summary>The menus of this room and the bars around them, for the main scene.</summary>
public static class MenusViews
{
    public static IEnumerable<Stagenode> Build() => [new NavigationBar(), new WalletBarView(), new AccessPointsView(PiggyBankButtonDisplay.Build())];
}
