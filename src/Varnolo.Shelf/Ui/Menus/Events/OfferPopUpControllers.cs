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
/// Shows any variant of one kind of offer at once, on its own node and beside the queue of popups. Players meet offers
/// through <see cref="ILiveEventPopUpManager"/>.
/// </summary>
internal abstract partial class LiveEventPopUpController(LiveEventType type) : StageletServiceReceiver
{
    private readonly Till _till = new();

    [Injected] private protected partial OfferSessions Sessions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    private OfferSession? _session;
    private Stagenode? _view;
    private DateTime _end;

    public LiveEventType Type => type;

    public bool IsPopUpActive => _view != null;

    /// <param name="isForced">The player has asked for it.</param>
    public void ShowOfferPopUp(LiveEventEndDate liveEvent, bool isForced)
    {
        if (liveEvent.VariantID is not { } variant || Find(variant, isForced) is not { } build) return;
        var session = Sessions.Open(liveEvent, variant);
        // Until it is closed, the first display goes on.
        if (_session is { IsFirst: true } shown && shown.VariantID == variant) session = session with { IsFirst = true };
        var end = session.IsFirst ? Scheduling.GetLiveEventEndDateForVariant(variant).EndDateTime : liveEvent.EndDateTime;
        if (end != default) _end = end;
        _session = session with { End = _end };
        _view?.Destroy();
        Node.Add(_view = new Stagenode("Offer") { build(_session) }.Fill());
    }

    public void HideOfferPopUp()
    {
        if (_session is not { } session) return;
        _view?.Destroy();
        _view = null;
        _session = null;
        Sessions.Close(session);
    }

    /// <summary>Its popup, reported as shown; null for a variant that the table lacks.</summary>
    private protected abstract Func<OfferSession, PopupFrame>? Find(string variant, bool isForced);

    private protected Reward[] Show(IEnumerable<StoreBundleItem> items) => [.. items.Select(item => OfferPopup.Show(item, Sprites.Resource))];

    /// <summary>Closes when the player has it. Then nobody needs to be led to the offer any more.</summary>
    private protected void Take(Func<Task<bool>> take, Func<Task> thank) => _till.Take(async () =>
    {
        if (!await take()) return;
        if (_session != null) _session = _session with { IsFirst = false };
        HideOfferPopUp();
        await thank();
        PopUps.OnThankYouClosed?.Invoke();
    });
}

internal sealed partial class StarterPackOfferController() : LiveEventPopUpController(LiveEventType.StarterPack)
{
    [Injected] private partial IStarterPackConfigProvider Offers { get; }
    [Injected] private partial StarterPackService Packs { get; }

    private protected override Func<OfferSession, PopupFrame>? Find(string variant, bool isForced) =>
        !Offers.GetStarterPackOfferData(variant, out var offer) ? null : session =>
        {
            var things = Show(offer.OfferItemsData);
            Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced);
            return StarterPackPopup.Build(
                offer, things, Sessions.GetPrices(offer.PriceData), session, () => Take(() => Packs.OnBuy(offer), () => ThankYouPopup.ShowPopup(things)),
                HideOfferPopUp);
        };
}

internal sealed partial class NoAdsPopUpController() : LiveEventPopUpController(LiveEventType.NoAds)
{
    [Injected] private partial INoAdsConfigProvider Offers { get; }
    [Injected] private partial NoAdsService NoAds { get; }

    private protected override Func<OfferSession, PopupFrame>? Find(string variant, bool isForced) =>
        !Offers.GetNoAdsOfferData(variant, out var offer) ? null : session =>
        {
            Reward[] things = [.. Show(offer.OfferItemsData), NoAdsPopup.ShowFreedom(offer)];
            Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced);
            return NoAdsPopup.Build(
                offer, things, Sessions.GetPrices(offer.PriceData), session, () => Take(() => NoAds.OnBuy(offer), () => ThankYouPopup.ShowPopup(things)),
                HideOfferPopUp);
        };
}

internal sealed partial class InfiniteLivesPopUpController() : LiveEventPopUpController(LiveEventType.InfiniteLives)
{
    [Injected] private partial IInfiniteLivesConfigProvider Offers { get; }
    [Injected] private partial InfiniteLivesService Lives { get; }
    [Injected] private partial UIService UIService { get; }

    private protected override Func<OfferSession, PopupFrame>? Find(string variant, bool isForced) =>
        !Offers.GetInfiniteLivesOfferData(variant, out var offer) ? null : session =>
        {
            Sessions.ReportShown(session, offer, isForced);
            return InfiniteLivesPopup.Build(offer, session, () => Take(() => Lives.OnWatchAdPressed(offer), Confirm), HideOfferPopUp);
        };

    private Task Confirm()
    {
        UIService.ShowPopup(PopupMenu.InfiniteLivesConfirmationPopup);
        return Task.CompletedTask;
    }
}
