using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;

namespace Varnolo.LiveOps.Events;

/// <summary>Knows what runs for this player now.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>False, with <see cref="LiveEventEndDate.None"/>, when nothing of the kind does. How long ago the player has seen it does not matter.</summary>
    bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate running);
}

/// <summary>Nothing is scheduled yet: what has a table runs without an end, for the players whom the table means.</summary>
public sealed class LiveOpsService() : BaseService(autoInitialize: true), ILiveOpsService
{
    private INoAdsConfigProvider _noAds = null!;
    private SaveGameManager _saveGameManager = null!;

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate running)
    {
        var offer = type == LiveEventType.NoAds ? _noAds.Data.NoAdsOfferData.Where(IsForPlayer).MinBy(static offer => offer.Priority) : null;
        running = offer == null ? LiveEventEndDate.None : new(type, offer.VariantID);
        return offer != null;
    }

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
