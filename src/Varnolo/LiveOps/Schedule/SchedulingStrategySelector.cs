using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Decides whether an entry in the schedule is running now.</summary>
public interface ISchedulingStrategySelector : IService
{
    /// <summary>Returns the entry's event, or null if it isn't running.</summary>
    LiveEventEndDate? FindEvent(LiveEventsSchedulingData entry);

    /// <summary>Returns the name of the rule that prevents the entry from running, or null if it's running.</summary>
    string? FindBlockingRule(LiveEventsSchedulingData entry);

    /// <summary>Whether the event was shown so recently that it can't be shown automatically again.</summary>
    bool IsOnCoolDown(LiveEventsSchedulingData entry);
}

/// <summary>Decides which rules apply to an entry in the schedule, and combines their results.</summary>
internal sealed partial class SchedulingStrategySelector(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISchedulingStrategySelector
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly SpecificDateTimeMethod _dateRule = new();
    private readonly WeeklyRecurrenceMethod _weeklyRule = new();
    private readonly YearlyRecurrenceMethod _yearlyRule = new();
    private DurationMethod _durationRule = null!;

    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => _durationRule = new(FirstDisplays);

    public LiveEventEndDate? FindEvent(LiveEventsSchedulingData entry)
    {
        var result = Check(entry);
        if (!result.IsRunning) return null;
        return new LiveEventEndDate(entry.ConvertLiveEventType(), entry.VariantID, EndDateTime: result.Run.End ?? default, StartDateTime: result.Run.Start);
    }

    public string? FindBlockingRule(LiveEventsSchedulingData entry) => Check(entry).BlockingRule?.GetType().Name;

    public bool IsOnCoolDown(LiveEventsSchedulingData entry)
    {
        if (entry.CoolDownMinutes is not { } minutes || minutes < 1) return false;
        return CoolDownTimers.FindLastDisplay(entry.VariantID) is { } lastShown && (Now - lastShown).TotalMinutes <= minutes;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Checks whether the entry is running now.</summary>
    private Result Check(LiveEventsSchedulingData entry)
    {
        var now = Now;
        if (entry.DurationMinutes != null) return CheckDuration(entry, now);
        var result = CheckDates(entry, now);
        // The weekly rule still matches for up to an hour after the end of a run.
        var hasEnded = result.IsRunning && result.Run.End < now;
        return hasEnded ? Result.BlockedBy(_weeklyRule) : result;
    }

    /// <summary>Checks an entry that runs for a limited time, which begins when it's first shown.</summary>
    private Result CheckDuration(LiveEventsSchedulingData entry, DateTime now)
    {
        // Only the first display has to match the entry's dates. Once shown, an event runs for its full duration, even if its dates end earlier.
        var dates = CheckDates(entry, time: FirstDisplays.FindFirstDisplay(entry.VariantID) ?? now);
        return dates.IsRunning ? Apply(_durationRule, entry, now) : dates;
    }

    /// <summary>Checks whether the entry's dates include this time. An entry without dates always runs.</summary>
    private Result CheckDates(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.SpecificDate == null) return Result.Running(ScheduledRun.Unlimited);
        var dates = Apply(_dateRule, entry, time);
        if (!dates.IsRunning) return dates;
        if (entry.WeeklyRecurrence != null) return Apply(_weeklyRule, entry, time).EndBy(dates.Run.End);
        return entry.YearlyRecurrence == null ? dates : Apply(_yearlyRule, entry, time);
    }

    private static Result Apply(IScheduleStrategyMethod rule, LiveEventsSchedulingData entry, DateTime time) =>
        rule.FindRun(entry, time) is { } run ? Result.Running(run) : Result.BlockedBy(rule);

    /// <summary>The run that is in progress, or the rule that prevents the entry from running.</summary>
    private readonly record struct Result(IScheduleStrategyMethod? BlockingRule, ScheduledRun Run)
    {
        public bool IsRunning => BlockingRule == null;

        public static Result Running(ScheduledRun run) => new(BlockingRule: null, run);

        public static Result BlockedBy(IScheduleStrategyMethod rule) => new(rule, Run: default);

        /// <summary>Ends the run at this time if it would go on for longer. Null sets no limit.</summary>
        public Result EndBy(DateTime? time)
        {
            var isTooLong = Run.End > time;
            return isTooLong ? Running(Run with { End = time }) : this;
        }
    }
}
