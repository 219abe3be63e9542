using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Online;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Ads;

/// <summary>Tracks for how long the player has paid to remove interstitial adverts.</summary>
public sealed partial class InterstitialAdsBlockerControl(TimeProvider? clock = null) : BaseService(autoInitialize: true), AdListener
{
    /// <summary>Buying this number of days removes the adverts permanently.</summary>
    public const int EndlessDays = 365;

    internal static readonly DateTime Never = DateTime.MaxValue;

    /// <summary>The offer that determines the duration of older purchases, because their number of days wasn't saved.</summary>
    private const string OldestOffer = "noAdsOffer1";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial InterstitialAds InterstitialAds { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial INoAdsConfigProvider NoAds { get; }
    [Injected] private partial TimeService TimeService { get; }

    private bool _isInterstitialAdsWatched;

    /// <summary>Whether adverts are blocked now. Becomes false again when the days that the player has bought are over.</summary>
    public bool AreAdvertsBlocked => Now <= End;

    /// <summary>
    /// When the days that the player has bought are over on the machine's clock, or <see cref="Never"/>. Null if they haven't bought any. If that clock has
    /// been corrected since the purchase, network time tells how many days are left.
    /// </summary>
    internal DateTime? End
    {
        get
        {
            var days = Days;
            var canEnd = Saved.PurchaseDate != 0 && days < EndlessDays;
            if (canEnd)
            {
                var start = Math.Max(Saved.PurchaseDate, Saved.PurchaseNetworkDate - ClockError.Ticks);
                // In a damaged save, the date can be out of range.
                var validStart = Math.Clamp(start, 0, Never.AddDays(-days).Ticks);
                return new DateTime(validStart, DateTimeKind.Utc).AddDays(days);
            }
            return Saved.IsAdBlockActive ? Never : null;
        }
    }

    internal DateTime Now => _clock.GetUtcNow().UtcDateTime;

    /// <summary>How far the machine's clock is behind network time. Zero as long as no time server has responded.</summary>
    private TimeSpan ClockError => TimeService.GetOffsetUtcDateTime() - Now;

    private AdsBlockerSaveData Saved => SaveGameManager.InterstitialNoAdsData;

    /// <summary>
    /// The number of days that the player bought. For older purchases, this is the duration of <see cref="OldestOffer"/>. If that offer no longer
    /// exists, they never expire, so that players lose nothing they paid for.
    /// </summary>
    private int Days
    {
        get
        {
            if (Saved.PurchasedDays > 0) return Saved.PurchasedDays;
            return NoAds.GetNoAdsOfferData(OldestOffer, out var offer) ? offer.NoAdsDurationDays : EndlessDays;
        }
    }

    /// <summary>Adds days to any that are left. Some can be left if a late payment arrives after the player has bought the offer again.</summary>
    public void AddDays(int days)
    {
        if (!AreAdvertsBlocked) Saved.StartBlocking(Now, days, ClockError);
        else if (End is { } end && end != Never) Saved.StartBlocking(end, days, ClockError);
    }

    /// <summary>
    /// Updates the saved flag, for earlier versions of the game. Keeps the purchase date, so that the remaining days return if only the clock was wrong.
    /// </summary>
    public void CheckForPurchaseExpiration()
    {
        var areBlocked = AreAdvertsBlocked;
        if (Saved.IsAdBlockActive == areBlocked) return;
        Saved.IsAdBlockActive = areBlocked;
        SaveGameManager.ScheduleSave();
    }

    public void OnAdCompleted() => _isInterstitialAdsWatched = true;

    public void OnAdAvailable() { }

    /// <summary>Called when the player has closed an interstitial advert before the end. It counts as watched, too.</summary>
    public void OnAdSkipped() => _isInterstitialAdsWatched = true;

    public void OnAdFailed() { }

    protected override Task OnInitialize()
    {
        InterstitialAds.AddAdListener(this);
        UIService.OnMenuChanged += OnMenuChanged;
        Own(new Subscription(() => UIService.OnMenuChanged -= OnMenuChanged));
        return NoAds.Initialize();
    }

    private void OnMenuChanged(GameMenu menu)
    {
        if (menu != GameMenu.Saga) return;
        CheckForPurchaseExpiration();
        // The offer to remove adverts becomes available when the player returns to the map after their first interstitial.
        if (!_isInterstitialAdsWatched || Saved.WatchedFirstInterstitial) return;
        Saved.SavedFirstWatchedInterstitial();
        SaveGameManager.ScheduleSave();
    }
}
