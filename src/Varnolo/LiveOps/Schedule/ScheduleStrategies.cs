namespace Varnolo.LiveOps.Schedule;

/// <summary>One of the rules that decide whether an entry in the schedule is running.</summary>
internal interface IScheduleStrategyMethod
{
    /// <param name="endDateTime">The default value if the rule sets no end.</param>
    bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime);
}

/// <summary>Lets an event run between two dates, both inclusive. Without an end date, it never ends.</summary>
internal sealed class SpecificDateTimeMethod : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = default;
        if (scheduledData.SpecificDate is not { } dates || checkpointDateTime < dates.StartDateTime || checkpointDateTime > dates.EndDateTime) return false;
        endDateTime = dates.EndDateTime ?? default;
        return true;
    }
}

/// <summary>Lets an event run on certain weekdays and hours, between two dates. Consecutive days form a single run.</summary>
internal sealed class WeeklyRecurrenceMethod : IScheduleStrategyMethod
{
    private const int DaysOfAWeek = 7, LastHour = 23, MaxWeeks = 100;

    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = default;
        if (scheduledData is not { SpecificDate: { } dates, WeeklyRecurrence: { } week }
            || !IsDaysOfWeekValid(dates.StartDateTime, dates.EndDateTime, checkpointDateTime, week.DaysOfWeek)
            || !IsFrequencyRangeValid(SanitizeFrequency(week.Frequency), dates.StartDateTime, week.DaysOfWeek, checkpointDateTime)
            || !IsHourTimingValid(week.StartHour, week.EndHour, checkpointDateTime)) return false;
        endDateTime = CalculateNextEndDateTime(dates, week, checkpointDateTime);
        return true;
    }

    /// <summary>The start of the run that is in progress at this time.</summary>
    public DateTime FindCurrentStartTime(LiveEventsSchedulingData scheduledData, DateTime checkpoint)
    {
        if (scheduledData is not { SpecificDate.StartDateTime: var start, WeeklyRecurrence: { } week }) return default;
        if (week.StartHour != null || week.EndHour != null) return checkpoint.Date.AddHours(LimitHour(week.StartHour ?? 0));
        if (IsFullWeek(week.DaysOfWeek) && week.Frequency == 1) return start;
        // A frequency below 1 also means every week. Returns the start date, or the day after if the checkpoint is at an earlier time of day than the start.
        if (IsFullWeek(week.DaysOfWeek) && week.Frequency < 1)
            return checkpoint <= start ? start.Date : checkpoint.AddDays(-Math.Floor((checkpoint - start).TotalDays)).Date;
        var day = checkpoint;
        while (day > start
                && !(week.Frequency > 1 && day.DayOfWeek == DayOfWeek.Monday)
                && HasDay(week.DaysOfWeek, day.AddDays(-1))
                && day.AddDays(-1) >= start)
            day = day.AddDays(-1);
        return (day <= start ? start : day).Date;
    }

    public static bool IsDaysOfWeekValid(DateTime start, DateTime? end, DateTime checkpoint, IReadOnlyList<DayOfWeek> days) =>
        // Don't use "checkpoint <= end", because it's false if there is no end.
        checkpoint >= start && !(checkpoint > end) && HasDay(days, checkpoint);

    public static bool IsHourTimingValid(int? startHour, int? endHour, DateTime checkpoint)
    {
        if (startHour == null && endHour == null) return true;
        var first = LimitHour(startHour ?? 0);
        var last = LimitHour(endHour ?? LastHour);
        // If the hours span midnight, they're ignored.
        return first > last || first <= checkpoint.Hour && checkpoint.Hour <= last;
    }

    public static DateTime FindFirstDayOfThisWeekForDate(DateTime date, DayOfWeek firstDay) =>
        date.AddDays(-((date.DayOfWeek - firstDay + DaysOfAWeek) % DaysOfAWeek));

    private static int SanitizeFrequency(int frequency) => Math.Clamp(frequency, 1, MaxWeeks);

    private static int LimitHour(int hour) => Math.Clamp(hour, 0, LastHour);

    private static bool HasDay(IReadOnlyList<DayOfWeek> days, DateTime date) => days.Count == 0 || days.Contains(date.DayOfWeek);

    private static bool IsFullWeek(IReadOnlyList<DayOfWeek> days) => days.Count == 0 || days.Distinct().Count() == DaysOfAWeek;

    /// <summary>Whether the entry runs in this week. Weeks are counted from the first one that includes a valid day.</summary>
    private static bool IsFrequencyRangeValid(int frequency, DateTime start, IReadOnlyList<DayOfWeek> days, DateTime checkpoint)
    {
        if (frequency == 1) return true;
        var monday = FindFirstDayOfThisWeekForDate(start.Date, DayOfWeek.Monday);
        var daysLeftInWeek = DaysOfAWeek - (start.Date - monday).Days;
        if (!Enumerable.Range(0, daysLeftInWeek).Any(day => HasDay(days, start.AddDays(day)))) monday = monday.AddDays(DaysOfAWeek);
        return (FindFirstDayOfThisWeekForDate(checkpoint.Date, DayOfWeek.Monday) - monday).Days / DaysOfAWeek % frequency == 0;
    }

    private static DateTime CalculateNextEndDateTime(SpecificDate dates, WeeklyRecurrence week, DateTime checkpoint)
    {
        var frequency = SanitizeFrequency(week.Frequency);
        var end = dates.EndDateTime;
        if (week.EndHour is { } hour) return checkpoint.Date.AddHours(LimitHour(week.StartHour ?? 0) > LimitHour(hour) ? LastHour : LimitHour(hour));
        if (IsFullWeek(week.DaysOfWeek) && frequency == 1) return end ?? default;
        var day = checkpoint;
        while (!(frequency > 1 && day.DayOfWeek == DayOfWeek.Sunday) && HasDay(week.DaysOfWeek, day.AddDays(1)) && !(day.AddDays(1) > end))
            day = day.AddDays(1);
        return day.Date.AddHours(LastHour);
    }
}

/// <inheritdoc cref="YearlyRecurrence"/>
internal sealed class YearlyRecurrenceMethod : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = default;
        return false;
    }
}

/// <summary>Lets an event run again once enough time has passed since it was last shown.</summary>
internal sealed class CoolDownMethod(ICoolDownTimerProvider displays) : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = default;
        if (scheduledData.CoolDownMinutes is not (>= 1 and var minutes)
                || !displays.HasLiveEventLastDisplayedDateTime(scheduledData.VariantID, out var lastShown))
            return true;
        if ((checkpointDateTime - lastShown).TotalMinutes <= minutes) return false;
        endDateTime = lastShown.AddMinutes(minutes);
        return true;
    }
}

/// <summary>Lets an event run for a limited time after it was first shown.</summary>
internal sealed class DurationMethod(ILiveEventDataProvider displays) : IScheduleStrategyMethod
{
    public bool IsLiveEventScheduledAt(LiveEventsSchedulingData scheduledData, DateTime checkpointDateTime, out DateTime endDateTime)
    {
        endDateTime = default;
        if (scheduledData.DurationMinutes is not (>= 0 and var minutes)
                || !displays.HasLiveEventEverDisplayed(scheduledData.VariantID, out var firstShown))
            return true;
        if ((checkpointDateTime - firstShown).TotalMinutes > minutes) return false;
        endDateTime = firstShown.AddMinutes(minutes);
        return true;
    }
}
