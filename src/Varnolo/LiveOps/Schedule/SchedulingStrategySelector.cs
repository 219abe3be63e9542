using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Why a variant isn't shown, for testers.</summary>
public readonly record struct LiveEventDebugData(LiveEventType LiveEventType, string VariantID, string FailedScheduleReason);

public interface ISchedulingStrategySelector : IService
{
    /// <summary>Returns the events that are running now.</summary>
    List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData);

    /// <summary>Returns the entry's current run, or the default value if it isn't running.</summary>
    LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData);

    bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData);

    /// <summary>Returns the entries that aren't running, each with the rule that prevents it.</summary>
    List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData);

    List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData);
}

/// <summary>Decides which rules apply to an entry in the schedule, and combines their results.</summary>
internal sealed partial class SchedulingStrategySelector(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISchedulingStrategySelector
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly SpecificDateTimeMethod _dateRule = new();
    private readonly WeeklyRecurrenceMethod _weeklyRule = new();
    private readonly YearlyRecurrenceMethod _yearlyRule = new();
    private CoolDownMethod _coolDownRule = null!;
    private DurationMethod _durationRule = null!;

    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        _coolDownRule = new(CoolDownTimers);
        _durationRule = new(FirstDisplays);
    }

    public List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [.. scheduledData.Select(Check).Where(static result => result.BlockingRule == null).Select(static result => result.Run)];

    public LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData) => Check(scheduledData).Run;

    public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData) => _coolDownRule.IsLiveEventScheduledAt(scheduledData, Now, out _);

    public List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
    [
        .. from entry in scheduledData
           let blockingRule = Check(entry).BlockingRule
           where blockingRule != null
           select new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, $"Failed schedule due to: {blockingRule.GetType().Name}"),
    ];

    public List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [.. scheduledData.Where(entry => !IsLiveEventsNotOnCoolDown(entry))
            .Select(static entry => new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, "On cooldown"))];

    protected override Task OnInitialize() => Task.CompletedTask;

    private static Result BlockedBy(IScheduleStrategyMethod rule) => new(rule, default);

    private static Result Running(LiveEventsSchedulingData entry, DateTime start, DateTime end) =>
        new(null, new(entry.ConvertLiveEventType(), entry.VariantID, end, start));

    /// <summary>Checks whether the entry is running now.</summary>
    private Result Check(LiveEventsSchedulingData entry)
    {
        var now = Now;
        if (entry.DurationMinutes != null) return CheckDuration(entry, now);
        var result = CheckDates(entry, now);
        // Only weekly runs can have ended here: they end at the start of their last hour, but their rule matches until the end of it.
        var hasEnded = result.Run.HasEnd && result.Run.EndDateTime < now;
        return hasEnded ? BlockedBy(_weeklyRule) : result;
    }

    /// <summary>Checks an entry that runs for a limited time from its first display. Before that, it has no start and no end.</summary>
    private Result CheckDuration(LiveEventsSchedulingData entry, DateTime now)
    {
        // Only the first display has to match the entry's dates. Once shown, an event runs for its full duration, even if its dates end earlier.
        var isShown = FirstDisplays.HasLiveEventEverDisplayed(entry.VariantID, out var firstShown);
        var dates = CheckDates(entry, isShown ? firstShown : now);
        if (dates.BlockingRule != null) return dates;
        return _durationRule.IsLiveEventScheduledAt(entry, now, out var end) ? Running(entry, firstShown, end) : BlockedBy(_durationRule);
    }

    /// <summary>Checks whether the entry's dates include this time. An entry without dates always runs.</summary>
    private Result CheckDates(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.SpecificDate is not { } dates) return Running(entry, default, default);
        if (!_dateRule.IsLiveEventScheduledAt(entry, time, out var end)) return BlockedBy(_dateRule);
        if (entry.WeeklyRecurrence != null)
        {
            if (!_weeklyRule.IsLiveEventScheduledAt(entry, time, out var endThisWeek)) return BlockedBy(_weeklyRule);
            var endsEarlier = end != default && end < endThisWeek;
            return Running(entry, _weeklyRule.FindCurrentStartTime(entry, time), endsEarlier ? end : endThisWeek);
        }
        if (entry.YearlyRecurrence != null && !_yearlyRule.IsLiveEventScheduledAt(entry, time, out _)) return BlockedBy(_yearlyRule);
        return Running(entry, dates.StartDateTime, end);
    }

    /// <summary>Whether an entry is running.</summary>
    /// <param name="BlockingRule">The rule that prevents the entry from running, or null if it is running.</param>
    /// <param name="Run">The entry's current run, or the default value if it isn't running.</param>
    private readonly record struct Result(IScheduleStrategyMethod? BlockingRule, LiveEventEndDate Run);
}
