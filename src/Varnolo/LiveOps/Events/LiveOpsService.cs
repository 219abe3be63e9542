using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;

namespace Varnolo.LiveOps.Events;

/// <summary>
/// No events are planned yet, so none shows itself. Of the offers that have a table, the one for this player runs without
/// an end, for whoever comes to the shop.
/// </summary>
public sealed partial class LiveOpsService() : BaseService(autoInitialize: true), ILiveOpsService
{
    [Injected] private partial INoAdsConfigProvider NoAds { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }

    public bool GetLiveEventForMap(out LiveEventEndDate liveEvent)
    {
        liveEvent = default;
        return false;
    }

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent)
    {
        var offer = type == LiveEventType.NoAds ? NoAds.Data.NoAdsOfferData.Where(IsForPlayer).MinBy(static offer => offer.Priority) : null;
        liveEvent = offer == null ? default : new(type, offer.VariantID, default, default);
        return offer != null;
    }

    public bool HasLiveEventEverDisplayed(string variantID) => false;

    protected override Task OnInitialize() => Task.WhenAll(NoAds.Initialize(), SaveGameManager.Initialize());

    private bool IsForPlayer(NoAdsOfferData offer) =>
        offer.MinLevel <= PlayerState.NextLevel && PlayerState.NextLevel <= offer.MaxLevel
        && (offer.FulfillLimit < 1 || SaveGameManager.InterstitialNoAdsData is { WatchedFirstInterstitial: true, IsAdBlockActive: false });
}
