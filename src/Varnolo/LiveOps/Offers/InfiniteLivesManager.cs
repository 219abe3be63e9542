using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Players.SaveGame;

namespace Varnolo.LiveOps.Offers;

/// <summary>Shows the advert that earns infinite lives.</summary>
internal interface IInfiniteLivesManager : IService
{
    bool WatchingAd { get; }

    /// <summary>Whether the player can lose lives and an advert is available.</summary>
    bool CanShowOffer();

    /// <summary>Returns whether the player watched the advert to the end.</summary>
    Task<bool> OnTappedWatchAd();
}

/// <inheritdoc cref="IInfiniteLivesManager"/>
internal sealed partial class InfiniteLivesManager() : BaseService(autoInitialize: false), IInfiniteLivesManager
{
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial Lives Lives { get; }

    public bool WatchingAd { get; private set; }

    public bool CanShowOffer() => !Lives.IsInfinite && Ads.IsAdAvailable;

    public async Task<bool> OnTappedWatchAd()
    {
        if (WatchingAd) return false;
        WatchingAd = true;
        try
        {
            return await Ads.Show(AdManager.PlacementIDs.RewardedInfiniteLives) == AdOutcome.Completed;
        }
        finally
        {
            WatchingAd = false;
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
