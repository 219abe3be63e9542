using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;

namespace Varnolo.LiveOps.Events;

/// <summary>
/// No events are planned yet, so none shows itself. Of the offers that have a table, the one for this player runs without
/// an end, for whoever comes to the shop.
/// </summary>
public sealed class LiveOpsService() : BaseService(autoInitialize: true), ILiveOpsService
{
    private INoAdsConfigProvider _noAds = null!;
    private SaveGameManager _saveGameManager = null!;

    public bool GetLiveEventForMap(out LiveEventEndDate liveEvent)
    {
        liveEvent = default;
        return false;
    }

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent)
    {
        var offer = type == LiveEventType.NoAds ? _noAds.Data.NoAdsOfferData.Where(IsForPlayer).MinBy(static offer => offer.Priority) : null;
        liveEvent = offer == null ? default : new(type, offer.VariantID, default, default);
        return offer != null;
    }

    public bool HasLiveEventEverDisplayed(string variantID) => false;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _noAds);
        dependencyResolver.Inject(out _saveGameManager);
    }

    protected override Task OnInitialize() => Task.WhenAll(_noAds.Initialize(), _saveGameManager.Initialize());

    private bool IsForPlayer(NoAdsOfferData offer) =>
        offer.MinLevel <= _saveGameManager.NextLevel && _saveGameManager.NextLevel <= offer.MaxLevel
        && (offer.FulfillLimit < 1 || _saveGameManager.InterstitialNoAdsData is { WatchedFirstInterstitial: true, IsAdBlockActive: false });
}
