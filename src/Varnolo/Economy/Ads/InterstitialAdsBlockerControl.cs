using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.LiveOps.Events;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Ads;

/// <summary>Knows for how long the player has bought himself free of adverts between matches.</summary>
public sealed class InterstitialAdsBlockerControl(TimeProvider? clock = null) : BaseService(autoInitialize: true), AdListener, IDisposable
{
    /// <summary>Whoever buys a year has bought it for good.</summary>
    public const int EndlessDays = 365;

    /// <summary>The offer that says how long older purchases last: their days were not saved with them.</summary>
    private const string OldestOffer = "noAdsOffer1";

    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private SaveGameManager _saveGameManager = null!;
    private InterstitialAds _ads = null!;
    private UIService _uiService = null!;
    private INoAdsConfigProvider _offers = null!;
    private bool _isInterstitialAdsWatched;

    public bool HasPurchasedOffer
    {
        get
        {
            CheckForPurchaseExpiration();
            return Saved.IsAdBlockActive;
        }
    }

    private AdsBlockerSaveData Saved => _saveGameManager.InterstitialNoAdsData;

    /// <summary>Nobody loses what he has paid for because the table does not tell.</summary>
    private int Days => Saved.PurchasedDays > 0 ? Saved.PurchasedDays : _offers.GetNoAdsOfferData(OldestOffer, out var offer) ? offer.NoAdsDurationDays : EndlessDays;

    private TimeSpan TimeRemaining => new DateTime(Saved.PurchaseDate, DateTimeKind.Utc).AddDays(Days) - _clock.GetUtcNow().UtcDateTime;

    /// <summary>Empty for who has bought nothing.</summary>
    public string GetNoAdsOfferTimeRemaining() => !HasPurchasedOffer ? "" : Days >= EndlessDays ? "Forever" : TimeRemaining.ShowBiggestTime();

    public void CheckForPurchaseExpiration()
    {
        if (!Saved.IsAdBlockActive || Days >= EndlessDays || TimeRemaining >= TimeSpan.Zero) return;
        Saved.SavePurchaseDateAndUpdateBlockerStatus(false, 0);
        _saveGameManager.ScheduleSave();
    }

    /// <summary>An advert between matches has come to its end.</summary>
    public void OnAdCompleted() => _isInterstitialAdsWatched = true;

    public void OnAdAvailable() { }

    public void OnAdSkipped() => _isInterstitialAdsWatched = true;

    public void OnAdFailed() { }

    public void Dispose()
    {
        if (Initialized) _uiService.OnMenuChanged -= OnMenuChanged;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _offers);
    }

    protected override Task OnInitialize()
    {
        _ads.AddAdListener(this);
        _uiService.OnMenuChanged += OnMenuChanged;
        return _offers.Initialize();
    }

    /// <summary>Back on the map after the first advert is the moment to offer a game without them.</summary>
    private void OnMenuChanged(GameMenu menu)
    {
        if (menu != GameMenu.Saga || !_isInterstitialAdsWatched || Saved.WatchedFirstInterstitial) return;
        Saved.SavedFirstWatchedInterstitial();
        _saveGameManager.ScheduleSave();
    }
}
