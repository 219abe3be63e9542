using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Offers;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Ads;

/// <summary>Knows for how long the player has bought himself free of adverts between matches.</summary>
public sealed partial class InterstitialAdsBlockerControl(TimeProvider? clock = null) : BaseService(autoInitialize: true), AdListener
{
    /// <summary>Whoever buys a year has bought it for good.</summary>
    public const int EndlessDays = 365;

    /// <summary>The offer that says how long older purchases last: their days were not saved with them.</summary>
    private const string OldestOffer = "noAdsOffer1";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial InterstitialAds InterstitialAds { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial INoAdsConfigProvider NoAds { get; }

    private bool _isInterstitialAdsWatched;

    public bool HasPurchasedOffer
    {
        get
        {
            CheckForPurchaseExpiration();
            return Saved.IsAdBlockActive;
        }
    }

    private AdsBlockerSaveData Saved => SaveGameManager.InterstitialNoAdsData;

    /// <summary>Nobody loses what he has paid for because the table does not tell.</summary>
    private int Days =>
        Saved.PurchasedDays > 0 ? Saved.PurchasedDays : NoAds.GetNoAdsOfferData(OldestOffer, out var offer) ? offer.NoAdsDurationDays : EndlessDays;

    private TimeSpan TimeRemaining => new DateTime(Saved.PurchaseDate, DateTimeKind.Utc).AddDays(Days) - _clock.GetUtcNow().UtcDateTime;

    /// <summary>What is bought while earlier days still run comes after them: one may be paid so late that the player has bought it again.</summary>
    public void AddDays(int days)
    {
        var now = _clock.GetUtcNow().UtcDateTime;
        if (!HasPurchasedOffer) Saved.StartBlocking(now, days);
        else if (Days < EndlessDays) Saved.StartBlocking(now + TimeRemaining, days);
    }

    /// <summary>Empty for who has bought nothing.</summary>
    public string GetNoAdsOfferTimeRemaining() => !HasPurchasedOffer ? "" : Days >= EndlessDays ? "Forever" : TimeRemaining.ShowBiggestTime();

    /// <summary>The date of the purchase stays: the clock may only have been ahead, and what is left comes back when it is right.</summary>
    public void CheckForPurchaseExpiration()
    {
        if (Saved.PurchaseDate == 0 || Days >= EndlessDays) return;
        var isActive = TimeRemaining >= TimeSpan.Zero;
        if (Saved.IsAdBlockActive == isActive) return;
        Saved.IsAdBlockActive = isActive;
        SaveGameManager.ScheduleSave();
    }

    /// <summary>An advert between matches has come to its end.</summary>
    public void OnAdCompleted() => _isInterstitialAdsWatched = true;

    public void OnAdAvailable() { }

    public void OnAdSkipped() => _isInterstitialAdsWatched = true;

    public void OnAdFailed() { }

    protected override Task OnInitialize()
    {
        InterstitialAds.AddAdListener(this);
        UIService.OnMenuChanged += OnMenuChanged;
        Own(new Subscription(() => UIService.OnMenuChanged -= OnMenuChanged));
        return NoAds.Initialize();
    }

    /// <summary>Back on the map after the first advert is the moment to offer a game without them.</summary>
    private void OnMenuChanged(GameMenu menu)
    {
        if (menu != GameMenu.Saga || !_isInterstitialAdsWatched || Saved.WatchedFirstInterstitial) return;
        Saved.SavedFirstWatchedInterstitial();
        SaveGameManager.ScheduleSave();
    }
}
