namespace Varnolo.LiveOps.Schedule;

/// <summary>Second names for the rules of the schedule, and parts of the weekly rule.</summary>
internal static class ScheduleRuleNames
{
    extension(IScheduleStrategyMethod rule)
    {
        /// <summary>Whether the rule lets the event run at this time. If so, also gets the end, or the default value if there is none.</summary>
        public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
        {
            var run = rule.FindRun(scheduledData, checkpointDateTime);
            endDateTime = run?.End ?? default;
            return run != null;
        }
    }

    extension(WeeklyRecurrenceMethod rule)
    {
        /// <summary>Returns when the run that would be in progress at this time has started. Before the entry's dates, that is its first day.</summary>
        public DateTime FindCurrentStartTime(LiveEventsSchedulingData scheduledData, DateTime checkpoint)
        {
            if (scheduledData is not { SpecificDate: { } dates, WeeklyRecurrence: { } week }) return default;
            var hasHours = week.StartHour != null || week.EndHour != null;
            var isTooEarly = !hasHours && checkpoint < dates.StartDateTime;
            return WeeklyRecurrenceMethod.FindStart(dates, week, isTooEarly ? dates.StartDateTime : checkpoint);
        }

        public static bool IsDaysOfWeekValid(DateTime start, DateTime? end, DateTime checkpoint, IReadOnlyList<DayOfWeek> days) =>
            checkpoint >= start && !(checkpoint > end) && WeeklyRecurrenceMethod.HasDay(new WeeklyRecurrence { DaysOfWeek = [.. days] }, checkpoint);

        public static bool IsHourTimingValid(int? startHour, int? endHour, DateTime checkpoint) =>
            WeeklyRecurrenceMethod.RunsAtHourOf(checkpoint, new WeeklyRecurrence { StartHour = startHour, EndHour = endHour });

        /// <summary>Returns the first day of the week that contains the date.</summary>
        public static DateTime FindFirstDayOfThisWeekForDate(DateTime date, DayOfWeek firstDay) => date.AddDays(-((date.DayOfWeek - firstDay + 7) % 7));
    }
}

/// <summary>
/// Lets an event run again once enough time has passed since it was last shown. The run that this rule returns is the waiting time, which is already over.
/// </summary>
internal sealed class CoolDownMethod(ICoolDownTimerProvider displays) : IScheduleStrategyMethod
{
    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.CoolDownMinutes is not { } minutes || minutes < 1) return default(ScheduledRun);
        if (displays.FindLastDisplay(entry.VariantID) is not { } lastShown) return default(ScheduledRun);
        var isStillWaiting = (time - lastShown).TotalMinutes <= minutes;
        return isStillWaiting ? null : new ScheduledRun(lastShown, lastShown.AddMinutes(minutes));
    }
}
