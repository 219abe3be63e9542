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

    /// <summary>The display that the player hasn't closed yet, or null.</summary>
    private OfferSession? _openSession;
    private Stagenode? _view;

    /// <summary>The end of the offer that was shown last. Also used for an offer without an end.</summary>
    private DateTime _lastKnownEnd;

    public LiveEventType Type => type;

    public bool IsPopUpActive => _view != null;

    /// <param name="isForced">Whether the player has asked for the offer.</param>
    public void ShowOfferPopUp(LiveEventEndDate liveEvent, bool isForced)
    {
        var variant = liveEvent.VariantID;
        if (variant == null) return;
        var buildPopup = FindPopupBuilder(variant, isForced);
        if (buildPopup == null) return;

        var newSession = Sessions.Open(liveEvent, variant);
        // If the player hasn't closed the first display yet, this one continues it.
        var continuesFirst = _openSession is { IsFirst: true } && _openSession.VariantID == variant;
        var isFirst = newSession.IsFirst || continuesFirst;
        var end = isFirst ? FindEndOfNewOffer(variant) : liveEvent.EndDateTime;
        var hasEnd = end != default;
        if (hasEnd) _lastKnownEnd = end;
        _openSession = newSession with { IsFirst = isFirst, End = _lastKnownEnd };

        _view?.Destroy();
        _view = new Stagenode("Offer") { buildPopup(_openSession) }.Fill();
        Node.Add(_view);
    }

    /// <summary>
    /// Returns the end of an offer that is shown for the first time. Some only start running then, so their event doesn't contain the end yet.
    /// </summary>
    private DateTime FindEndOfNewOffer(string variant) => Scheduling.GetEnd(variant);

    /// <summary>Closes the popup. After the first display, a button for reopening the offer is introduced.</summary>
    public void HideOfferPopUp() => Hide(introducesButton: true);

    private void Hide(bool introducesButton)
    {
        if (_openSession is not { } session) return;
        _view?.Destroy();
        _view = null;
        _openSession = null;
        // The button is introduced when a first display closes. To prevent that, say that this wasn't the first.
        var closedSession = introducesButton ? session : session with { IsFirst = false };
        Sessions.Close(closedSession);
    }

    /// <summary>Returns a function that builds the popup and reports it as shown, or null if the variant isn't in the table.</summary>
    private protected abstract Func<OfferSession, PopupFrame>? FindPopupBuilder(string variant, bool isForced);

    private protected Reward[] GetRewards(IEnumerable<StoreBundleItem> items) => [.. items.Select(item => OfferPopup.GetReward(item, Sprites.Resource))];

    /// <summary>Runs a purchase, and closes the offer if it succeeds.</summary>
    private protected void ClaimOffer(Func<Task<bool>> claimOffer, Func<Task> showThankYou) => _paymentGuard.Run(async () =>
    {
        if (!await claimOffer()) return;
        // The player can't buy the offer again, so they don't need the button for reopening it.
        Hide(introducesButton: false);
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
            var rewards = GetRewards(offer.OfferItemsData);
            Sessions.ReportShown(session with { IsFirst = isForced }, offer.PriceData, offer.OfferItemsData);
            return StarterPackPopup.Build(offer, rewards, Sessions.GetPrices(offer.PriceData), session, () => Claim(offer, rewards), HideOfferPopUp);
        };
    }

    private void Claim(StarterPackOfferData offer, Reward[] rewards) => ClaimOffer(() => Packs.Buy(offer), () => ThankYouPopup.ShowPopup(rewards));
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
            Reward[] rewards = [.. GetRewards(offer.OfferItemsData), NoAdsPopup.DescribeDuration(offer)];
            Sessions.ReportShown(session with { IsFirst = isForced }, offer.PriceData, offer.OfferItemsData);
            return NoAdsPopup.Build(offer, rewards, Sessions.GetPrices(offer.PriceData), session, () => Claim(offer, rewards), HideOfferPopUp);
        };
    }

    private void Claim(NoAdsOfferData offer, Reward[] rewards) => ClaimOffer(() => NoAds.Buy(offer), () => ThankYouPopup.ShowPopup(rewards));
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
            Sessions.ReportShown(session with { IsFirst = isForced }, offer);
            return InfiniteLivesPopup.Build(offer, session, () => ClaimOffer(() => Lives.WatchAdvert(offer), Confirm), HideOfferPopUp);
        };
    }

    private Task Confirm()
    {
        UIService.ShowPopup(PopupMenu.InfiniteLivesConfirmationPopup);
        return Task.CompletedTask;
    }
}
