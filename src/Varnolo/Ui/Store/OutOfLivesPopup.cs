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
/// <param name="Pack">The pack that costs gems or money.</param>
/// <param name="Free">The pack for watching an advert.</param>
/// <param name="Pause">The time until the next advert for a life is available.</param>
/// <param name="Wait">The time until the next life regenerates.</param>
internal sealed record LivesOffer(bool IsFull, int Lives, InventoryPurchase? Pack, InventoryPurchase? Free, TimeSpan Pause, TimeSpan Wait)
{
    /// <summary>Everything that the popup shows except its countdowns. The popup is rebuilt when this changes.</summary>
    public (bool, int, bool, bool, bool) Kind => (IsFull, Lives, Pack != null, Free != null, Pause > TimeSpan.Zero);
}

/// <summary>Offers more lives: a paid pack, and a free one for watching an advert or waiting.</summary>
internal sealed partial class OutOfLivesPopup : FreshPopup
{
    private readonly PaymentGuard _paymentGuard = new();

    [Injected] private partial OutOfLivesService OutOfLivesService { get; }
    [Injected] private partial IInventoryPurchaseConfigProvider PurchaseOptions { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    public OutOfLivesPopup() => OnDismiss = Close;

    public override PopupMenu ViewType => PopupMenu.OutOfLives;

    private LivesOffer Offer
    {
        get
        {
            var lives = Lives.GetSnapshot();
            var free = Find(isFree: true);
            return new(
                lives.IsFull, lives.Count, Find(isFree: false), free, free == null ? OutOfLivesService.AdvertPause : default, lives.TimeToNextLife);
        }
    }

    private (bool, int, bool, bool, bool) _shownKind;

    protected override void EnableView()
    {
        OutOfLivesService.ReportShown(PurchaseOptions.Data.Lives.Where(OutOfLivesService.IsAvailable), "saga_map");
        base.EnableView();
    }

    /// <summary>Refreshes the popup if lives or adverts become available while it is open.</summary>
    protected override void UpdateView()
    {
        if (!_paymentGuard.IsBusy && Offer.Kind != _shownKind) Refresh();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var offer = Offer;
        _shownKind = offer.Kind;
        yield return Build(
            offer,
            Sprites.Resource,
            offer.Pack is { } pack ? (OutOfLivesService.GetLocalizedPricing(pack.PurchaseSKU), OutOfLivesService.GetOldPrice(pack)) : ("", ""),
            Take,
            Close);
    }

    /// <param name="prices">The pack's price and its usual price, if it is sold for real money.</param>
    internal static PopupFrame Build(
        LivesOffer offer, SpriteRepository? sprites, (string Price, string OldPrice) prices, Action<InventoryPurchase> take, Action close)
    {
        var (isFull, lives, pack, free, pause, wait) = offer;
        return new(isFull ? Phrases.LivesFull : lives > 0 ? Phrases.LivesMore : Phrases.LivesNone)
        {
            Hero = TreasureArt.Heart,
            Body =
            [
                new Paragraph(isFull ? Phrases.LivesEnough : pack != null ? Phrases.LivesFill : Phrases.LivesWait),
                .. pack == null ? (Stagenode[])[] : [new RewardSlots(Show(pack, sprites))],
                .. prices.OldPrice.Length == 0 ? (Stagenode[])[] : [new OldPrice(CombinedText.Untranslated(prices.OldPrice))],
                .. wait > TimeSpan.Zero ? (Stagenode[])[new CountdownText(wait, Phrases.LivesNext)] : [],
                .. pause > TimeSpan.Zero && !isFull ? (Stagenode[])[new CountdownText(pause, Phrases.LivesNextFree)] : [],
            ],
            Second = free == null ? null : new SideButton(Phrases.LivesFree(free.InventoryAmount), () => take(free)) { Icon = MenuIcons.Film },
            Main = pack == null ? new MainButton(Phrases.ButtonOk, close)
                : new PriceButton(
                    pack.PurchaseType == InventoryPurchase.ForGems ? Price.Gems(pack.GemsValue) : Price.Money(prices.Price), () => take(pack), isMain: true),
            Close = close,
        };
    }

    internal static Reward Show(InventoryPurchase pack, SpriteRepository? sprites) =>
        Reward.Lives(pack.InventoryAmount) with { Picture = pack.GetPicture(sprites, TreasureArt.Heart) };

    /// <summary>Returns the free or the paid pack, or null if the player has all their lives or no pack is available.</summary>
    private InventoryPurchase? Find(bool isFree) =>
        Lives.IsFull
            ? null
            : PurchaseOptions.Data.Lives.Find(pack => pack.PurchaseType == InventoryPurchase.ForAd == isFree && OutOfLivesService.IsAvailable(pack));

    private void Take(InventoryPurchase pack) => _paymentGuard.Run(async () =>
    {
        var isTaken = await OutOfLivesService.Take(pack);
        if (isTaken) UIService.ClosePopup(ViewType);
        else if (pack.PurchaseType == InventoryPurchase.ForAd && UIService.CurrentPopup == ViewType)
            Notice.Show(Content!, Phrases.AdvertNotWatched, MenuIcons.Film);
    });

    private void Close() => UIService.GoBackPopup();
}
