using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Why a variant isn't shown, for testers.</summary>
public readonly record struct LiveEventDebugData(LiveEventType LiveEventType, string VariantID, string FailedScheduleReason);

/// <summary>Decides which entries in the schedule are running now.</summary>
public interface ISchedulingStrategySelector : IService
{
    /// <summary>Returns the events that are running now.</summary>
    List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData);

    /// <summary>Returns the entry's event, or the default value if it isn't running.</summary>
    LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData);

    /// <summary>Whether the event can be shown automatically, because enough time has passed since it was last shown.</summary>
    bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData);

    /// <summary>Returns the entries that aren't running, each with the rule that prevents it.</summary>
    List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData);

    List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData);
}

/// <summary>Decides which rules apply to an entry in the schedule, and combines their results.</summary>
internal sealed partial class SchedulingStrategySelector(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISchedulingStrategySelector
{
    /// <summary>Used as the start or end of an event that has none.</summary>
    internal static readonly DateTime Unlimited = default;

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
        [.. scheduledData.Select(Check).Where(static result => result.IsRunning).Select(static result => result.Event)];

    public LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData) => Check(scheduledData).Event;

    public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData) => !IsOnCoolDown(scheduledData);

    public List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
    [
        .. from entry in scheduledData
           let blockingRule = Check(entry).BlockingRule
           where blockingRule != null
           select new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, $"Failed schedule due to: {blockingRule.GetType().Name}"),
    ];

    public List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [.. scheduledData.Where(IsOnCoolDown)
            .Select(static entry => new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, "On cooldown"))];

    protected override Task OnInitialize() => Task.CompletedTask;

    private static Result BlockedBy(IScheduleStrategyMethod rule) => new(rule, Event: default);

    private static Result Running(LiveEventsSchedulingData entry, DateTime start, DateTime end) =>
        new(BlockingRule: null, new LiveEventEndDate(entry.ConvertLiveEventType(), entry.VariantID, EndDateTime: end, StartDateTime: start));

    private bool IsOnCoolDown(LiveEventsSchedulingData entry)
    {
        var canBeShownAgain = _coolDownRule.IsLiveEventScheduledAt(entry, Now, out _);
        return !canBeShownAgain;
    }

    /// <summary>Checks whether the entry is running now.</summary>
    private Result Check(LiveEventsSchedulingData entry)
    {
        var now = Now;
        if (entry.DurationMinutes != null) return CheckDuration(entry, now);
        var result = CheckDates(entry, now);
        // The weekly rule still matches for up to an hour after the end of a run.
        var hasEnded = result.Event.HasEnd && result.Event.EndDateTime < now;
        return hasEnded ? BlockedBy(_weeklyRule) : result;
    }

    /// <summary>Checks an entry that runs for a limited time, which begins when it's first shown.</summary>
    private Result CheckDuration(LiveEventsSchedulingData entry, DateTime now)
    {
        var wasShown = FirstDisplays.HasLiveEventEverDisplayed(entry.VariantID, out var firstShown);
        // Only the first display has to match the entry's dates. Once shown, an event runs for its full duration, even if its dates end earlier.
        var dates = CheckDates(entry, wasShown ? firstShown : now);
        if (!dates.IsRunning) return dates;
        if (!wasShown) return Running(entry, start: Unlimited, end: Unlimited);
        var isStillRunning = _durationRule.IsLiveEventScheduledAt(entry, now, out var end);
        return isStillRunning ? Running(entry, start: firstShown, end) : BlockedBy(_durationRule);
    }

    /// <summary>Checks whether the entry's dates include this time. An entry without dates always runs.</summary>
    private Result CheckDates(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.SpecificDate is not { } dates) return Running(entry, start: Unlimited, end: Unlimited);
        if (!_dateRule.IsLiveEventScheduledAt(entry, time, out var end)) return BlockedBy(_dateRule);
        if (entry.WeeklyRecurrence != null) return CheckWeek(entry, time, lastEnd: end);
        if (entry.YearlyRecurrence != null && !_yearlyRule.IsLiveEventScheduledAt(entry, time, out _)) return BlockedBy(_yearlyRule);
        return Running(entry, dates.StartDateTime, end);
    }

    /// <param name="lastEnd">When the entry's dates end, or <see cref="Unlimited"/>. The run in this week can't go on for longer.</param>
    private Result CheckWeek(LiveEventsSchedulingData entry, DateTime time, DateTime lastEnd)
    {
        if (!_weeklyRule.IsLiveEventScheduledAt(entry, time, out var endThisWeek)) return BlockedBy(_weeklyRule);
        var isCutShort = lastEnd != Unlimited && lastEnd < endThisWeek;
        var start = _weeklyRule.FindCurrentStartTime(entry, time);
        return Running(entry, start, end: isCutShort ? lastEnd : endThisWeek);
    }

    /// <summary>The event of an entry that is running, or the rule that prevents it from running.</summary>
    private readonly record struct Result(IScheduleStrategyMethod? BlockingRule, LiveEventEndDate Event)
    {
        public bool IsRunning => BlockingRule == null;
    }
}
