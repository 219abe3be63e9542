namespace Varnolo.LiveOps.Schedule;

/// <summary>A period in which an event runs without a break.</summary>
/// <param name="Start">The default value if it isn't known.</param>
/// <param name="End">Null if the event never ends.</param>
internal readonly record struct ScheduledRun(DateTime Start, DateTime? End)
{
    /// <summary>The run of an event without any limits.</summary>
    public static readonly ScheduledRun Unlimited = default;
}

/// <summary>One of the rules that decide when an entry in the schedule runs.</summary>
internal interface IScheduleStrategyMethod
{
    /// <summary>Returns the run that is in progress at this time, or null if the rule doesn't let the event run then.</summary>
    ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time);
}

/// <summary>Lets an event run between two dates, both inclusive. Without an end date, it never ends.</summary>
internal sealed class SpecificDateTimeMethod : IScheduleStrategyMethod
{
    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.SpecificDate is not { } dates) return null;
        if (time < dates.StartDateTime || time > dates.EndDateTime) return null;
        return new ScheduledRun(dates.StartDateTime, dates.EndDateTime);
    }
}

/// <summary>Lets an event run on certain weekdays and hours, between two dates. Consecutive days form a single run.</summary>
internal sealed class WeeklyRecurrenceMethod : IScheduleStrategyMethod
{
    private const int DaysPerWeek = 7, LastHourOfDay = 23, MaxWeeks = 100;

    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry is not { SpecificDate: { } dates, WeeklyRecurrence: { } week }) return null;
        if (time < dates.StartDateTime || time > dates.EndDateTime) return null;
        if (!HasDay(week, time) || !RunsInWeekOf(time, dates.StartDateTime, week) || !RunsAtHourOf(time, week)) return null;
        return new ScheduledRun(FindStart(dates, week, time), FindEnd(dates, week, time));
    }

    internal static bool HasDay(WeeklyRecurrence week, DateTime day) => week.DaysOfWeek.Count == 0 || week.DaysOfWeek.Contains(day.DayOfWeek);

    internal static bool RunsAtHourOf(DateTime time, WeeklyRecurrence week)
    {
        if (SpansMidnight(week)) return true;
        return GetFirstHour(week) <= time.Hour && time.Hour <= GetLastHour(week);
    }

    /// <summary>Returns when the run in progress began: today at its first hour or, if it isn't limited to certain hours, on its first day.</summary>
    internal static DateTime FindStart(SpecificDate dates, WeeklyRecurrence week, DateTime time)
    {
        var hasHours = week.StartHour != null || week.EndHour != null;
        if (hasHours) return time.Date.AddHours(GetFirstHour(week));
        var runsAllTheTime = HasAllDays(week) && !SkipsWeeks(week);
        if (runsAllTheTime)
        {
            if (week.Frequency == 1) return dates.StartDateTime;
            // With an interval of 0, which isn't valid, the run starts at midnight. Don't search for that day: it can be thousands of years ago.
            return time.AddDays(-(time - dates.StartDateTime).Days).Date;
        }
        var day = time;
        while (!IsFirstDay(day)) day = day.AddDays(-1);
        return day.Date;

        bool IsFirstDay(DateTime day)
        {
            if (SkipsWeeks(week) && day.DayOfWeek == DayOfWeek.Monday) return true;
            return day < dates.StartDateTime.AddDays(1) || !HasDay(week, day.AddDays(-1));
        }
    }

    /// <summary>
    /// Returns when the run in progress ends: today at its last hour or, if it has none, on its last day at 23:00. An event that runs all the time ends with
    /// its dates, if they have an end. During the last hour, <see cref="FindRun"/> still lets the event run.
    /// </summary>
    private static DateTime? FindEnd(SpecificDate dates, WeeklyRecurrence week, DateTime time)
    {
        if (week.EndHour != null) return time.Date.AddHours(GetLastHour(week));
        var runsAllTheTime = HasAllDays(week) && !SkipsWeeks(week);
        if (runsAllTheTime) return dates.EndDateTime;
        var day = time;
        while (!IsLastDay(day)) day = day.AddDays(1);
        return day.Date.AddHours(LastHourOfDay);

        bool IsLastDay(DateTime day)
        {
            if (SkipsWeeks(week) && day.DayOfWeek == DayOfWeek.Sunday) return true;
            var nextDay = day.AddDays(1);
            return nextDay > dates.EndDateTime || !HasDay(week, nextDay);
        }
    }

    private static bool HasAllDays(WeeklyRecurrence week) => week.DaysOfWeek.Count == 0 || week.DaysOfWeek.Distinct().Count() == DaysPerWeek;

    private static bool SkipsWeeks(WeeklyRecurrence week) => week.Frequency > 1;

    /// <summary>Whether the event runs in this week. If it only runs every few weeks, they are counted from the first week in which it has a day.</summary>
    private static bool RunsInWeekOf(DateTime time, DateTime start, WeeklyRecurrence week)
    {
        if (!SkipsWeeks(week)) return true;
        var weeksSinceFirst = (FindMonday(time) - FindMonday(FindFirstDay(start, week))).Days / DaysPerWeek;
        return weeksSinceFirst % Math.Min(week.Frequency, MaxWeeks) == 0;
    }

    /// <summary>Returns the first day from the start on which the event runs.</summary>
    private static DateTime FindFirstDay(DateTime start, WeeklyRecurrence week)
    {
        var day = start;
        while (!HasDay(week, day)) day = day.AddDays(1);
        return day;
    }

    /// <summary>Returns the Monday of the week that contains the time.</summary>
    private static DateTime FindMonday(DateTime time) => time.Date.AddDays(-((time.DayOfWeek - DayOfWeek.Monday + DaysPerWeek) % DaysPerWeek));

    private static int GetFirstHour(WeeklyRecurrence week) => Math.Clamp(week.StartHour ?? 0, 0, LastHourOfDay);

    private static int GetLastHour(WeeklyRecurrence week) => SpansMidnight(week) ? LastHourOfDay : GetEndHour(week);

    /// <summary>Whether the entry has hours such as 22 to 3. They aren't supported: the event then runs all day.</summary>
    private static bool SpansMidnight(WeeklyRecurrence week) => GetFirstHour(week) > GetEndHour(week);

    /// <summary>Returns the last hour, limited to 0 to 23. It may be before the first one.</summary>
    private static int GetEndHour(WeeklyRecurrence week) => Math.Clamp(week.EndHour ?? LastHourOfDay, 0, LastHourOfDay);
}

/// <summary>Never lets an event run: yearly dates aren't supported yet, and without this rule, an event that needs them would run every day.</summary>
internal sealed class YearlyRecurrenceMethod : IScheduleStrategyMethod
{
    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time) => null;
}

/// <summary>Lets an event run for a limited time after it was first shown. Until then, it has no limit.</summary>
internal sealed class DurationMethod(ILiveEventDataProvider displays) : IScheduleStrategyMethod
{
    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time)
    {
        if (displays.FindFirstDisplay(entry.VariantID) is not { } firstShown) return ScheduledRun.Unlimited;
        if (entry.DurationMinutes is not { } minutes || minutes < 0) return new ScheduledRun(firstShown, End: null);
        if ((time - firstShown).TotalMinutes > minutes) return null;
        return new ScheduledRun(firstShown, firstShown.AddMinutes(minutes));
    }
}
