using System.Diagnostics.CodeAnalysis;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(StarterPackService packs)
    {
        public bool TryGetStarterPackData(out StarterPackOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
        {
            var opened = packs.Open();
            (offer, prices, session) = opened ?? (new StarterPackOfferData(), default, null!);
            return opened != null;
        }
        public Task<bool> OnBuy(StarterPackOfferData offer) => packs.Buy(offer);
    }

    extension(NoAdsService noAds)
    {
        public bool TryGetNoAdsData(out NoAdsOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
        {
            var opened = noAds.Open();
            (offer, prices, session) = opened ?? (new NoAdsOfferData(), default, null!);
            return opened != null;
        }
        public Task<bool> OnBuy(NoAdsOfferData offer) => noAds.Buy(offer);
    }

    extension(InfiniteLivesService lives)
    {
        public bool TryGetInfiniteLivesData(out InfiniteLivesOfferData offer, [NotNullWhen(true)] out OfferSession? session)
        {
            var opened = lives.Open();
            (offer, session) = opened ?? (new InfiniteLivesOfferData(), null!);
            return opened != null;
        }
        public TimeSpan GetInfiniteLivesActiveDuration() => lives.LastGranted;
        public Task<bool> OnWatchAdPressed(InfiniteLivesOfferData offer) => lives.WatchAdvert(offer);
    }

    extension(ILiveOpsService liveOps)
    {
        public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate liveEvent) =>
            IsFound(liveOps.FindEventToShow(trigger), out liveEvent);
        public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent) =>
            IsFound(liveOps.FindRunningEvent(type), out liveEvent);
    }

    extension(ISurfaceConditionsService conditions)
    {
        public List<LiveEventType> CheckForLiveEventAtTrigger(SurfacingTriggerType trigger) => conditions.FindTypesToShow(trigger);
        public LiveEventEndDate CompareFeaturePriorities(IReadOnlyList<LiveEventEndDate> events) => conditions.FindMostImportant(events) ?? default;
        public bool IsValidTriggerForLiveEvent(SurfacingTriggerType trigger, LiveEventType type) => conditions.HasTrigger(type, trigger);
    }

    extension(ILiveEventVariantFilterService variants)
    {
        public List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents) =>
            [.. liveEvents.Where(variants.IsForPlayersLevel)];
        public List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents) =>
            [.. liveEvents.Where(variants.CanJoinOrBuy)];
        public bool GetHighestPriorityForVariantType(LiveEventType type, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best)
        {
            var isKnown = variants.GetPriority(new LiveEventEndDate { LiveEventType = type }) != null;
            best = isKnown ? liveEvents.OrderBy(variants.GetPriority).FirstOrDefault() : default;
            return isKnown && liveEvents.Count > 0;
        }
    }

    extension(ISchedulingService schedule)
    {
        public List<LiveEventEndDate> GetScheduledLiveEventsForType(LiveEventType type) => schedule.GetScheduledLiveEvents([type]);
        public LiveEventEndDate GetLiveEventEndDateForVariant(string variantID) =>
            schedule.GetScheduledLiveEvents(Enum.GetValues<LiveEventType>()).Find(liveEvent => liveEvent.VariantID == variantID);
        public List<string> GetLiveEventsNotOnCoolDown(IReadOnlyCollection<string> variantIDs) =>
            [.. variantIDs.Where(variantID => !schedule.IsOnCoolDown(variantID))];
    }

    extension(ISchedulingStrategySelector selector) { public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData entry) => !selector.IsOnCoolDown(entry); }

    extension(ICoolDownTimerProvider displays)
    {
        public bool HasLiveEventLastDisplayedDateTime(string variantID, out DateTime lastDisplayed) =>
            IsFound(displays.FindLastDisplay(variantID), out lastDisplayed);
        public bool HasLiveEventLastDisplayedDateTime(LiveEventType type, out DateTime lastDisplayed) =>
            IsFound(displays.FindLastDisplay(type), out lastDisplayed);
    }

    extension(ILiveEventDataProvider displays)
    {
        public bool HasLiveEventEverDisplayed(string? variantID, out DateTime firstDisplayTime) =>
            IsFound(displays.FindFirstDisplay(variantID), out firstDisplayTime);
    }

    extension(IScheduleStrategyMethod rule)
    {
        public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
        {
            var run = rule.FindRun(scheduledData, checkpointDateTime);
            endDateTime = run?.End ?? default;
            return run != null;
        }
    }

    extension(ActiveStreakFusion streak) { public bool IsStreakOnReserve => streak.IsAtStake; }

    extension(IStreakFusionSaveDataProvider data)
    {
        public bool IsStreakComplete() => data.HasActiveStreak(out var active) && active.IsComplete;
        public void StreakFusionExpired() => data.ArchiveIfExpired();
        public IReadOnlyList<PaidChest> RewardCollected() => data.GrantReward();
        public void ReserveStreakFusion() => data.SetAtStake(true);
        public void ClearReserveStreakFusion() => data.SetAtStake(false);
        public void CheckIfPlayerShouldLoseStreak() => data.LoseStreakAtStake();
    }

    extension(IStreakFusionService streaks)
    {
        public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) => streaks.FindPopupsFor(trigger);
        public IReadOnlyList<PopupMenu> TryGetStreakFusionAccessPointPopups() => streaks.CountTapAndFindPopups();
        public bool TryGetCurrentOfferData(out StreakFusionOfferData offer, out DateTime endDateTime)
        {
            var found = streaks.FindOffer();
            (offer, endDateTime) = found ?? (new StreakFusionOfferData(), default);
            return found != null;
        }
        public bool IsActive() => streaks.Active != null;
        public bool IsActive(out int goal, out int current) => streaks.IsActive(out goal, out current, out _);
        public bool IsActive(out int goal, out int current, out DateTime endDateTime)
        {
            var active = streaks.Active;
            goal = active?.StreakGoal ?? 0;
            current = active?.CurrentStreak ?? 0;
            endDateTime = active?.EndDateTime ?? default;
            return active != null;
        }
    }

    extension(IStarTournamentSaveDataProvider data) { public IReadOnlyList<PaidChest> CollectedOutStandingReward() => data.GrantReward(); }

    extension(IStarTournamentService tournaments)
    {
        public IReadOnlyList<PaidChest> CollectedOutStandingReward() => tournaments.GrantReward();
        public bool TryGetCurrentStarTournamentData(out StarTournamentOfferData offer, out DateTime endDateTime)
        {
            var found = tournaments.FindOffer();
            (offer, endDateTime) = found ?? (new StarTournamentOfferData(), default);
            return found != null;
        }
        public bool TryGetTimeTillCompletion(out TimeSpan time) => IsFound(tournaments.GetTimeUntilResult(), out time, TimeSpan.MaxValue);
        public bool TryGetTimeTillEndingRange(out TimeSpan time) => IsFound(tournaments.GetTimeUntilEndingSoon(), out time, TimeSpan.MaxValue);
        public bool DoesPlayerRankChangeInFuture(out TimeSpan time) => IsFound(tournaments.GetTimeUntilOvertaken(), out time, TimeSpan.MaxValue);
        public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) => tournaments.FindPopupsFor(trigger);
        public IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups() => tournaments.FindPopupsForTap();
        public bool HasPlayerEnteredTournament() => tournaments.HasJustEntered;
    }

    private static bool IsFound<T>(T? found, out T value, T missing = default) where T : struct
    {
        value = found ?? missing;
        return found != null;
    }
}
