using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>How the player can get more lives at the moment.</summary>
/// <param name="PaidPack">The pack that costs gems or money.</param>
/// <param name="FreePack">The pack for watching an advert.</param>
/// <param name="TimeToNextAdvert">The time until the next advert for a life is available. Zero if there is a free pack now.</param>
/// <param name="TimeToNextLife">The time until the next life regenerates.</param>
internal sealed record LivesOffer(
    bool IsFull, int Lives, InventoryPurchase? PaidPack, InventoryPurchase? FreePack, TimeSpan TimeToNextAdvert, TimeSpan TimeToNextLife)
{
    public LivesOfferKind Kind =>
        new(IsFull, Lives, HasPaidPack: PaidPack != null, HasFreePack: FreePack != null, AwaitsAdvert: TimeToNextAdvert > TimeSpan.Zero);
}

/// <summary>Everything that the popup shows except its countdowns. The popup is rebuilt when this changes.</summary>
internal readonly record struct LivesOfferKind(bool IsFull, int Lives, bool HasPaidPack, bool HasFreePack, bool AwaitsAdvert);

/// <summary>Offers more lives: a paid pack, and a free one for watching an advert or waiting.</summary>
internal sealed partial class OutOfLivesPopup : FreshPopup
{
    private readonly PaymentGuard _paymentGuard = new();

    [Injected] private partial OutOfLivesService OutOfLivesService { get; }
    [Injected] private partial IInventoryPurchaseConfigProvider PurchaseOptions { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    /// <summary>Ignores taps at first. Otherwise, a double click on PLAY would buy lives.</summary>
    public OutOfLivesPopup()
    {
        OnDismiss = Close;
        SecondsToSettle = .2f;
        OnTransitionOnCompleted = () => TapCatcher.Cover(Content);
    }

    public override PopupMenu ViewType => PopupMenu.OutOfLives;

    private LivesOffer Offer
    {
        get
        {
            var lives = Lives.GetSnapshot();
            var freePack = Find(IsFree);
            return new LivesOffer(
                IsFull: lives.IsFull,
                Lives: lives.Count,
                PaidPack: Find(static pack => !IsFree(pack)),
                FreePack: freePack,
                TimeToNextAdvert: freePack == null ? OutOfLivesService.AdvertPause : TimeSpan.Zero,
                TimeToNextLife: lives.TimeToNextLife);
        }
    }

    /// <summary>The <see cref="LivesOffer.Kind"/> of the offer that is on screen.</summary>
    private LivesOfferKind _shownKind;

    protected override void EnableView()
    {
        OutOfLivesService.ReportShown(PurchaseOptions.Data.Lives.Where(OutOfLivesService.IsAvailable), "saga_map");
        base.EnableView();
    }

    /// <summary>Players who tap on must not start a match that is behind the popup.</summary>
    protected override void BeginLeaving() => TapCatcher.Cover();

    /// <summary>Refreshes the popup if lives or adverts become available while it is open.</summary>
    protected override void UpdateView()
    {
        if (_paymentGuard.IsBusy || Offer.Kind == _shownKind) return;
        Refresh();
        TapCatcher.Cover(Content);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var offer = Offer;
        _shownKind = offer.Kind;
        var prices = offer.PaidPack is { } pack ? (OutOfLivesService.GetLocalizedPricing(pack.PurchaseSKU), OutOfLivesService.GetOldPrice(pack)) : ("", "");
        yield return Build(offer, Sprites.Resource, prices, Take, Close);
    }

    /// <param name="prices">The paid pack's price and its usual price, if it is sold for real money.</param>
    internal static PopupFrame Build(
        LivesOffer offer, SpriteRepository? sprites, (string Price, string OldPrice) prices, Action<InventoryPurchase> take, Action close)
    {
        List<Stagenode> body = [new Paragraph(GetText(offer))];
        if (offer.PaidPack != null) body.Add(new RewardSlots(GetReward(offer.PaidPack, sprites)));
        if (prices.OldPrice.Length > 0) body.Add(new OldPrice(CombinedText.Untranslated(prices.OldPrice)));
        if (offer.TimeToNextLife > TimeSpan.Zero) body.Add(new CountdownText(offer.TimeToNextLife, Phrases.LivesNext));
        if (offer.TimeToNextAdvert > TimeSpan.Zero && !offer.IsFull) body.Add(new CountdownText(offer.TimeToNextAdvert, Phrases.LivesNextFree));
        return new PopupFrame(GetTitle(offer))
        {
            Hero = TreasureArt.Heart,
            Body = body,
            Second = offer.FreePack is { } free ? new SideButton(Phrases.LivesFree(free.InventoryAmount), () => take(free)) { Icon = MenuIcons.Film } : null,
            Main = offer.PaidPack is { } pack
                ? new PriceButton(GetPrice(pack, prices.Price), () => take(pack), isMain: true)
                : new MainButton(Phrases.ButtonOk, close),
            Close = close,
        };
    }

    private static CombinedText GetTitle(LivesOffer offer)
    {
        if (offer.IsFull) return Phrases.LivesFull;
        return offer.Lives > 0 ? Phrases.LivesMore : Phrases.LivesNone;
    }

    private static CombinedText GetText(LivesOffer offer)
    {
        if (offer.IsFull) return Phrases.LivesEnough;
        return offer.PaidPack != null ? Phrases.LivesFill : Phrases.LivesWait;
    }

    private static Price GetPrice(InventoryPurchase pack, string priceInMoney) =>
        pack.PurchaseType == InventoryPurchase.ForGems ? Price.Gems(pack.GemsValue) : Price.Money(priceInMoney);

    internal static Reward GetReward(InventoryPurchase pack, SpriteRepository? sprites) =>
        Reward.Lives(pack.InventoryAmount) with { Picture = pack.GetPicture(sprites, TreasureArt.Heart) };

    private static bool IsFree(InventoryPurchase pack) => pack.PurchaseType == InventoryPurchase.ForAd;

    /// <summary>Returns the first available pack of this kind. Null if there is none, or if the player has all their lives.</summary>
    private InventoryPurchase? Find(Predicate<InventoryPurchase> isWanted) =>
        Lives.IsFull ? null : PurchaseOptions.Data.Lives.Find(pack => isWanted(pack) && OutOfLivesService.IsAvailable(pack));

    private void Take(InventoryPurchase pack) => _paymentGuard.Run(async () =>
    {
        var isTaken = await OutOfLivesService.Take(pack);
        if (isTaken) UIService.ClosePopup(ViewType);
        else if (IsFree(pack) && UIService.CurrentPopup == ViewType)
            Notice.Show(Content!, Phrases.AdvertNotWatched, MenuIcons.Film);
    });

    private void Close() => UIService.GoBackPopup();
}
