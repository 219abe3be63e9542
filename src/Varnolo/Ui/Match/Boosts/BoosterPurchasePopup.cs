using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>Sells a boost that the player has run out of. During a match, it can be used immediately.</summary>
internal sealed partial class BoosterPurchasePopup : InventoryPurchasePopup
{
    [Injected] private partial BoosterPurchaseService BoosterPurchaseService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override PopupMenu ViewType => PopupMenu.BoosterPurchasePopup;

    protected override InventoryPurchaseService Service => BoosterPurchaseService;

    protected override CombinedText? Stock
    {
        get
        {
            var owned = CharacterManager.Player.MultiWareInventory.MultiItems;
            var amount = owned.Find(item => item.Ware?.GetContent<Powerup>()?.ID == Boost.PowerupId).Amount;
            return amount > 0 ? Phrases.InventoryAmount(amount) : null;
        }
    }

    /// <summary>The boost for sale, chosen by the code that opens the popup. If none was chosen, it is the first boost below the board.</summary>
    private BoostKind Boost => BoostKind.Find(BoosterPurchaseService.Source.Powerup?.ID) ?? BoostKind.All.First(static kind => !kind.IsPerk);

    protected override void EnableView()
    {
        BoosterPurchaseService.ReportShown(Choose(PurchaseOptions.Data).Where(Service.IsAvailable));
        base.EnableView();
    }

    protected override (CombinedText Name, CombinedText Text, Sprite Picture) Describe() => (Boost.Title, Boost.Effect, Boost.Tile);

    protected override IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers) =>
        offers.Boosts.Where(option => option.BoostId == Boost.PowerupId);
}
