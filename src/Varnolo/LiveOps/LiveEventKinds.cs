using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps;

/// <summary>The definition of a type of event or offer, for the schedule and the map.</summary>
/// <param name="Table">The table of its variants.</param>
/// <param name="IsOpen">Whether the player can still join or buy a variant. Not called for variants without a limit.</param>
/// <param name="Popups">The popups that show the running variant.</param>
public sealed record LiveEventKind(LiveEventType Type, ILiveEventConfigProvider Table, Func<ILiveEventVariantData, bool> IsOpen, params PopupMenu[] Popups)
{
    /// <summary>The entry in Features.json that can switch this type off. Null if it's always on.</summary>
    public string? Feature { get; init; }

    /// <summary>Whether the offer is sold for money. If so, it's hidden while the store is unavailable.</summary>
    public bool CostsMoney { get; init; }

    /// <summary>Whether players have to reach a goal. If so, they're no longer invited shortly before the event ends.</summary>
    public bool HasGoal { get; init; }

    /// <summary>Whether the player is already taking part. If so, they get invitations to other events instead.</summary>
    public Func<bool> IsUnderWay { get; init; } = static () => false;

    /// <summary>Returns the popups to show when this type is selected: the offer's popup, or those chosen by the event.</summary>
    public Func<SurfacingTriggerType, IReadOnlyList<PopupMenu>> Surface { get; init; } = _ => [Popups[0]];

    /// <summary>The popup that grants the reward, and whether a reward is waiting.</summary>
    public (PopupMenu Popup, Func<bool> IsWaiting) Reward { get; init; } = (PopupMenu.None, static () => false);

    /// <summary>Joins the current live event. Null for offers, which are only shown.</summary>
    public Action? Join { get; init; }
}

/// <summary>The table of all types of events and offers. To add one, add a row here.</summary>
public sealed partial class LiveEventKinds() : BaseService(autoInitialize: false)
{
    [Injected] private partial IStarterPackConfigProvider StarterPacks { get; }
    [Injected] private partial INoAdsConfigProvider NoAds { get; }
    [Injected] private partial IInfiniteLivesConfigProvider InfiniteLives { get; }
    [Injected] private partial IInfiniteLivesManager InfiniteLivesManager { get; }
    [Injected] private partial IStreakFusionConfigProvider StreakTable { get; }
    [Injected] private partial IStreakFusionSaveDataProvider StreakData { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial IStarTournamentConfigProvider TournamentTable { get; }
    [Injected] private partial IStarTournamentSaveDataProvider TournamentData { get; }
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial InterstitialAdsBlockerControl AdsBlocker { get; }

    public IReadOnlyList<LiveEventKind> All => field ??=
    [
        new(LiveEventType.StreakFusion, StreakTable, CanJoinStreak, PopupMenu.StreakFusionMain, PopupMenu.StreakFusionReward)
        {
            Feature = "streakFusion",
            HasGoal = true,
            IsUnderWay = () => StreakData.HasActiveStreak(out _) || StreakData.HasOutstandingReward(out _),
            Surface = Streaks.FindPopupsFor,
            Reward = (PopupMenu.StreakFusionReward, Streaks.HasOutstandingRewards),
            Join = Streaks.ActivateStreakFusion,
        },
        // The popups aren't listed here, because they get their data from the tournament.
        new(LiveEventType.StarTournament, TournamentTable, CanJoinTournament)
        {
            Feature = "starTournament",
            HasGoal = true,
            Surface = _ => Tournaments.FindPopupsToSurface(),
            Reward = (PopupMenu.StarTournamentReward, Tournaments.HasOutstandingRewards),
            Join = Tournaments.ActivateStarTournament,
        },
        new(LiveEventType.StarterPack, StarterPacks, CanBuyStarterPack, PopupMenu.StarterPack) { CostsMoney = true },
        new(LiveEventType.InfiniteLives, InfiniteLives, CanGetInfiniteLives, PopupMenu.InfiniteLives),
        new(LiveEventType.NoAds, NoAds, CanBuyAdBlock, PopupMenu.NoAds) { CostsMoney = true },
    ];

    public LiveEventKind? Find(LiveEventType type) => All.FirstOrDefault(kind => kind.Type == type);

    protected override Task OnInitialize() => Task.WhenAll(
        StarterPacks.Initialize(), NoAds.Initialize(), InfiniteLives.Initialize(), TournamentTable.Initialize(), StreakTable.Initialize(),
        SaveGameManager.Initialize(), Payments.Initialize());

    private bool CanJoinStreak(ILiveEventVariantData variant) => StreakData.IsStreakFusionAvailable();

    /// <summary>Whether the player can enter this run of the tournament. They can't enter it twice, even if their clock was ahead the first time.</summary>
    private bool CanJoinTournament(ILiveEventVariantData variant)
    {
        if (TournamentData.HasActiveTournament(out _)) return false;
        var end = Scheduling.GetEnd(variant.VariantID);
        return !TournamentData.Finished.Any(past => past.VariantId == variant.VariantID && past.EndTime == end);
    }

    private bool CanGetInfiniteLives(ILiveEventVariantData variant) => InfiniteLivesManager.CanShowOffer();

    /// <summary>Whether the player has seen an interstitial advert, and could still see others.</summary>
    private bool CanBuyAdBlock(ILiveEventVariantData variant) =>
        SaveGameManager.InterstitialNoAdsData.WatchedFirstInterstitial && !AdsBlocker.AreAdvertsBlocked;

    private bool CanBuyStarterPack(ILiveEventVariantData variant) =>
        Payments.GetTransactionCountFromProductSubtype(ProductType.StarterPackOffer, variant.VariantID) < variant.FulfillLimit;
}
