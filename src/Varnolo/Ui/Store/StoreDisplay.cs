using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Store;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>
/// The offers of the store, from top to bottom: the bundle of the day, gems, chests, advert removal and cosmetic chests.
/// If nothing is sold for real money, the store sells boosts and lives for gems. Unavailable offers leave no gap.
/// </summary>
internal sealed class StoreDisplay : Stagelet
{
    private const float PageWidth = Grid.Width;

    private readonly PaymentGuard _paymentGuard = new();
    private readonly GemShelves _gemShelves = new();
    private StoreChests _chests = null!;
    private GemsPurchaseService _gemPurchases = null!;
    private NoAdsShopOffer _noAds = null!;
    private IStoreConfigProvider _config = null!;
    private ISaveGame _saveGame = null!;
    private IIAPService _stagixIAPService = null!;
    private AdManager _ads = null!;
    private AdCounterService _adCounterService = null!;
    private IResourceLoadTask<SpriteRepository> _sprites = null!;

    private bool _sellsForMoney;

    /// <summary>The node with the cosmetic chests.</summary>
    public Stagenode? CosmeticChests { get; private set; }

    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _chests);
        dependencyResolver.Inject(out _gemPurchases);
        dependencyResolver.Inject(out _noAds);
        dependencyResolver.Inject(out _config);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _stagixIAPService);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _adCounterService);
        dependencyResolver.Inject(out _sprites);
        _gemShelves.ResolveDependencies(dependencyResolver);
    }

    public void Display()
    {
        foreach (var shelf in Node.Children.ToArray()) shelf.DestroyNow();
        CosmeticChests = null;
        _sellsForMoney = _stagixIAPService.IsOpen;
        Node.Add(Build());
    }

    /// <summary>Rebuilds the offers if purchases for money become available while the store is open.</summary>
    protected override void Update()
    {
        if (_sellsForMoney != _stagixIAPService.IsOpen) Display();
        _gemShelves.UpdateLivesPrice();
    }

    private IEnumerable<Stagenode> Build()
    {
        if (_chests.GetBundleOfTheDay() is { } bundle) yield return BuildChest(bundle, isBroad: true, isMain: true);
        var packs = _sellsForMoney ? _config.GetStoreData().GetGemOffers(_saveGame.NextLevel) : [];
        if (packs.Length > 0) yield return BuildShelf("Gems", columns: Math.Max(3, packs.Length), [.. BuildGems(packs)]);
        // Without gem packs, there is more room for the chests.
        foreach (var row in BuildChests(isBroad: packs.Length == 0)) yield return row;
        if (!_sellsForMoney)
        {
            foreach (var offer in _gemShelves.Build(_paymentGuard)) yield return offer;
        }
        if (_noAds.Find() is var (noAds, noAdsEvent)) yield return BuildNoAds(noAds, noAdsEvent);
        if (_chests.GetCosmeticChests() is { Length: > 0 } cosmetics)
        {
            CosmeticChests = BuildShelf("Cosmetics", columns: 2, [.. cosmetics.Select(offer => BuildChest(offer, isBroad: false))]);
            yield return CosmeticChests;
        }
    }

    /// <summary>Returns cards side by side, centred if they don't fill the row.</summary>
    private static Stagenode BuildShelf(string name, int columns, Stagenode[] cards)
    {
        var width = Grid.Column(0, columns).Width;
        foreach (var card in cards) card.Size = card.Size with { X = width };
        return new(name, Rect.Around(0, 0, PageWidth, cards.Max(static card => card.Size.Y)))
        {
            new HorizontalGroup { Spacing = Grid.Gap }, new RtlLayout(), cards,
        };
    }

    private IEnumerable<Stagenode> BuildGems(StoreJewelOfferConfig[] packs)
    {
        // The pack with the most gems for the money. The minimum price avoids a division by zero.
        var best = packs.MaxBy(pack => pack.JewelReward / Math.Max(.01, _stagixIAPService.GetUSDPriceFromProductId(pack.StoreCode)));
        foreach (var pack in packs)
        {
            var isBest = packs.Length > 1 && pack == best;
            var price = new PriceButton(Price.Money(_stagixIAPService.GetLocalizedPriceString(pack.StoreCode)));
            var card = new Card(GemArt.Packs[Math.Clamp(pack.ImageIndex, 0, GemArt.Packs.Length - 1)])
            {
                Amount = Numbers.Write(Math.Max(0, pack.JewelReward)),
                IsBest = isBest,
                Tag = isBest ? Phrases.CardBestValue : CombinedText.Empty,
                Price = price,
            };
            price.Clicked = () => _paymentGuard.Run(async () =>
            {
                if (!await _gemPurchases.Buy(pack)) return;
                await ThankYouPopup.ShowPopup(Reward.Gems(pack.JewelReward));
                if (card.PictureNode.IfAlive() is { } heap) Stage.Scenes.FindFirst<WalletBarView>()?.ShowArrivingGems(pack.JewelReward, heap.WorldPosition);
            });
            yield return card;
        }
    }

    /// <summary>Builds the rows with the chests that aren't cosmetic: one for an advert, and one with boosts.</summary>
    /// <param name="isBroad">Whether each chest fills a whole row. Otherwise, they share one.</param>
    private IReadOnlyList<Stagenode> BuildChests(bool isBroad)
    {
        List<Stagenode> chests = [];
        if (_chests.GetAdChest() is { } free) chests.Add(BuildAdChest(free, isBroad));
        if (_chests.GetPowerupChest() is { } powerups) chests.Add(BuildChest(powerups, isBroad));
        return isBroad || chests.Count == 0 ? chests : [BuildShelf("Chests", columns: 2, [.. chests])];
    }

    private Stagenode BuildAdChest(Chest chest, bool isBroad)
    {
        var button = new PriceButton(Price.Ad, isMain: isBroad);
        var node = isBroad ? BuildChestPanel(chest, button, Open) : BuildChestCard(chest, button, Open);
        node.Add(new AdChestOfferDisplay(button, _ads, _adCounterService));
        node.Add(new Discoverable().On(new Badge().OnCorner()));
        node.Add(new AdDiscoverer());
        return node;

        Task Open(GachaBoxOpener source) => _chests.OpenForAdvert(chest, source);
    }

    /// <param name="isBroad">Whether the chest fills a whole row.</param>
    /// <param name="isMain">Whether to highlight the price button.</param>
    private Stagenode BuildChest(ChestOffer offer, bool isBroad, bool isMain = false)
    {
        var button = new PriceButton(GetPrice(offer.Payment), isMain: isMain) { IsInteractable = offer.Chest != Chest.None };
        return isBroad ? BuildChestPanel(offer.Chest, button, Open, offer.Message, offer.IsSale) : BuildChestCard(offer.Chest, button, Open);

        Task Open(GachaBoxOpener source) => _chests.Buy(offer, source);
    }

    /// <summary>Builds a card that shares its row with others.</summary>
    /// <param name="open">Charges the player and opens the chest, which leaps out of the given place in the store.</param>
    private Stagenode BuildChestCard(Chest chest, PriceButton price, Func<GachaBoxOpener, Task> open)
    {
        var contents = ChestContents.Describe(chest, _sprites.Resource);
        var card = new Card(StarChestPopup.GetPicture(chest)) { Name = GetName(chest), Contents = contents, Price = price };
        price.Clicked = () => _paymentGuard.Run(() => open(new ChestSource(card.PictureNode)));
        return card.In(Rect.Around(0, 0, 488, 540));
    }

    /// <summary>Builds a panel that fills a whole row.</summary>
    /// <param name="open">Charges the player and opens the chest, which leaps out of the given place in the store.</param>
    /// <param name="message">The message of a bundle, or empty. It replaces the name and the picture.</param>
    private Stagenode BuildChestPanel(Chest chest, PriceButton price, Func<GachaBoxOpener, Task> open, string message = "", bool isSale = false)
    {
        var contents = ChestContents.Describe(chest, _sprites.Resource);
        var panel = message.Length > 0
            ? new OfferPanel(CombinedText.FromTable(message).ToUpper(), contents, price) { IsSale = isSale }
            : new OfferPanel(GetName(chest), contents, price) { Picture = StarChestPopup.GetPicture(chest), IsSale = isSale };
        price.Clicked = () => _paymentGuard.Run(() => open(new ChestSource(panel.PictureNode)));
        return panel;
    }

    private static CombinedText GetName(Chest chest) => CombinedText.FromTable(chest.DisplayName).ToUpper();

    private Stagenode BuildNoAds(NoAdsOfferData offer, LiveEventEndDate liveEvent)
    {
        var days = offer.NoAdsDurationDays;
        var isForever = days >= InterstitialAdsBlockerControl.EndlessDays;
        var picture = _sprites.Resource?.TryGetSprite(WalletConst.NoAdsID) ?? BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm);
        List<Reward> rewards = [new Reward(picture, isForever ? Phrases.TimeForever : Phrases.TimeDays(days))];
        if (_sprites.Resource is { } sprites) rewards.AddRange(offer.OfferItemsData.Select(item => GetReward(item, sprites)));
        var price = new PriceButton(GetPrice(offer), () => _paymentGuard.Run(Buy));
        return new OfferPanel(Phrases.ShopNoAdverts, rewards, price)
        {
            Text = isForever ? Phrases.ShopNoAdvertsForever : WriteNoAdsMessage(offer.NoAdsStoreData.TooltipMessage, days),
            Ends = liveEvent.HasEnd ? new Countdown(liveEvent.EndDateTime - GameClock.UtcNow) { Ended = Display } : null,
        };

        async Task Buy()
        {
            if (!await _noAds.BuyInShop(offer)) return;
            await ThankYouPopup.ShowPopup(rewards);
            Display();
        }
    }

    /// <param name="keyOrText">The key of a translation that takes the number of days as an argument, or a plain text with an ampersand in its place.</param>
    private static CombinedText WriteNoAdsMessage(string keyOrText, int days)
    {
        // This only changes plain texts, because keys contain no ampersands.
        var keyOrFinalText = keyOrText.Replace("&", $"{days}", StringComparison.Ordinal);
        return CombinedText.FromTable(keyOrFinalText, days);
    }

    private static Reward GetReward(StoreBundleItem item, SpriteRepository sprites) =>
        item.Type == StoreBundleItemType.PowerUp && item.ToRewardItem() is { } boost ? PrizeFace.GetReward(boost, sprites) : item.ToItemDisplayData(sprites);

    private Price GetPrice(NoAdsOfferData offer) => Price.Money(_stagixIAPService.GetLocalizedPriceString(offer.PriceData.Sku));

    private Price GetPrice(IPaymentData payment) => payment switch
    {
        StagixIAPPaymentData => Price.Money(_stagixIAPService.GetLocalizedPriceString(payment.Id)),
        { Id: WalletConst.CoinID } => Price.Coins(payment.Amount),
        _ => Price.Gems(payment.Amount),
    };

    private sealed record ChestSource(Stagenode BoxDisplayMoveSource) : GachaBoxOpener;
}
