/*
 * Plays sample matches once, then simulates years of events with them and prints a table row for
 * each daily playing time. Run lets Measure fill the samples and then initializes the event
 * services, which EventYear uses. The years of a row add their results to one EventTally, from
 * which the row and the line of PrintGems are computed. Years must run one after another, because
 * they change the same clock, wallet and progress. MeasureEventChoice comes last and works in the
 * state that the final year leaves behind.
 */
using System.Diagnostics;
using Bench.Levels;
using Levels.Journey;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Simulates whole years of live events: how well players with different daily playing times do in streaks and races, and how many gems events pay compared
/// with levels. Also measures how long it takes to choose an event.
/// </summary>
static class EventBench
{
    /// <summary>The last day for which the total number of gems is printed.</summary>
    public const int LastReportedDay = 30;

    private const int MatchesPerLevel = 60, RaceSize = 20;

    /// <summary>Each simulated year has its own dates, because the game rewards events with the same end date only once.</summary>
    private const int DaysBetweenStarts = 53 * 7;

    /// <summary>
    /// Must be a Monday, because EventYear adds zero to six days to it to choose the weekday on
    /// which the player starts.
    /// </summary>
    private static readonly DateTime FirstMonday = new(2026, 12, 21);

    /// <summary>
    /// These are averages: EventYear multiplies them by a random factor from 0.4 to 1.6, so 20
    /// minutes become 8 to 32.
    /// </summary>
    private static readonly int[] MinutesADay = [5, 10, 20, 40];

    /// <summary>
    /// No day may be later than LastReportedDay, which sets the size of DailyTotals.
    /// </summary>
    private static readonly int[] ReportedDays = [1, 2, 4, 7, 10, 14, 21, LastReportedDay];

    public static void Run(int years)
    {
        using var world = new LevelWorld();
        var levelSamples = Measure(world);
        Task.WaitAll(Get<ILiveOpsService>().Initialize(), Get<IStreakFusionService>().Initialize(), Get<IStarTournamentService>().Initialize());
        var nextMonday = FirstMonday;
        Console.WriteLine("minutes a day  streaks  completed  races  upper half  first  median place  gems a week from levels  from events");
        foreach (var minutes in MinutesADay)
        {
            var tally = new EventTally();
            for (var year = 0; year < years; year++)
            {
                // The seed depends only on the year, so runs are repeatable and players with
                // different playing times start on the same weekdays.
                var random = new Random(year);
                world.Do(() => new EventYear(levelSamples, tally, random).Play(nextMonday, minutes));
                // A start is at most 6 days after the Monday and the last evening 364 days after
                // the start. That makes 370 days, so a step of 371 prevents overlaps and leads to
                // a Monday again. The date also runs on from one playing time to the next.
                nextMonday = nextMonday.AddDays(DaysBetweenStarts);
            }
            // Sorted for the median, which is the element at half the length: for 1, 3, 6 and 9 it
            // is 6.
            var places = tally.Places.Order().ToArray();
            var upperHalf = Share(places, static place => place <= RaceSize / 2);
            var first = Share(places, static place => place == 1);
            var weeks = years * EventYear.Days / 7.0;
            Console.WriteLine(
                $"{minutes,13}{tally.Joined,9}{100.0 * tally.Completed / tally.Joined,10:F0} %"
                + $"{places.Length,7}{upperHalf,10:F0} %{first,5:F0} %{places[places.Length / 2],14}"
                + $"{tally.LevelGems / weeks,26:F0}{tally.EventGems / weeks,8:F0} (+{100 * tally.EventGems / tally.LevelGems:F0} %)");
            PrintGems(tally, years);
        }
        MeasureEventChoice();
    }

    /// <summary>
    /// DailyTotals holds sums over all years, so dividing by their number gives the average player.
    /// Gems are the total since the start of the year, not the income of that day.
    /// </summary>
    private static void PrintGems(EventTally tally, int years)
    {
        foreach (var day in ReportedDays)
            Console.Write($"  day {day}: {tally.DailyTotals[day].Gems / years:F0} (level {tally.DailyTotals[day].Level / years:F0})");
        Console.WriteLine();
    }

    /// <summary>Plays each of the sample levels many times, because that takes too long to do it in every simulated year.</summary>
    private static EventLevelSample[] Measure(LevelWorld world)
    {
        (LevelTrial Usual, LevelTrial AfterLosses)[] trials = [.. Itinerary.Tune(Strengths.Read())
            .Where(static level => level.Number >= EventYear.FirstLevel && level.Number % EventLevelSample.Distance == 0)
            .Select(level => (world.Prepare(level), world.Prepare(level, EventLevelSample.LossesBeforeHelp)))];
        var levelSamples = new EventLevelSample[trials.Length];
        // The trials are already prepared at this point. Each iteration writes only its own
        // element, so the array needs no lock and keeps the order of the levels.
        Parallel.For(0, levelSamples.Length, LevelWorld.Threads, i =>
        {
            var (usual, afterLosses) = trials[i];
            var scoring = world.Stars.GetConfigForLevel(usual.Level.Number);
            var matches = usual.PlayAll(ModelPlayer.Regular, MatchesPerLevel);
            levelSamples[i] = new(
                Array.ConvertAll(matches, match => (match.IsWon, GetStars(match, scoring), match.Seconds)),
                WinsAfterLosses: afterLosses.Play(ModelPlayer.Regular, MatchesPerLevel).Wins / 100);
        });
        return levelSamples;
    }

    /// <summary>
    /// A win earns at least one star, even if its points reach no threshold. A loss earns none.
    /// </summary>
    private static int GetStars(MatchOutcome match, LevelBasedScoringConfig scoring) =>
        match.IsWon ? Math.Max(1, StarScoringOperations.GetStarLevel(match.GetStarPoints(scoring.ScoringPoints), scoring.StarThresholds)) : 0;

    private static void MeasureEventChoice()
    {
        const int Repetitions = 5000;
        var liveOps = Get<ILiveOpsService>();
        // An unmeasured first round, so that compiling the code and filling caches don't distort
        // the average.
        for (var i = 0; i < Repetitions; i++) liveOps.FindEventToShow(SurfacingTriggerType.MainMenuHome);
        var since = Stopwatch.GetTimestamp();
        for (var i = 0; i < Repetitions; i++) liveOps.FindEventToShow(SurfacingTriggerType.MainMenuHome);
        Console.WriteLine($"Choosing an event on the map takes {Stopwatch.GetElapsedTime(since).TotalMilliseconds / Repetitions:F3} ms");
    }

    /// <summary>
    /// Returns a percentage: 5 matching places out of 20 give 25.
    /// </summary>
    private static double Share(int[] places, Func<int, bool> condition) => 100.0 * places.Count(condition) / places.Length;
}
