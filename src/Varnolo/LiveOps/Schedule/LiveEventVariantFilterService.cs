using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;

namespace Varnolo.LiveOps.Schedule;

public interface ILiveEventVariantFilterService : IService
{
    /// <summary>Keeps the variants that are for the player's next level.</summary>
    List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents);

    /// <summary>Keeps the variants that the player may still take.</summary>
    List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents);

    bool GetHighestPriorityForVariantType(LiveEventType liveEventType, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best);

    /// <summary>All variants, and why some are not for the player.</summary>
    void GetVariantDebugData(out List<ILiveEventVariantData> all, out List<ILiveEventVariantData> eligible, out List<LiveEventDebugData> nonEligible);
}

/// <summary>Knows which variants are for this player.</summary>
internal sealed partial class LiveEventVariantFilterService() : BaseService(autoInitialize: false), ILiveEventVariantFilterService
{
    [Injected] private partial IStarterPackConfigProvider StarterPacks { get; }
    [Injected] private partial INoAdsConfigProvider NoAds { get; }
    [Injected] private partial IInfiniteLivesConfigProvider InfiniteLives { get; }
    [Injected] private partial IStarTournamentConfigProvider StarTournaments { get; }
    [Injected] private partial IStreakFusionConfigProvider Streaks { get; }
    [Injected] private partial IInfiniteLivesManager InfiniteLivesManager { get; }
    [Injected] private partial IStarTournamentSaveDataProvider TournamentData { get; }
    [Injected] private partial IStreakFusionSaveDataProvider StreakData { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    public List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents) =>
        Keep(liveEvents, static (filter, _, variant) => filter.IsVariantInLevelRange(variant));

    public List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents) =>
        Keep(liveEvents, static (filter, type, variant) => filter.IsBelowFulFillLimit(type, variant));

    public bool GetHighestPriorityForVariantType(LiveEventType liveEventType, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best)
    {
        best = default;
        if (GetProvider(liveEventType) is not { } provider || liveEvents.Count == 0) return false;
        best = liveEvents.MinBy(liveEvent => Find(provider, liveEvent).Priority) with { LiveEventType = liveEventType };
        return true;
    }

    public void GetVariantDebugData(out List<ILiveEventVariantData> all, out List<ILiveEventVariantData> eligible, out List<LiveEventDebugData> nonEligible)
    {
        all = [];
        eligible = [];
        nonEligible = [];
        foreach (var type in Enum.GetValues<LiveEventType>())
        foreach (var variant in GetProvider(type)?.GetAllVariantData() ?? [])
        {
            all.Add(variant);
            if (!IsVariantInLevelRange(variant)) nonEligible.Add(new(type, variant.VariantID, "Not In Level Range"));
            else if (!IsBelowFulFillLimit(type, variant)) nonEligible.Add(new(type, variant.VariantID, "Has been purchased or completed"));
            else eligible.Add(variant);
        }
    }

    protected override Task OnInitialize() => Task.WhenAll(
        StarterPacks.Initialize(), NoAds.Initialize(), InfiniteLives.Initialize(), StarTournaments.Initialize(), Streaks.Initialize(),
        SaveGameManager.Initialize(), Payments.Initialize());

    private static ILiveEventVariantData Find(ILiveEventConfigProvider provider, LiveEventEndDate liveEvent)
    {
        provider.GetVariantData(liveEvent.VariantID, out var variant);
        return variant;
    }

    private List<LiveEventEndDate> Keep(
        IReadOnlyList<LiveEventEndDate> liveEvents, Func<LiveEventVariantFilterService, LiveEventType, ILiveEventVariantData, bool> passes) =>
        [.. liveEvents.Where(liveEvent => GetProvider(liveEvent.LiveEventType) is { } provider
            && passes(this, liveEvent.LiveEventType, Find(provider, liveEvent)))];

    private ILiveEventConfigProvider? GetProvider(LiveEventType type) => type switch
    {
        LiveEventType.StarterPack => StarterPacks,
        LiveEventType.NoAds => NoAds,
        LiveEventType.InfiniteLives => InfiniteLives,
        LiveEventType.StarTournament => StarTournaments,
        LiveEventType.StreakFusion => Streaks,
        _ => null,
    };

    private bool IsVariantInLevelRange(ILiveEventVariantData variant) => variant.MinLevel <= PlayerState.NextLevel && PlayerState.NextLevel <= variant.MaxLevel;

    private bool IsBelowFulFillLimit(LiveEventType type, ILiveEventVariantData variant)
    {
        // What nobody can pay for is no offer.
        if (type is LiveEventType.StarterPack or LiveEventType.NoAds && !Purchases.SellsForMoney) return false;
        return variant.FulfillLimit < 1 || type switch
        {
            LiveEventType.StarterPack => Payments.GetTransactionCountFromProductSubtype(ProductType.StarterPackOffer, variant.VariantID) < variant.FulfillLimit,
            LiveEventType.NoAds => SaveGameManager.InterstitialNoAdsData is { WatchedFirstInterstitial: true, IsAdBlockActive: false },
            LiveEventType.InfiniteLives => InfiniteLivesManager.CanShowOffer(),
            LiveEventType.StarTournament => !TournamentData.HasActiveTournament(out _),
            LiveEventType.StreakFusion => StreakData.IsStreakFusionAvailable(),
            _ => false,
        };
    }
}
