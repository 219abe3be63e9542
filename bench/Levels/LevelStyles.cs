/*
 * Replays the same sample of levels once for each opponent style and compares the moves that
 * result. Print lets Watch collect one flat array of move habits per style, prints the totals,
 * then has GetRecognitionRate test each pair of styles in both directions. The guess is a
 * maximum-likelihood choice between two styles, based only on how often offered extra moves and
 * captures were taken.
 */
using Levels.Journey;
using Levels.Simulation;
using Varnolo.Match.Ai.Profiles;

namespace Bench.Levels;

/// <summary>
/// Measures whether players can recognise an opponent's style. They know two styles, watch three matches played in one of them, and guess which it was from
/// when the opponent takes extra moves and captures.
/// </summary>
static class LevelStyles
{
    private const int Matches = 60, WatchedMatches = 3, SampleDistance = 7;

    public static void Print(LevelWorld world)
    {
        LevelTrial[] trials = [.. Itinerary.Tune(Strengths.Read())
            .Where(static level => level.Number is > Level.LastFirstStep and <= 200 && !level.IsBoss && level.Number % SampleDistance == 0)
            .Select(level => world.Prepare(level))];
        var styles = Faces.Styles.Select(name => (Name: name, Habits: Watch(trials, world.Bots.Choose(name)))).ToArray();
        Console.WriteLine("\nstyle           moves again  captures  prefers the capture");
        foreach (var (name, habits) in styles)
        {
            var total = Sum(habits);
            Console.WriteLine(
                $"{name,-14}{100.0 * total.ExtraMoves / total.OfferedExtraMoves,12:F0} %{100.0 * total.Captures / total.OfferedCaptures,8:F0} %"
                + $"{100.0 * total.CapturesOfBoth / total.OfferedBoth,19:F0} %");
        }
        for (var i = 0; i < styles.Length; i++)
            for (var j = i + 1; j < styles.Length; j++)
            {
                // Averaging both directions cancels a bias towards one style: a guess that names
                // the same style every time scores 100 % and 0 %, which gives 50 %.
                var rate = (GetRecognitionRate(styles[i].Habits, styles[j].Habits) + GetRecognitionRate(styles[j].Habits, styles[i].Habits)) / 2;
                Console.WriteLine(
                    $"A player who knows {styles[i].Name} and {styles[j].Name} recognises them after {WatchedMatches} matches "
                    + $"in {100 * rate:F0} % of the cases");
            }
    }

    private static MoveHabits[] Watch(LevelTrial[] trials, BotProfile style)
    {
        var habits = new MoveHabits[trials.Length][];
        // The copy keeps the opponents' other settings, such as their skill, and leaves the trials
        // unchanged for the next style. Each iteration writes only its own index, so the order of
        // the result doesn't depend on thread timing.
        Parallel.For(0, trials.Length, LevelWorld.Threads, i => habits[i] = (trials[i] with
        {
            Opponents = Array.ConvertAll(trials[i].Opponents, opponent => opponent with { Heuristics = style.Heuristics, SearchDepth = style.SearchDepth }),
        }).Play(ModelPlayer.Regular, Matches).Habits);
        return [.. habits.SelectMany(static level => level)];
    }

    /// <summary>Returns how often three matches of one style look more like that style than like the other.</summary>
    private static double GetRecognitionRate(MoveHabits[] watched, MoveHabits[] other)
    {
        var ownHabits = Sum(watched);
        var otherHabits = Sum(other);
        return watched.Chunk(WatchedMatches).Average(matches =>
        {
            var seen = Sum(matches);
            // A tie counts as not recognised, so two styles with equal totals get 0 %, not 50 %.
            return GetLikelihood(seen, ownHabits) > GetLikelihood(seen, otherHabits) ? 1.0 : 0;
        });
    }

    private static double GetLikelihood(MoveHabits seen, MoveHabits style) =>
        GetLogLikelihood(seen.ExtraMoves, seen.OfferedExtraMoves, style.ExtraMoves, style.OfferedExtraMoves)
        + GetLogLikelihood(seen.Captures, seen.OfferedCaptures, style.Captures, style.OfferedCaptures)
        + GetLogLikelihood(seen.CapturesOfBoth, seen.OfferedBoth, style.CapturesOfBoth, style.OfferedBoth);

    private static double GetLogLikelihood(int taken, int offered, int usuallyTaken, int usuallyOffered)
    {
        // Adding one taken and one refused offer keeps the share strictly between 0 and 1, so both
        // logarithms stay finite: 0 of 8 becomes 1/10, and 0 of 0 becomes 1/2.
        var share = (usuallyTaken + 1.0) / (usuallyOffered + 2);
        // The binomial coefficient is left out, because it is the same for both styles and can't
        // change which one is likelier.
        return taken * Math.Log(share) + (offered - taken) * Math.Log(1 - share);
    }

    private static MoveHabits Sum(IEnumerable<MoveHabits> habits) => habits.Aggregate(default(MoveHabits), static (sum, one) => sum + one);
}
