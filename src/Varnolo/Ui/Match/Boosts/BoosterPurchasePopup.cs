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
            var player = CharacterManager.Player;
            var ownedBoost = player.MultiWareInventory.GetMultiWareContents<Powerup>().Find(boost => boost.ID == Boost.PowerupId);
            var amount = ownedBoost == null ? 0 : player.GetPowerupAmount(ownedBoost);
            return amount > 0 ? Phrases.InventoryAmount(amount) : null;
        }
    }

    /// <summary>The boost for sale, chosen by the code that opens the popup. An arbitrary one if none was chosen.</summary>
    private BoostKind Boost => BoostKind.Find(BoosterPurchaseService.Source.Powerup?.ID) ?? BoostKind.All[1];

    protected override void EnableView()
    {
        BoosterPurchaseService.ReportShown(Choose(PurchaseOptions.Data).Where(Service.IsAvailable));
        base.EnableView();
    }

    protected override (CombinedText Name, CombinedText Text, Sprite Picture) Describe() => (Boost.Title, Boost.Effect, Boost.Tile);

    protected override IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers) =>
        offers.Boosts.Where(option => option.BoostId == Boost.PowerupId);
}
