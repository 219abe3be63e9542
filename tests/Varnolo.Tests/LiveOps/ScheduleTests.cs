using System.Globalization;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Tests.Config;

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
        Assert.Equal(end != null, Weeks.IsLiveEventScheduledAt(entry, moment, out var actualEnd));
        if (end == null) return;
        Assert.Equal(end == "none" ? default : DateTime.Parse(end, CultureInfo.InvariantCulture), actualEnd);
        Assert.Equal(DateTime.Parse(start!, CultureInfo.InvariantCulture), Weeks.FindCurrentStartTime(entry, moment));
    }

    /// <summary>Checks a single week, since the schedule repeats every week.</summary>
    [Fact]
    public void There_is_always_an_event_with_at_least_23_hours_left()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        LiveEventsSchedulingData[] events = [.. SchedulingConfigProvider.Instance.GetSchedulingData()
            .Where(static entry => entry.ConvertLiveEventType() is LiveEventType.StreakFusion or LiveEventType.StarTournament)];
        var monday = new DateTime(2026, 12, 21);
        for (var minute = 0; minute < 7 * 24 * 60; minute++)
        {
            var now = monday.AddMinutes(minute);
            Assert.True(events.Any(entry => Weeks.IsLiveEventScheduledAt(entry, now, out var end) && end - now >= TimeSpan.FromHours(23)), $"{now:ddd HH:mm}");
        }
    }
}
