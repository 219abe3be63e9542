using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Why a variant isn't shown, for testers.</summary>
public readonly record struct LiveEventDebugData(LiveEventType LiveEventType, string VariantID, string FailedScheduleReason);

public interface ISchedulingStrategySelector : IService
{
    /// <summary>Returns the events that are running now.</summary>
    List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData);

    /// <summary>Returns the default value if the entry isn't running.</summary>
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
    private readonly SpecificDateTimeMethod _dates = new();
    private readonly WeeklyRecurrenceMethod _weeks = new();
    private readonly YearlyRecurrenceMethod _years = new();
    private CoolDownMethod _coolDown = null!;
    private DurationMethod _duration = null!;

    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        _coolDown = new(CoolDownTimers);
        _duration = new(FirstDisplays);
    }

    public List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData)
    {
        var running = new List<LiveEventEndDate>();
        foreach (var entry in scheduledData)
            if (FindRefusal(entry, out var liveEvent) == null) running.Add(liveEvent);
        return running;
    }

    public LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData scheduledData)
    {
        FindRefusal(scheduledData, out var liveEvent);
        return liveEvent;
    }

    public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData scheduledData) => _coolDown.IsLiveEventScheduledAt(scheduledData, Now, out _);

    public List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
    [
        .. from entry in scheduledData
           let refusal = FindRefusal(entry, out _)
           where refusal != null
           select new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, $"Failed schedule due to: {refusal.GetType().Name}"),
    ];

    public List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [.. scheduledData.Where(entry => !IsLiveEventsNotOnCoolDown(entry))
            .Select(static entry => new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, "On cooldown"))];

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Returns the rule that prevents the entry from running now. If there is none, returns null and the current run.</summary>
    private IScheduleStrategyMethod? FindRefusal(LiveEventsSchedulingData entry, out LiveEventEndDate running)
    {
        running = default;
        var now = Now;
        var hasDuration = entry.DurationMinutes != null;
        // An event that was shown keeps its duration, even if its dates end in the meantime.
        var (checkpoint, start, end) = hasDuration && FirstDisplays.HasLiveEventEverDisplayed(entry.VariantID, out var shown)
            ? (shown, shown, default(DateTime))
            : (now, default, default);
        IScheduleStrategyMethod? ender = null;
        if (entry.SpecificDate != null)
        {
            if (Refuses(_dates)) return _dates;
            if (entry.WeeklyRecurrence != null && Refuses(_weeks)) return _weeks;
            if (entry.WeeklyRecurrence == null && entry.YearlyRecurrence != null && Refuses(_years)) return _years;
        }
        if (hasDuration)
        {
            if (!_duration.IsLiveEventScheduledAt(entry, now, out end)) return _duration;
        }
        // Weekly runs end an hour before the end of their last day.
        else if (ender != null && end < now) return ender;
        running = new(entry.ConvertLiveEventType(), entry.VariantID, end, start);
        return null;

        bool Refuses(IScheduleStrategyMethod method)
        {
            if (!method.IsLiveEventScheduledAt(entry, checkpoint, out var methodEnd)) return true;
            if (hasDuration || end != default && methodEnd >= end) return false;
            end = methodEnd;
            ender = methodEnd == default ? null : method;
            start = entry.WeeklyRecurrence != null ? _weeks.FindCurrentStartTime(entry, checkpoint)
                : entry.YearlyRecurrence != null ? default
                : entry.SpecificDate!.StartDateTime;
            return false;
        }
    }
}
