namespace Varnolo.LiveOps.Schedule;

/// <summary>One of the rules that decide whether an entry in the schedule is running.</summary>
internal interface IScheduleStrategyMethod
{
    /// <summary>Whether this rule lets the event run at the given time.</summary>
    /// <param name="endDateTime">If the event runs: when the rule will end it, or <see cref="SchedulingStrategySelector.Unlimited"/> if it won't.</param>
    bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime);
}

/// <summary>Lets an event run between two dates, both inclusive. Without an end date, it never ends.</summary>
internal sealed class SpecificDateTimeMethod : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = SchedulingStrategySelector.Unlimited;
        if (scheduledData.SpecificDate is not { } dates) return false;
        if (checkpointDateTime < dates.StartDateTime || checkpointDateTime > dates.EndDateTime) return false;
        endDateTime = dates.EndDateTime ?? SchedulingStrategySelector.Unlimited;
        return true;
    }
}

/// <summary>Lets an event run on certain weekdays and hours, between two dates. Consecutive days form a single run.</summary>
internal sealed class WeeklyRecurrenceMethod : IScheduleStrategyMethod
{
    private const int DaysOfAWeek = 7, LastHour = 23, MaxWeeks = 100;

    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = SchedulingStrategySelector.Unlimited;
        if (scheduledData is not { SpecificDate: { } dates, WeeklyRecurrence: { } week }) return false;
        var runsOnThisDay = IsDaysOfWeekValid(dates.StartDateTime, dates.EndDateTime, checkpointDateTime, week.DaysOfWeek);
        if (!runsOnThisDay) return false;
        var runsInThisWeek = IsFrequencyRangeValid(SanitizeFrequency(week.Frequency), dates.StartDateTime, week.DaysOfWeek, checkpointDateTime);
        if (!runsInThisWeek) return false;
        var runsAtThisHour = IsHourTimingValid(week.StartHour, week.EndHour, checkpointDateTime);
        if (!runsAtThisHour) return false;
        endDateTime = CalculateNextEndDateTime(dates, week, checkpointDateTime);
        return true;
    }

    /// <summary>Returns when the run that is in progress at this time has started.</summary>
    public DateTime FindCurrentStartTime(LiveEventsSchedulingData scheduledData, DateTime checkpoint)
    {
        if (scheduledData is not { SpecificDate.StartDateTime: var start, WeeklyRecurrence: { } week }) return default;
        var hasHours = week.StartHour != null || week.EndHour != null;
        if (hasHours) return checkpoint.Date.AddHours(LimitHour(week.StartHour ?? 0));
        var runsAllTheTime = IsFullWeek(week.DaysOfWeek) && week.Frequency == 1;
        return runsAllTheTime ? start : FindFirstDayOfRun(start, week, checkpoint);
    }

    /// <summary>Whether the event runs on the day of the checkpoint.</summary>
    public static bool IsDaysOfWeekValid(DateTime start, DateTime? end, DateTime checkpoint, IReadOnlyList<DayOfWeek> days) =>
        // Don't use "checkpoint <= end", because it's false if there is no end.
        checkpoint >= start && !(checkpoint > end) && HasDay(days, checkpoint);

    /// <summary>Whether the event runs at the hour of the checkpoint. Hours that span midnight aren't supported: the event then runs all day.</summary>
    public static bool IsHourTimingValid(int? startHour, int? endHour, DateTime checkpoint)
    {
        var first = LimitHour(startHour ?? 0);
        var last = LimitHour(endHour ?? LastHour);
        var spansMidnight = first > last;
        return spansMidnight || (first <= checkpoint.Hour && checkpoint.Hour <= last);
    }

    /// <summary>Returns the first day of the week that contains the date.</summary>
    public static DateTime FindFirstDayOfThisWeekForDate(DateTime date, DayOfWeek firstDay) =>
        date.AddDays(-((date.DayOfWeek - firstDay + DaysOfAWeek) % DaysOfAWeek));

    private static int SanitizeFrequency(int frequency) => Math.Clamp(frequency, 1, MaxWeeks);

    private static bool SkipsWeeks(WeeklyRecurrence week) => week.Frequency > 1;

    private static int LimitHour(int hour) => Math.Clamp(hour, 0, LastHour);

    private static bool HasDay(IReadOnlyList<DayOfWeek> days, DateTime date) => days.Count == 0 || days.Contains(date.DayOfWeek);

    private static bool IsFullWeek(IReadOnlyList<DayOfWeek> days) => days.Count == 0 || days.Distinct().Count() == DaysOfAWeek;

    /// <summary>Whether the event runs in this week, if it only does so every few weeks. The first week is the one of its first day.</summary>
    private static bool IsFrequencyRangeValid(int frequency, DateTime start, IReadOnlyList<DayOfWeek> days, DateTime checkpoint)
    {
        var runsEveryWeek = frequency == 1;
        if (runsEveryWeek) return true;
        var thisMonday = FindFirstDayOfThisWeekForDate(checkpoint.Date, DayOfWeek.Monday);
        var weeksSinceFirst = (thisMonday - FindMondayOfFirstWeek(start.Date, days)).Days / DaysOfAWeek;
        return weeksSinceFirst % frequency == 0;
    }

    /// <summary>Returns the Monday of the first week in which the entry runs: the start's own week if it has a valid day left, otherwise the next.</summary>
    private static DateTime FindMondayOfFirstWeek(DateTime startDate, IReadOnlyList<DayOfWeek> days)
    {
        var monday = FindFirstDayOfThisWeekForDate(startDate, DayOfWeek.Monday);
        var nextMonday = monday.AddDays(DaysOfAWeek);
        for (var day = startDate; day < nextMonday; day = day.AddDays(1))
            if (HasDay(days, day)) return monday;
        return nextMonday;
    }

    /// <summary>Returns the first of the consecutive days on which the event runs.</summary>
    private static DateTime FindFirstDayOfRun(DateTime start, WeeklyRecurrence week, DateTime checkpoint)
    {
        if (checkpoint <= start) return start.Date;
        var skipsWeeks = SkipsWeeks(week);
        var runsEveryDay = IsFullWeek(week.DaysOfWeek) && !skipsWeeks;
        if (runsEveryDay)
        {
            // The event has run every day since its start. Valid entries don't get here, only those with an interval of 0 weeks or less.
            var fullDaysSinceStart = Math.Floor((checkpoint - start).TotalDays);
            return checkpoint.AddDays(-fullDaysSinceStart).Date;
        }
        var day = checkpoint;
        while (!IsFirstDay(day)) day = day.AddDays(-1);
        return day.Date;

        bool IsFirstDay(DateTime day)
        {
            if (skipsWeeks && day.DayOfWeek == DayOfWeek.Monday) return true;
            var previousDay = day.AddDays(-1);
            return previousDay < start || !HasDay(week.DaysOfWeek, previousDay);
        }
    }

    /// <summary>Returns the hour at which the event ends each day. Hours that span midnight aren't supported: the event then runs all day.</summary>
    private static int FindLastHourOfDay(int startHour, int endHour)
    {
        var spansMidnight = LimitHour(startHour) > LimitHour(endHour);
        return spansMidnight ? LastHour : LimitHour(endHour);
    }

    /// <summary>
    /// Returns when the run ends: today at its end hour or, if it has none, on its last day at 23:00. An event that runs all the time ends with its dates, if
    /// they have an end.
    /// </summary>
    private static DateTime CalculateNextEndDateTime(SpecificDate dates, WeeklyRecurrence week, DateTime checkpoint)
    {
        if (week.EndHour is { } endHour) return checkpoint.Date.AddHours(FindLastHourOfDay(week.StartHour ?? 0, endHour));
        var skipsWeeks = SkipsWeeks(week);
        var runsAllTheTime = IsFullWeek(week.DaysOfWeek) && !skipsWeeks;
        if (runsAllTheTime) return dates.EndDateTime ?? SchedulingStrategySelector.Unlimited;
        var day = checkpoint;
        while (!IsLastDay(day)) day = day.AddDays(1);
        return day.Date.AddHours(LastHour);

        bool IsLastDay(DateTime day)
        {
            if (skipsWeeks && day.DayOfWeek == DayOfWeek.Sunday) return true;
            var nextDay = day.AddDays(1);
            return nextDay > dates.EndDateTime || !HasDay(week.DaysOfWeek, nextDay);
        }
    }
}

/// <summary>Never lets an event run: yearly dates aren't supported yet, and without this rule, an event that needs them would run every day.</summary>
internal sealed class YearlyRecurrenceMethod : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = SchedulingStrategySelector.Unlimited;
        return false;
    }
}

/// <summary>
/// Lets an event run again once enough time has passed since it was last shown. This rule never ends an event: the end that it returns is only the end of the
/// waiting time, and isn't used.
/// </summary>
internal sealed class CoolDownMethod(ICoolDownTimerProvider displays) : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = SchedulingStrategySelector.Unlimited;
        if (scheduledData.CoolDownMinutes is not { } minutes || minutes < 1) return true;
        if (!displays.HasLiveEventLastDisplayedDateTime(scheduledData.VariantID, out var lastShown)) return true;
        var isStillWaiting = (checkpointDateTime - lastShown).TotalMinutes <= minutes;
        if (isStillWaiting) return false;
        endDateTime = lastShown.AddMinutes(minutes);
        return true;
    }
}

/// <summary>Lets an event run for a limited time after it was first shown.</summary>
internal sealed class DurationMethod(ILiveEventDataProvider displays) : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = SchedulingStrategySelector.Unlimited;
        if (scheduledData.DurationMinutes is not { } minutes || minutes < 0) return true;
        if (!displays.HasLiveEventEverDisplayed(scheduledData.VariantID, out var firstShown)) return true;
        if ((checkpointDateTime - firstShown).TotalMinutes > minutes) return false;
        endDateTime = firstShown.AddMinutes(minutes);
        return true;
    }
}
