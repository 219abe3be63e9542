using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>More lives: a pack that costs something, and one for nothing, by an advert or by waiting.</summary>
public sealed partial class OutOfLivesPopup : FreshPopup
{
    private readonly Till _till = new();

    [Injected] private partial OutOfLivesService OutOfLivesService { get; }
    [Injected] private partial IInventoryPurchaseConfigProvider PurchaseOptions { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial UIService UIService { get; }

    public OutOfLivesPopup() => WayOut = Close;

    public override PopupMenu ViewType => PopupMenu.OutOfLives;

    private InventoryPurchase[] Packs => [.. PurchaseOptions.Data.Lives.Where(OutOfLivesService.IsAvailable)];

    protected override void EnableView()
    {
        OutOfLivesService.ReportShown(Packs, "saga_map");
        base.EnableView();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var packs = Packs;
        var pack = Array.Find(packs, static pack => pack.PurchaseType != InventoryPurchase.ForAd);
        yield return Build(
            Lives.HasLives, Lives.TimeToNextLife, pack, Array.Find(packs, static pack => pack.PurchaseType == InventoryPurchase.ForAd),
            pack == null ? ("", "") : (OutOfLivesService.GetLocalizedPricing(pack.PurchaseSKU), OutOfLivesService.GetOldPrice(pack)), Take, Refresh, Close);
    }

    /// <param name="wait">Until the next life comes by itself.</param>
    /// <param name="money">What the pack costs where it is sold for money, and what it costs otherwise.</param>
    /// <param name="waited">Told when it has.</param>
    internal static PopupFrame Build(bool hasLives, TimeSpan wait, InventoryPurchase? pack, InventoryPurchase? advert, (string Price, string OldPrice) money, Action<InventoryPurchase> take, Action waited, Action close)
    {
        // Who sees no advert can wait.
        Widget? free = advert != null ? new SideButton(Phrases.LivesFree(advert.InventoryAmount), () => take(advert)) { Sign = Signs.Film }
            : wait > TimeSpan.Zero ? new Countdown(wait) { Ended = waited }
            : null;
        return new(hasLives ? Phrases.LivesMore : Phrases.LivesNone)
        {
            Hero = TreasureArt.Heart,
            Body =
            [
                new Paragraph(free is Countdown ? Phrases.LivesFillOrWait : Phrases.LivesFill),
                .. pack == null ? (Stagenode[])[] : [new RewardSlots(Reward.Lives(pack.InventoryAmount))],
                .. money.OldPrice.Length == 0 ? (Stagenode[])[] : [new OldPrice(CombinedText.Untranslated(money.OldPrice))],
            ],
            Second = free,
            Main = pack == null ? new MainButton(Phrases.ButtonOk, close)
                : new PriceButton(pack.PurchaseType == InventoryPurchase.ForGems ? Price.Gems(pack.GemsValue) : Price.Money(money.Price), () => take(pack), isMain: true),
            Close = close,
        };
    }

    private void Take(InventoryPurchase pack) => _till.Take(async () =>
    {
        var isTaken = await OutOfLivesService.Take(pack);
        if (UIService.CurrentPopup != ViewType) return;
        if (isTaken) Close();
        else if (pack.PurchaseType == InventoryPurchase.ForAd) Notice.Show(Content!, Phrases.AdvertNotWatched, Signs.Film);
    });

    private void Close() => UIService.GoBackPopup();
}
