using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>The store's offers for gems: lives, and all boosts that the player can use, each with its effect. Used if real money isn't accepted.</summary>
internal sealed class GemShelves
{
    private BoosterPurchaseService _boosts = null!;
    private OutOfLivesService _outOfLives = null!;
    private IInventoryPurchaseConfigProvider _options = null!;
    private IPowerUpsConfigProvider _powerUps = null!;
    private Lives _lives = null!;
    private ISaveGame _saveGame = null!;
    private IResourceLoadTask<SpriteRepository> _sprites = null!;

    private PriceButton? _livesPrice;

    /// <summary>Whether the player can buy lives. They can't while their lives are full or infinite.</summary>
    private bool SellsLives => _lives is { IsFull: false, IsInfinite: false };

    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _boosts);
        dependencyResolver.Inject(out _outOfLives);
        dependencyResolver.Inject(out _options);
        dependencyResolver.Inject(out _powerUps);
        dependencyResolver.Inject(out _lives);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _sprites);
    }

    public List<Stagenode> Build(PaymentGuard paymentGuard)
    {
        List<Stagenode> offers = [];
        _livesPrice = null;
        if (SellsLives && _options.Data.Lives.Find(IsForGems) is { } lives)
        {
            var reward = OutOfLivesPopup.GetReward(lives, _sprites.Resource);
            _livesPrice = BuildPrice(paymentGuard, lives, reward, buy: () => _outOfLives.Take(lives));
            offers.Add(new OfferPanel(Phrases.ShopLives, [reward], _livesPrice) { Text = Phrases.ShopLivesUse });
        }
        foreach (var kind in BoostKind.All)
        {
            var firstLevel = _powerUps.PowerUps.FirstOrDefault(row => row.Id == kind.PowerupId)?.MinLevel;
            if (firstLevel > _saveGame.NextLevel) continue;
            var pack = _options.Data.Boosts.Find(option => option.BoostId == kind.PowerupId && IsForGems(option));
            if (pack == null) continue;
            var reward = new Reward(pack.GetPicture(_sprites.Resource, kind.Tile), Numbers.Times(pack.InventoryAmount));
            var price = BuildPrice(paymentGuard, pack, reward, buy: () =>
            {
                _boosts.SetBoosterPurchaseSource(kind.Id, "Store");
                return _boosts.Take(pack);
            });
            offers.Add(new OfferPanel(kind.Title, [reward], price) { Text = kind.Effect });
        }
        return offers;
    }

    /// <summary>Disables the price when the player has all lives again. Removing the panel would move the others under the player's finger.</summary>
    public void UpdateLivesPrice() => _livesPrice?.IsInteractable = SellsLives;

    private static bool IsForGems(InventoryPurchase option) => option.PurchaseType == InventoryPurchase.ForGems;

    /// <param name="buy">Buys the pack. Returns false if the player doesn't get it.</param>
    private static PriceButton BuildPrice(PaymentGuard paymentGuard, InventoryPurchase pack, Reward reward, Func<Task<bool>> buy) =>
        new(Price.Gems(pack.GemsValue), () => paymentGuard.Run(async () =>
        {
            if (await buy()) await ThankYouPopup.ShowPopup(reward);
        }));
}
