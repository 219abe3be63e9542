/*
 * Keeps old names for offers, event schedules and streaks callable by adding them as extension
 * members that pass the call to the receiver. No state is kept here, so results come from the
 * receiver at the moment of the call. Where a current member returns one nullable value, the old
 * name splits it into a bool and out parameters. Callers must test the bool first, because the out
 * values are only fillers when it is false.
 */
using System.Diagnostics.CodeAnalysis;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(StarterPackService packs)
    {
        public bool TryGetStarterPackData(out StarterPackOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
        {
            // Runs Open on every call, so this is more than a lookup. If it returns null, the
            // caller gets a new empty offer, default prices and a null session.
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
            // Lives offers carry no prices, so only the offer and the session are unpacked.
            var opened = lives.Open();
            (offer, session) = opened ?? (new InfiniteLivesOfferData(), null!);
            return opened != null;
        }
        // Returns LastGranted as it stands; no elapsed time is subtracted here.
        public TimeSpan GetInfiniteLivesActiveDuration() => lives.LastGranted;
        public Task<bool> OnWatchAdPressed(InfiniteLivesOfferData offer) => lives.WatchAdvert(offer);
    }

    extension(IScheduleStrategyMethod rule)
    {
        internal bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
        {
            var run = rule.FindRun(scheduledData, checkpointDateTime);
            // Without a run this is DateTime.MinValue, which would compare as an end long past.
            endDateTime = run?.End ?? default;
            return run != null;
        }
    }

    extension(ActiveStreakFusion streak) { public bool IsStreakOnReserve => streak.IsAtStake; }

    extension(IStreakFusionSaveDataProvider data)
    {
        // The streak is read only if there is one, so having no streak gives false, just like an
        // unfinished streak.
        public bool IsStreakComplete() => data.HasActiveStreak(out var active) && active.IsComplete;
        public void StreakFusionExpired() => data.ArchiveIfExpired();
        // Grants the reward through GrantReward and returns the chests, so don't call it merely to
        // look.
        public IReadOnlyList<PaidChest> RewardCollected() => data.GrantReward();
        public void ReserveStreakFusion() => data.SetAtStake(true);
        public void ClearReserveStreakFusion() => data.SetAtStake(false);
        public void CheckIfPlayerShouldLoseStreak() => data.LoseStreakAtStake();
    }

    extension(IStreakStake streaks)
    {
        public void TryReserveStreakFusion(int level) => streaks.PutAtStake(level);
        public void ResetReserveStreakFusion() => streaks.ClearStake();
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
        // Fills both numbers through the overload with three out parameters and drops the end
        // time.
        public bool IsActive(out int goal, out int current) => streaks.IsActive(out goal, out current, out _);
        public bool IsActive(out int goal, out int current, out DateTime endDateTime)
        {
            // Read once, so that the numbers, the end time and the result all describe the same
            // streak.
            var active = streaks.Active;
            // A streak with goal 5 and count 3 gives 5, 3 and true; no streak gives 0, 0 and
            // false.
            goal = active?.StreakGoal ?? 0;
            current = active?.CurrentStreak ?? 0;
            endDateTime = active?.EndDateTime ?? default;
            return active != null;
        }
    }
}
