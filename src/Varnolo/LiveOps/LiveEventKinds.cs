using Varnolo.Config;
using Varnolo.Core.Services;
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

/// <summary>One kind of event or offer, as the schedule and the map see it.</summary>
/// <param name="Table">Its variants.</param>
/// <param name="IsOpen">Whether the player may take a variant now. One without a limit isn't asked about.</param>
/// <param name="Popups">Those that show the running variant.</param>
public sealed record LiveEventKind(LiveEventType Type, ILiveEventConfigProvider Table, Func<ILiveEventVariantData, bool> IsOpen, params PopupMenu[] Popups)
{
    /// <summary>The row of Features.json that switches it off; null for what is always on.</summary>
    public string? Feature { get; init; }

    /// <summary>What nobody can pay for is no offer.</summary>
    public bool CostsMoney { get; init; }

    /// <summary>Nobody is invited to what he can hardly reach any more.</summary>
    public bool HasGoal { get; init; }

    /// <summary>Who takes part needs no invitation, and it must not keep others away.</summary>
    public Func<bool> IsUnderWay { get; init; } = static () => false;

    /// <summary>What shows itself when this kind's turn has come: an offer's popup, or what the event says.</summary>
    public Func<SurfacingTriggerType, IReadOnlyList<PopupMenu>> Surface { get; init; } = _ => [Popups[0]];

    /// <summary>The popup that pays, and whether there is something to pay.</summary>
    public (PopupMenu Popup, Func<bool> IsWaiting) Reward { get; init; } = (PopupMenu.None, static () => false);

    /// <summary>Takes part in the current live event. Offers have none: they are shown.</summary>
    public Action? Join { get; init; }
}

/// <summary>All kinds of events and offers in one table. A new one is a row here.</summary>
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

    public IReadOnlyList<LiveEventKind> All => field ??=
    [
        new(LiveEventType.StreakFusion, StreakTable, _ => StreakData.IsStreakFusionAvailable(), PopupMenu.StreakFusionMain, PopupMenu.StreakFusionReward)
        {
            Feature = "streakFusion",
            HasGoal = true,
            IsUnderWay = () => StreakData.HasActiveStreak(out _) || StreakData.HasOutstandingReward(out _),
            Surface = Streaks.TryGetTournamentSurfacingPopups,
            Reward = (PopupMenu.StreakFusionReward, Streaks.HasOutstandingRewards),
            Join = Streaks.ActivateStreakFusion,
        },
        // Its popups ask the tournament itself.
        new(LiveEventType.StarTournament, TournamentTable, IsRaceOpen)
        {
            Feature = "starTournament",
            HasGoal = true,
            Surface = Tournaments.TryGetTournamentSurfacingPopups,
            Reward = (PopupMenu.StarTournamentReward, Tournaments.HasOutstandingRewards),
            Join = Tournaments.ActivateStarTournament,
        },
        new(LiveEventType.StarterPack, StarterPacks, IsStarterPackLeft, PopupMenu.StarterPack) { CostsMoney = true },
        new(LiveEventType.InfiniteLives, InfiniteLives, _ => InfiniteLivesManager.CanShowOffer(), PopupMenu.InfiniteLives),
        new(LiveEventType.NoAds, NoAds, _ => SaveGameManager.InterstitialNoAdsData is { WatchedFirstInterstitial: true, IsAdBlockActive: false }, PopupMenu.NoAds)
        {
            CostsMoney = true,
        },
    ];

    public LiveEventKind? Find(LiveEventType type) => All.FirstOrDefault(kind => kind.Type == type);

    protected override Task OnInitialize() => Task.WhenAll(
        StarterPacks.Initialize(), NoAds.Initialize(), InfiniteLives.Initialize(), TournamentTable.Initialize(), StreakTable.Initialize(),
        SaveGameManager.Initialize(), Payments.Initialize());

    /// <summary>Who has taken a race's prize while the clock was ahead does not run it again.</summary>
    private bool IsRaceOpen(ILiveEventVariantData variant) =>
        !TournamentData.HasActiveTournament(out _)
        && !TournamentData.HasFinished(variant.VariantID, Scheduling.GetLiveEventEndDateForVariant(variant.VariantID).EndDateTime);

    private bool IsStarterPackLeft(ILiveEventVariantData variant) =>
        Payments.GetTransactionCountFromProductSubtype(ProductType.StarterPackOffer, variant.VariantID) < variant.FulfillLimit;
}
