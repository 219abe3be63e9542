using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Offers;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>A popup with a limited-time offer. Closing it in any way marks the offer as shown.</summary>
internal abstract partial class OfferPopup(LiveEventType type) : EventPopup(type)
{
    private protected readonly PaymentGuard _paymentGuard = new();

    [Injected] private partial OfferSessions Sessions { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> SpriteLoader { get; }

    private OfferSession? _session;

    /// <summary>Whether closing the popup introduces the button for reopening it. Players who accept the offer don't need that button.</summary>
    private protected bool _introducesButton;

    private protected SpriteRepository? Sprites => SpriteLoader.Resource;

    private protected void Begin(OfferSession session)
    {
        _session = session;
        _introducesButton |= session.IsFirst;
    }

    protected override void BeginLeaving()
    {
        if (_session == null) return;
        // The popup of a pending payment covers this one, which returns if the player doesn't pay.
        var isPaying = _paymentGuard.IsBusy;
        Sessions.Close(_session with { IsFirst = _introducesButton && !isPaying });
        if (!isPaying) _introducesButton = false;
        _session = null;
    }

    /// <summary>Accepts the offer, and closes the popup when the player has received the items.</summary>
    /// <param name="take">Pays for the items. Returns false if the player hasn't received them.</param>
    /// <param name="thank">Shows what the player has received.</param>
    private protected void Take(Func<Task<bool>> take, Func<Task> thank) => _paymentGuard.Run(async () =>
    {
        if (!await take()) return;
        _introducesButton = false;
        UIService.ClosePopup(ViewType);
        await thank();
        PopUps.OnThankYouClosed?.Invoke();
    });

    internal static Reward GetReward(StoreBundleItem item, SpriteRepository? sprites) =>
        item.ToRewardItem() is { } reward ? PrizeFace.GetReward(reward, sprites) : new(MenuIcons.Mystery);

    /// <summary>Shows the remaining time. The player can still accept the offer if the time runs out while the popup is open.</summary>
    private protected static Stagenode[] BuildClock(OfferSession session) => session.HasEnd ? [EventLook.BuildClock(session.End)] : [];

    /// <summary>Shows either a discount or the usual price, never both.</summary>
    private protected static Stagenode[] BuildOldPrice(OfferViewPriceData prices)
    {
        if (prices.DiscountPercentage > 0) return [new Tag(Phrases.OfferDiscount(prices.DiscountPercentage))];
        return prices.StrikeOutPrice == "" ? [] : [new OldPrice(CombinedText.Untranslated(prices.StrikeOutPrice))];
    }
}

/// <summary>Sells a bundle to new players. Each variant of the offer can only be bought a limited number of times.</summary>
internal sealed partial class StarterPackPopup() : OfferPopup(LiveEventType.StarterPack)
{
    [Injected] private partial StarterPackService Packs { get; }

    public override PopupMenu ViewType => PopupMenu.StarterPack;

    protected override IEnumerable<Stagenode> Build()
    {
        if (Packs.Open() is not { } opened) yield break;
        var (offer, prices, session) = opened;
        Begin(session);
        var rewards = offer.OfferItemsData.Select(item => GetReward(item, Sprites)).ToArray();
        yield return Build(offer, rewards, prices, session, buy: Buy, close: Leave);

        void Buy() => Take(() => Packs.Buy(offer), thank: () => ThankYouPopup.ShowPopup(rewards));
    }

    internal static PopupFrame Build(
        StarterPackOfferData offer, IReadOnlyList<Reward> rewards, OfferViewPriceData prices, OfferSession session, Action buy, Action close) =>
        new(CombinedText.FromTable(offer.StarterPackData.Title).ToUpper())
    {
        ColorScheme = EventLook.GetColorScheme(offer.StarterPackData),
        Hero = ChestArt.LargeClosed(ChestLook.Boosts),
        Body =
        [
            .. EventLook.BuildLines(CombinedText.FromTable(offer.StarterPackData.SubTitle)),
            new RewardSlots(rewards),
        ],
        Foot = [.. BuildOldPrice(prices), .. BuildClock(session)],
        Main = new PriceButton(Price.Money(prices.Price), buy, isMain: true),
        Close = close,
    };
}

/// <summary>Offers some days without adverts, together with other items.</summary>
internal sealed partial class NoAdsPopup() : OfferPopup(LiveEventType.NoAds)
{
    /// <summary>The popup's picture. The tile has a margin, because it would otherwise fill the whole square.</summary>
    private static readonly Sprite Sign = new(static (canvas, area) => BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm)
        .PaintOn(canvas, SKRect.Inflate(area, -area.Width * .1f, -area.Height * .1f)));

    [Injected] private partial NoAdsService NoAds { get; }

    public override PopupMenu ViewType => PopupMenu.NoAds;

    protected override IEnumerable<Stagenode> Build()
    {
        if (NoAds.Open() is not { } opened) yield break;
        var (offer, prices, session) = opened;
        Begin(session);
        Reward[] rewards = [.. offer.OfferItemsData.Select(item => GetReward(item, Sprites))];
        var noAdsReward = DescribeDuration(offer);
        yield return Build(offer, [noAdsReward, .. rewards], prices, session, buy: Buy, close: Leave);

        void Buy() => Take(() => NoAds.Buy(offer), thank: () => ThankYouPopup.ShowPopup([.. rewards, noAdsReward]));
    }

    internal static Reward DescribeDuration(NoAdsOfferData offer) => new(
        BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm),
        offer.NoAdsDurationDays >= InterstitialAdsBlockerControl.EndlessDays ? Phrases.TimeForever : Phrases.TimeDays(offer.NoAdsDurationDays));

    /// <summary>Builds the popup. It shows only the current price, even if the table also has a struck-out price or a discount.</summary>
    internal static PopupFrame Build(
        NoAdsOfferData offer, IReadOnlyList<Reward> rewards, OfferViewPriceData prices, OfferSession session, Action buy, Action close)
    {
        var texts = offer.NoAdsPopUpViewData;
        var days = offer.NoAdsDurationDays;
        return new(CombinedText.FromTable(texts.Title))
        {
            ColorScheme = EventLook.GetColorScheme(texts),
            Hero = Sign,
            Body =
            [
                .. EventLook.BuildLines(
                    EventLook.Write(texts.DurationText, days), EventLook.Write(texts.PurchaseText, days), CombinedText.FromTable(texts.PopUpWarningMessage)),
                new RewardSlots(rewards),
            ],
            Foot = BuildClock(session),
            Main = new PriceButton(Price.Money(prices.Price), buy, isMain: true),
            Close = close,
        };
    }
}

/// <summary>Offers infinite lives for a limited time, in return for watching an advert.</summary>
internal sealed partial class InfiniteLivesPopup() : OfferPopup(LiveEventType.InfiniteLives)
{
    [Injected] private partial InfiniteLivesService Lives { get; }

    public override PopupMenu ViewType => PopupMenu.InfiniteLives;

    protected override IEnumerable<Stagenode> Build()
    {
        if (Lives.Open() is not { } opened) yield break;
        var (offer, session) = opened;
        Begin(session);
        yield return Build(offer, session, watch: () => _paymentGuard.Run(() => Watch(offer)), close: Leave);
    }

    internal static PopupFrame Build(InfiniteLivesOfferData offer, OfferSession session, Action watch, Action close)
    {
        var texts = offer.InfiniteLivesPopUpViewData;
        var minutes = offer.InfiniteLivesDurationMinutes;
        return new(CombinedText.FromTable(texts.Title))
        {
            ColorScheme = EventLook.GetColorScheme(texts),
            Hero = TreasureArt.EndlessHeart,
            Body =
            [
                .. EventLook.BuildLines(
                    CombinedText.FromTable(texts.TitleBannerText),
                    CombinedText.FromTable(texts.SubTitle),
                    EventLook.Write(texts.DurationText, minutes),
                    EventLook.Write(texts.BannerText, minutes)),
                new RewardSlots(new Reward(TreasureArt.EndlessHeart, Numbers.WriteLength(offer.Duration))),
            ],
            Foot = BuildClock(session),
            Main = new MainButton(CombinedText.FromTable(texts.WatchAdText), watch) { Icon = MenuIcons.Film },
            Close = close,
        };
    }

    private async Task Watch(InfiniteLivesOfferData offer)
    {
        if (await Lives.WatchAdvert(offer))
        {
            _introducesButton = false;
            UIService.ShowPopup(PopupMenu.InfiniteLivesConfirmationPopup, replaceCurrentPopup: true);
        }
        else if (UIService.CurrentPopup == ViewType)
        {
            Notice.Show(Content!, Phrases.AdvertNotWatched, MenuIcons.Film);
        }
    }
}

/// <summary>Confirms how long the player has infinite lives.</summary>
internal sealed partial class InfiniteLivesConfirmationPopup : EventPopup
{
    [Injected] private partial InfiniteLivesService Lives { get; }

    public override PopupMenu ViewType => PopupMenu.InfiniteLivesConfirmationPopup;

    protected override IEnumerable<Stagenode> Build()
    {
        yield return Build(Lives.LastGranted, Leave);
    }

    internal static PopupFrame Build(TimeSpan duration, Action close) => new(Phrases.OfferInfiniteLives)
    {
        Hero = TreasureArt.EndlessHeart,
        Body = [new RewardSlots(new Reward(TreasureArt.EndlessHeart, Numbers.WriteLength(duration)))],
        Main = new MainButton(Phrases.ButtonContinue, close),
        Close = close,
    };
}
