/*
 * Plays the same levels once without a boost and once with each boost, for one bot style after
 * another, and prints the differences as a table. Run prepares the trials once, Equip derives
 * variants from them with another style or inventory, and Measure plays a set of variants in
 * parallel and averages the reports.
 */
using Levels.Journey;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players.Loadouts;

namespace Bench.Levels;

/// <summary>
/// Measures what each boost is worth to a bot: how many more matches out of a hundred each style wins with the boost than without it, on the same boards
/// against the same player. After changing how bots use boosts, check here whether the boosts are worth their stones.
/// </summary>
static class LevelBoosts
{
    private const int Matches = 200, LastLevel = 200;

    private static readonly string[] Styles = [.. Faces.Styles, "opportunistBot", "aggressorBot", "hardBot", "boostLoverBot"];
    private static readonly string[] Boosts = [BoostType.Incinerate, BoostType.Swap, BoostType.BackOne, BoostType.TakeOne];

    public static void Run()
    {
        using var world = new LevelWorld();
        LevelTrial[] trials = [.. Itinerary.Tune(Strengths.Read())
            .Where(static level => level.Number is > Level.LastFirstStep and <= LastLevel && level is { IsBoss: false, Boosts: not "" })
            .Select(level => world.Prepare(level))];
        Console.WriteLine("how many more matches bots win with a boost, in percentage points, and how often they use it");
        Console.WriteLine($"style         {string.Concat(Boosts.Select(static boost => $"{boost,22}"))}");
        foreach (var style in Styles)
        {
            // Passing null as the boost empties the bot's inventory, so these trials give the
            // baseline that the whole row is compared with.
            LevelTrial[] styledTrials = [.. trials.Select(trial => Equip(trial, world.Bots.Choose(style), null))];
            var lossesWithout = Measure(styledTrials).Losses;
            var cells = Boosts.Select(boost => Measure([.. styledTrials.Select(trial => Equip(trial, null, boost))]))
                .Select(result => $"{result.Losses - lossesWithout,14:+0.0;-0.0}{result.Uses,6:F0} %");
            Console.WriteLine($"{style,-14}{string.Concat(cells)}");
        }
    }

    private static LevelTrial Equip(LevelTrial trial, BotProfile? style, string? boost)
    {
        // The copy made by "with" would still share the match, and the same trial is equipped
        // again for other styles and boosts, so the inventory must be set on a clone.
        var match = trial.Match.Clone();
        match.OpponentMatchInventory = GameParameterOperations.ToInventory(boost == null ? [] : [new BoostData(boost, 1)]);
        // Without a style the opponents stay as they are, which keeps the style of trials that
        // were equipped before.
        return trial with
        {
            Match = match,
            Opponents = style == null
                ? trial.Opponents
                : Array.ConvertAll(trial.Opponents, opponent => opponent with { Heuristics = style.Heuristics, SearchDepth = style.SearchDepth }),
        };
    }

    private static (double Losses, double Uses) Measure(LevelTrial[] trials)
    {
        var reports = new LevelReport[trials.Length];
        Parallel.For(0, trials.Length, LevelWorld.Threads, i => reports[i] = trials[i].Play(ModelPlayer.Regular, Matches));
        return (100 - reports.Average(static report => report.Wins), reports.Average(static report => report.MatchesWithBoosts));
    }
}
