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

    public List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData)
    {
        var running = new List<LiveEventEndDate>();
        foreach (var entry in scheduledData)
            if (FindBlockingRule(entry, out var liveEvent) == null) running.Add(liveEvent);
        return running;
    }

    public LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData)
    {
        FindBlockingRule(scheduledData, out var liveEvent);
        return liveEvent;
    }

    public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData) => _coolDownRule.IsLiveEventScheduledAt(scheduledData, Now, out _);

    public List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
    [
        .. from entry in scheduledData
           let blockingRule = FindBlockingRule(entry, out _)
           where blockingRule != null
           select new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, $"Failed schedule due to: {blockingRule.GetType().Name}"),
    ];

    public List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [.. scheduledData.Where(entry => !IsLiveEventsNotOnCoolDown(entry))
            .Select(static entry => new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, "On cooldown"))];

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Returns the rule that prevents the entry from running now. If there is none, returns null and the current run.</summary>
    private IScheduleStrategyMethod? FindBlockingRule(LiveEventsSchedulingData entry, out LiveEventEndDate running)
    {
        running = default;
        var now = Now;
        var hasDuration = entry.DurationMinutes != null;
        // Once shown, an event runs for its full duration, even if its scheduled dates end earlier.
        var (checkpoint, start, end) = hasDuration && FirstDisplays.HasLiveEventEverDisplayed(entry.VariantID, out var firstShown)
            ? (firstShown, firstShown, default(DateTime))
            : (now, default, default);
        IScheduleStrategyMethod? endingRule = null;
        if (entry.SpecificDate != null)
        {
            if (Blocks(_dateRule)) return _dateRule;
            if (entry.WeeklyRecurrence != null && Blocks(_weeklyRule)) return _weeklyRule;
            if (entry.WeeklyRecurrence == null && entry.YearlyRecurrence != null && Blocks(_yearlyRule)) return _yearlyRule;
        }
        if (hasDuration)
        {
            if (!_durationRule.IsLiveEventScheduledAt(entry, now, out end)) return _durationRule;
        }
        // A weekly run ends at the start of its last hour, but its rule still matches until the end of that hour.
        else if (endingRule != null && end < now) return endingRule;
        running = new(entry.ConvertLiveEventType(), entry.VariantID, end, start);
        return null;

        bool Blocks(IScheduleStrategyMethod rule)
        {
            if (!rule.IsLiveEventScheduledAt(entry, checkpoint, out var ruleEnd)) return true;
            if (hasDuration || end != default && ruleEnd >= end) return false;
            end = ruleEnd;
            endingRule = ruleEnd == default ? null : rule;
            start = entry.WeeklyRecurrence != null ? _weeklyRule.FindCurrentStartTime(entry, checkpoint)
                : entry.YearlyRecurrence != null ? default
                : entry.SpecificDate!.StartDateTime;
            return false;
        }
    }
}
