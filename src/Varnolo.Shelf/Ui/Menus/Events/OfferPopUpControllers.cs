using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>
/// Shows an offer immediately on this component's node, bypassing the popup queue. The game itself doesn't use this: it shows offers through
/// <see cref="ILiveEventPopUpManager"/>.
/// </summary>
internal abstract partial class LiveEventPopUpController(LiveEventType type) : StageletServiceReceiver
{
    private readonly PaymentGuard _paymentGuard = new();

    [Injected] private protected partial OfferSessions Sessions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    private OfferSession? _session;
    private Stagenode? _view;
    private DateTime _end;

    public LiveEventType Type => type;

    public bool IsPopUpActive => _view != null;

    /// <param name="isForced">Whether the player has asked for the offer.</param>
    public void ShowOfferPopUp(LiveEventEndDate liveEvent, bool isForced)
    {
        var variant = liveEvent.VariantID;
        if (variant == null) return;
        var buildPopup = FindPopupBuilder(variant, isForced);
        if (buildPopup == null) return;

        var session = Sessions.Open(liveEvent, variant);
        // Showing an offer again before the player has closed it isn't a second display.
        var isFirstDisplayOpen = _session is { IsFirst: true } && _session.VariantID == variant;
        var isFirst = session.IsFirst || isFirstDisplayOpen;

        // Some offers only start running when first shown, so the given event doesn't contain their end yet.
        var end = isFirst ? Scheduling.GetLiveEventEndDateForVariant(variant).EndDateTime : liveEvent.EndDateTime;
        // Keep the previous end if the offer has none.
        if (end != default) _end = end;
        _session = session with { IsFirst = isFirst, End = _end };

        _view?.Destroy();
        _view = new Stagenode("Offer") { buildPopup(_session) }.Fill();
        Node.Add(_view);
    }

    public void HideOfferPopUp()
    {
        if (_session is not { } session) return;
        _view?.Destroy();
        _view = null;
        _session = null;
        Sessions.Close(session);
    }

    /// <summary>Returns a function that builds the popup and reports it as shown, or null if the variant isn't in the table.</summary>
    private protected abstract Func<OfferSession, PopupFrame>? FindPopupBuilder(string variant, bool isForced);

    private protected Reward[] Show(IEnumerable<StoreBundleItem> items) => [.. items.Select(item => OfferPopup.GetReward(item, Sprites.Resource))];

    /// <summary>
    /// Runs a purchase, and closes the offer if it succeeds. Doesn't introduce the button for reopening the offer, because it's no longer needed.
    /// </summary>
    private protected void ClaimOffer(Func<Task<bool>> claimOffer, Func<Task> showThankYou) => _paymentGuard.Run(async () =>
    {
        if (!await claimOffer()) return;
        if (_session != null) _session = _session with { IsFirst = false };
        HideOfferPopUp();
        await showThankYou();
        PopUps.OnThankYouClosed?.Invoke();
    });
}

internal sealed partial class StarterPackOfferController() : LiveEventPopUpController(LiveEventType.StarterPack)
{
    [Injected] private partial IStarterPackConfigProvider Offers { get; }
    [Injected] private partial StarterPackService Packs { get; }

    private protected override Func<OfferSession, PopupFrame>? FindPopupBuilder(string variant, bool isForced)
    {
        if (!Offers.GetStarterPackOfferData(variant, out var offer)) return null;
        return session =>
        {
            var rewards = Show(offer.OfferItemsData);
            Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced);
            return StarterPackPopup.Build(offer, rewards, Sessions.GetPrices(offer.PriceData), session, () => Claim(offer, rewards), HideOfferPopUp);
        };
    }

    private void Claim(StarterPackOfferData offer, Reward[] rewards) => ClaimOffer(() => Packs.OnBuy(offer), () => ThankYouPopup.ShowPopup(rewards));
}

internal sealed partial class NoAdsPopUpController() : LiveEventPopUpController(LiveEventType.NoAds)
{
    [Injected] private partial INoAdsConfigProvider Offers { get; }
    [Injected] private partial NoAdsService NoAds { get; }

    private protected override Func<OfferSession, PopupFrame>? FindPopupBuilder(string variant, bool isForced)
    {
        if (!Offers.GetNoAdsOfferData(variant, out var offer)) return null;
        return session =>
        {
            Reward[] rewards = [.. Show(offer.OfferItemsData), NoAdsPopup.DescribeDuration(offer)];
            Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced);
            return NoAdsPopup.Build(offer, rewards, Sessions.GetPrices(offer.PriceData), session, () => Claim(offer, rewards), HideOfferPopUp);
        };
    }

    private void Claim(NoAdsOfferData offer, Reward[] rewards) => ClaimOffer(() => NoAds.OnBuy(offer), () => ThankYouPopup.ShowPopup(rewards));
}

internal sealed partial class InfiniteLivesPopUpController() : LiveEventPopUpController(LiveEventType.InfiniteLives)
{
    [Injected] private partial IInfiniteLivesConfigProvider Offers { get; }
    [Injected] private partial InfiniteLivesService Lives { get; }
    [Injected] private partial UIService UIService { get; }

    private protected override Func<OfferSession, PopupFrame>? FindPopupBuilder(string variant, bool isForced)
    {
        if (!Offers.GetInfiniteLivesOfferData(variant, out var offer)) return null;
        return session =>
        {
            Sessions.ReportShown(session, offer, isForced);
            return InfiniteLivesPopup.Build(offer, session, () => ClaimOffer(() => Lives.OnWatchAdPressed(offer), Confirm), HideOfferPopUp);
        };
    }

    private Task Confirm()
    {
        UIService.ShowPopup(PopupMenu.InfiniteLivesConfirmationPopup);
        return Task.CompletedTask;
    }
}
