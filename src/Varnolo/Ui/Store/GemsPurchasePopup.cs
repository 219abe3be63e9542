using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Store;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Sells gems, for example to players who have just found that they have too few.</summary>
internal sealed partial class GemsPurchasePopup : InventoryPurchasePopup
{
    [Injected] private partial GemsPurchaseService GemsPurchaseService { get; }
    [Injected] private partial StoreChests Chests { get; }
    [Injected] private partial IIAPService IAPService { get; }

    public override PopupMenu ViewType => PopupMenu.GemsPurchasePopup;

    protected override InventoryPurchaseService Service => GemsPurchaseService;

    protected override (CombinedText Name, CombinedText Text, Sprite Picture) Describe() => (Phrases.GemsTitle, Phrases.GemsText, GemArt.Gem);

    protected override IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers) => offers.Gems;

    /// <summary>Returns a heap of gems that matches the size of the pack. Used for config tables from earlier versions, which don't specify pictures.</summary>
    protected override Sprite GetDefaultPicture(InventoryPurchase option) => option.InventoryAmount switch
    {
        < 50 => GemArt.Gem,
        < 150 => GemArt.Packs[0],
        < 300 => GemArt.Packs[1],
        < 500 => GemArt.Packs[2],
        _ => GemArt.Packs[3],
    };

    protected override Stagenode? BuildSpecial()
    {
        if (Chests.GetGemBundle() is not { } bundle) return null;
        var price = new PriceButton(Price.Money(IAPService.GetLocalizedPriceString(bundle.Payment.Id)), () => Pay(() => Chests.Buy(bundle)));
        var panel = new OfferPanel(CombinedText.FromTable(bundle.Message).ToUpper(), ChestContents.Describe(bundle.Chest, Sprites.Resource), price)
        {
            IsSale = bundle.IsSale,
        };
        return panel.In(Rect.Around(default, panel.PreferredSize with { X = PopupFrame.ContentWidth }));
    }
}
