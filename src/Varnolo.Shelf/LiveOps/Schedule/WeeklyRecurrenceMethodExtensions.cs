namespace Varnolo.LiveOps.Schedule;

/// <summary>Parts of <see cref="WeeklyRecurrenceMethod"/> that the game doesn't use on their own.</summary>
internal static class WeeklyRecurrenceMethodExtensions
{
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
