using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>
/// Sells a boost that the player has run out of. During a match, it can be used immediately, unless the player has just used one or has no stones to pay
/// for its use.
/// </summary>
internal sealed partial class BoosterPurchasePopup : InventoryPurchasePopup
{
    [Injected] private partial BoosterPurchaseService BoosterPurchaseService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }

    public override PopupMenu ViewType => PopupMenu.BoosterPurchasePopup;

    protected override InventoryPurchaseService Service => BoosterPurchaseService;

    protected override CombinedText? Note
    {
        get
        {
            var owned = CharacterManager.Player.MultiWareInventory.MultiItems;
            var amount = owned.Find(item => item.Ware?.GetContent<Powerup>()?.ID == Boost.PowerupId).Amount;
            return amount > 0 ? Phrases.InventoryAmount(amount) : Obstacle;
        }
    }

    /// <summary>The boost for sale, chosen by the code that opens the popup. If none was chosen, it is the first boost below the board.</summary>
    private BoostKind Boost => BoostKind.Find(BoosterPurchaseService.Source.Powerup?.ID) ?? BoostKind.All.First(static kind => !kind.IsPerk);

    /// <summary>Why the player can't use another boost yet, although it's their turn in a match. Null if they can.</summary>
    private CombinedText? Obstacle
    {
        get
        {
            if (BoardGameService.VarnoloCoreService?.LastGameMatchData is not { } match || match.IsMatchCompleted()) return null;
            var player = match.MatchParameters.PlayerId;
            if (!match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != player) return null;
            if (turn.TurnContainsBoost(Boost.Id)) return Phrases.BoostOnce;
            var cost = BoostMoves.GetCost(Boost.Id, match.MatchParameters);
            return MatchOperations.TryGetStoreStoneCount(player, match) < cost ? Phrases.BoostCost(cost) : null;
        }
    }

    protected override void EnableView()
    {
        BoosterPurchaseService.ReportShown(Choose(PurchaseOptions.Data).Where(Service.IsAvailable));
        base.EnableView();
    }

    protected override (CombinedText Name, CombinedText Text, Sprite Picture) Describe() => (Boost.Title, Boost.Effect, Boost.Tile);

    protected override IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers) =>
        offers.Boosts.Where(option => option.BoostId == Boost.PowerupId);
}
