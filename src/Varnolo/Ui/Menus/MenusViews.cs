using Stagix;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Menus.Wardrobe;

namespace Varnolo.Ui.Menus;

/// <summary>The menus of this folder and the bars around them, for the main scene.</summary>
public static class MenusViews
{
    public static IEnumerable<Stagenode> Build()
    {
        var navigationBar = new NavigationBar();
        return [
            navigationBar, new WalletBarView(), EventsViews.BuildAccessPoints(), new CollectiblesMenuView(navigationBar), new CustomizationMenu(),
            new InventoryMenu(), new InventoryLockedMenu(), .. EventsViews.Build(),
        ];
    }
}
