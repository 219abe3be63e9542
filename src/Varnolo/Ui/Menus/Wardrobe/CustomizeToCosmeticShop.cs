using Varnolo.Art;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>A way from the wardrobe to the store: a chest at the end of each list of pieces.</summary>
sealed class CustomizeToCosmeticShop(StoreChests chests, UIService uiService)
{
    /// <summary>Adds the chest to every list that the display shows from now on.</summary>
    public void AddTo(StockDisplay stockDisplay) => stockDisplay.OnStockUpdate += () => AddChest(stockDisplay);

    public void GoToShop()
    {
        chests.IsCosmeticChestWanted = true;
        uiService.GoToMenu(GameMenu.Store);
    }

    private void AddChest(StockDisplay stockDisplay)
    {
        if (!chests.IsCosmeticChestAvailable) return;
        var touchable = new MenuTouchable();
        touchable.ButtonAction += GoToShop;
        var picture = ChestGraphicsCollection.GetChestGraphics("style").Closed;
        stockDisplay.AddLast("More", new Card(picture) { Rarity = RarityLook.Legendary, Name = Phrases.PlaceShop }, touchable);
    }
}
