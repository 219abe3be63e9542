using Varnolo.Art;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Adds a chest to the end of a list of items. Tapping it opens the store.</summary>
sealed class CustomizeToCosmeticShop
{
    private readonly StockDisplay _stockDisplay;
    private readonly StoreChests _chests;
    private readonly UIService _uiService;

    public CustomizeToCosmeticShop(StockDisplay stockDisplay, StoreChests chests, UIService uiService)
    {
        _stockDisplay = stockDisplay;
        _chests = chests;
        _uiService = uiService;
        stockDisplay.OnStockUpdate += OnStockUpdate;
    }

    public void GoToShop()
    {
        _chests.IsCosmeticChestWanted = true;
        _uiService.GoToMenu(GameMenu.Store);
    }

    private void OnStockUpdate()
    {
        if (!_chests.IsCosmeticChestAvailable) return;
        var touchable = new MenuTouchable();
        touchable.ButtonAction += GoToShop;
        _stockDisplay.AddLast(
            "More", new(ChestGraphicsCollection.GetChestGraphics("style").Closed) { Rarity = RarityLook.Legendary, Name = Phrases.PlaceShop }, touchable);
    }
}
