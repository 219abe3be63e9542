/*
 * Checks when live events run: by weekly recurrence, by dates, hours and duration combined, and in
 * the loaded tables. The first test asks WeeklyRecurrenceMethod for the run around a moment. The
 * second goes through SchedulingStrategySelector, which yields either a run or the name of the
 * rule that blocks it. The last one steps through a week of the tables with the same weekly
 * method. Moments are passed in or served by a fake clock, so the results don't depend on today's
 * date.
 */
using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Tests.Config;
using Varnolo.Tests.Save;

namespace Varnolo.Tests.LiveOps;

public class ScheduleTests
{
    private static readonly WeeklyRecurrenceMethod Weeks = new();

    /// <summary>All events start on a Wednesday at 10:00. Days are given by their first letters, starting with Monday.</summary>
    [Theory]
    [InlineData("__W____", 2, null, null, "2024-01-03 10:00", "2024-01-03 23:00", "2024-01-03 00:00")] // the first run begins
    [InlineData("__W____", 2, null, null, "2024-01-10 10:00", null, null)] // every other week
    [InlineData("__W____", 2, null, null, "2024-01-17 01:00", "2024-01-17 23:00", "2024-01-17 00:00")]
    [InlineData("M______", 2, null, null, "2024-01-08 00:00", "2024-01-08 23:00", "2024-01-08 00:00")] // from the first possible week
    [InlineData("M______", 2, null, null, "2024-01-15 00:00", null, null)]
    [InlineData("MTW____", 1, null, null, "2024-02-06 15:00", "2024-02-07 23:00", "2024-02-05 00:00")] // consecutive days are one run
    [InlineData("M____SS", 1, null, null, "2024-02-03 15:00", "2024-02-05 23:00", "2024-02-03 00:00")] // also from Sunday to Monday
    [InlineData("M____SS", 2, null, null, "2024-02-03 15:00", "2024-02-04 23:00", "2024-02-03 00:00")] // unless the next week is skipped
    [InlineData("", 1, null, null, "2024-02-03 15:00", "none", "2024-01-03 10:00")] // permanently
    [InlineData("", 0, null, null, "2024-02-03 09:00", "none", "2024-01-04 00:00")]
    [InlineData("", 1, 10, 10, "2024-02-03 10:59", "2024-02-03 10:00", "2024-02-03 10:00")] // only at certain hours
    [InlineData("", 1, 10, 10, "2024-02-03 11:00", null, null)]
    [InlineData("", 1, 22, 2, "2024-02-03 11:00", "2024-02-03 23:00", "2024-02-03 22:00")] // hours across midnight are no limit
    public void A_weekly_event_follows_its_schedule_of_weeks_days_and_hours(
        string days, int frequency, int? from, int? until, string now, string? end, string? start)
    {
        // Letters become DayOfWeek values by their position: Monday at 0 gives 1, and Sunday at 6
        // wraps around to 0. An underscore leaves its day out, and an empty string gives an empty
        // list of days.
        var entry = new LiveEventsSchedulingData
        {
            SpecificDate = new() { StartDateTime = new(2024, 1, 3, 10, 0, 0) },
            WeeklyRecurrence = new()
            {
                Frequency = frequency,
                StartHour = from,
                EndHour = until,
                DaysOfWeek = [.. days.Index().Where(static day => day.Item != '_').Select(static day => (DayOfWeek)((day.Index + 1) % 7))],
            },
        };
        var moment = DateTime.Parse(now, CultureInfo.InvariantCulture);
        // With a frequency of 2, weeks count from the first one in which the day can occur. Monday
        // the 1st lies before the start on the 3rd, so Mondays begin on the 8th and the 15th is
        // skipped.
        var run = Weeks.FindRun(entry, moment);
        // A null end in the data means that no run is expected, whereas "none" means a run that
        // has no end.
        Assert.Equal(end != null, run != null);
        if (run == null) return;
        Assert.Equal(end == "none" ? null : DateTime.Parse(end!, CultureInfo.InvariantCulture) as DateTime?, run.Value.End);
        // A run limited to certain days starts at midnight of its first day, even on the 3rd, when
        // the event itself begins at 10:00.
        Assert.Equal(DateTime.Parse(start!, CultureInfo.InvariantCulture), run.Value.Start);
    }

    /// <summary>
    /// Times are days in June with hours. The entry's dates are the 1st at 10:00 to the 3rd at 10:00, its hours are 8:00 to 20:59, and its duration is an hour.
    /// </summary>
    [Theory]
    [InlineData("", null, "05 12:00", "01 00:00 - 01 00:00")]
    [InlineData("hours", null, "05 12:00", "01 00:00 - 01 00:00")]
    [InlineData("dates", null, "01 10:00", "01 10:00 - 03 10:00")]
    [InlineData("dates", null, "03 10:01", "SpecificDateTimeMethod")]
    [InlineData("dates hours", null, "02 12:00", "02 08:00 - 02 20:00")]
    [InlineData("dates hours", null, "02 20:01", "WeeklyRecurrenceMethod")] // the last hour doesn't count
    [InlineData("dates hours", null, "02 21:00", "WeeklyRecurrenceMethod")]
    [InlineData("dates hours", null, "03 09:00", "03 08:00 - 03 10:00")]
    [InlineData("dates months", null, "02 12:00", "YearlyRecurrenceMethod")]
    [InlineData("dates duration", null, "02 12:00", "01 00:00 - 01 00:00")] // not shown yet
    [InlineData("dates duration", null, "04 12:00", "SpecificDateTimeMethod")]
    [InlineData("dates hours duration", "02 20:30", "02 21:30", "02 20:30 - 02 21:30")] // still runs when its hours are over
    [InlineData("dates hours duration", "02 20:30", "02 21:31", "DurationMethod")]
    public void An_entry_runs_during_its_dates_or_until_its_duration_has_passed(string limits, string? firstShown, string now, string expected)
    {
        // Each word in the limits switches on one restriction, and the others stay null. The
        // yearly recurrence is created without any months, and the entry is expected to be blocked
        // by it.
        var entry = new LiveEventsSchedulingData
        {
            LiveEventType = "StarterPack",
            VariantID = "pack",
            SpecificDate = limits.Contains("dates") ? new() { StartDateTime = InJune("01 10:00"), EndDateTime = InJune("03 10:00") } : null,
            WeeklyRecurrence = limits.Contains("hours") ? new() { StartHour = 8, EndHour = 20 } : null,
            YearlyRecurrence = limits.Contains("months") ? new() : null,
            DurationMinutes = limits.Contains("duration") ? 60 : null,
        };
        // The selector gets the time from this clock but the first display from the registry, so
        // the services have to be registered before the dependencies are resolved.
        var selector = new SchedulingStrategySelector(new Clock(InJune(now)));
        var services = new ServiceRegistry();
        services.RegisterService<ICoolDownTimerProvider>(new CoolDownTimerProvider());
        services.RegisterService<ILiveEventDataProvider>(new FirstDisplay(firstShown == null ? null : InJune(firstShown)));
        services.RegisterService<ISchedulingStrategySelector>(selector);
        services.ResolveServiceDependencies(null);

        // The expected text "01 00:00 - 01 00:00" is how default DateTime values print, not a day
        // in June. With a duration, the run counts from the first display: 20:30 plus 60 minutes
        // is 21:30, which still belongs to the run, while 21:31 is blocked.
        var result = selector.FindEvent(entry) is { LiveEventType: LiveEventType.StarterPack } run
            ? $"{run.StartDateTime:dd HH:mm} - {run.EndDateTime:dd HH:mm}"
            : selector.FindBlockingRule(entry);
        Assert.Equal(expected, result);
    }

    private static DateTime InJune(string time) => DateTime.Parse($"2026-06-{time}", CultureInfo.InvariantCulture);

    private sealed class Clock(DateTime now) : TimeProvider
    {
        /// <summary>
        /// Relies on the unspecified kind that InJune parses. A local time whose offset isn't zero
        /// would throw here.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => new(now, TimeSpan.Zero);
    }

    private sealed class FirstDisplay(DateTime? time) : TestService, ILiveEventDataProvider
    {
        public void Reset() { }

        /// <summary>
        /// Answers with the same time for whatever variant is asked about. Null means that the pack
        /// hasn't been displayed yet.
        /// </summary>
        public DateTime? FindFirstDisplay(string? variantID) => time;

        public void SetLiveEventFirstDisplay(LiveEventEndDate liveEventEndDate) { }
    }

    /// <summary>Checks a single week, since the schedule repeats every week.</summary>
    [Fact]
    public void There_is_always_an_event_with_at_least_23_hours_left()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        // Read after the tables are loaded, because the entries come from them. Both event types
        // are checked together, so one may fill a gap that the other leaves.
        LiveEventsSchedulingData[] events = [.. SchedulingConfigProvider.Instance.GetSchedulingData()
            .Where(static entry => entry.ConvertLiveEventType() is LiveEventType.StreakFusion or LiveEventType.StarTournament)];
        var monday = new DateTime(2026, 12, 21);
        // Goes through all 10080 minutes of the week, so even a gap of a single minute is found.
        for (var minute = 0; minute < 7 * 24 * 60; minute++)
        {
            var now = monday.AddMinutes(minute);
            // Without a run, or with a run that has no end, the difference is null and the
            // comparison false, so neither counts as an event with enough time left. The message
            // names the weekday and minute of the first gap.
            Assert.True(events.Any(entry => Weeks.FindRun(entry, now)?.End - now >= TimeSpan.FromHours(23)), $"{now:ddd HH:mm}");
        }
    }
}
