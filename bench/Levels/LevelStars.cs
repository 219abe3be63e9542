using System.Collections.Concurrent;
using Levels.Journey;
using Newtonsoft.Json;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>
/// Finds how many points each star requires in each level. Of all wins, half should earn three stars, a quarter four,
/// and 5 % five. Careless and fast players should also earn three stars in a third of their wins.
/// </summary>
static class LevelStars
{
    private const string Path = "src/Varnolo/Resources/Data/StarScoring.json";
    private const int Matches = 300, Step = 5, MinThreeStarShare = 33;
    private const double Generosity = 1.1;

    private static readonly ModelPlayer[] Players = [.. ModelPlayer.TuningPlayers, ModelPlayer.Newcomer, ModelPlayer.Good];

    public static readonly ScoringPoints Points = new(
        VictoryPoints: 30, StoneCollectedPoints: 4, ExtraTurnPoints: 10, CapturePoints: 15, BoosterUsagePoints: 0, FinalDiffPoints: 3,
        ScoreAboveTargetPoints: 3, CheatPoints: 0);

    /// <summary>Updates the stars of the given levels and leaves the others unchanged.</summary>
    public static void Write(int first = 1, int last = int.MaxValue)
    {
        using var world = new LevelWorld();
        var saved = JsonConvert.DeserializeObject<StarScoringData>(File.ReadAllText(Path))!.LevelConfigs;
        var rows = new ConcurrentDictionary<int, LevelBasedScoringConfig>(saved.ToDictionary(static row => row.MaxLevel));
        LevelTrial[] trials = [.. Itinerary.All.Where(level => level.Number >= first && level.Number <= last).Select(level => world.Prepare(level))];
        Parallel.ForEach(
            trials,
            LevelWorld.Threads,
            trial => rows[trial.Level.Number] = new(
                trial.Level.Number, Points, FindThresholds(Array.ConvertAll(Players, player => trial.Play(player, Matches).StarPoints))));
        // All levels award the same points, so only the first row contains them.
        var lines = rows.Values.OrderBy(static row => row.MaxLevel).Select(static (row, i) =>
            "    " + JsonConvert.SerializeObject(i == 0 ? row : new { maxLevel = row.MaxLevel, starThresholds = row.StarThresholds }));
        File.WriteAllText(Path, $"{{\n  \"levelConfigs\": [\n{string.Join(",\n", lines)}\n  ]\n}}\n");
    }

    /// <param name="players">The points of each player's wins, highest first.</param>
    private static List<StarThreshold> FindThresholds(int[][] players)
    {
        int[] allPoints = [.. players.SelectMany(static points => points)];
        // Even the weakest kind of player reaches three stars in a third of their wins.
        var reachableByAll = players.Where(static points => points.Length > 0)
            .Min(static points => RoundDown(points[points.Length * MinThreeStarShare / 100]));
        var three = Math.Min(Math.Max(3 * Step, reachableByAll), FindThreshold(allPoints, 50, min: 3 * Step));
        var four = FindThreshold(allPoints, 25, min: three + Step);
        var five = FindThreshold(allPoints, 5, min: four + Step);
        var two = Math.Min(FindThreshold(allPoints, 80, min: 2 * Step), three - Step);
        int[] thresholds = [RoundDown(two / 2), two, three, four, five];
        return [.. thresholds.Select(static (needed, i) => new StarThreshold(i + 1, needed))];
    }

    private static int RoundDown(int points) => points / Step * Step;

    /// <summary>
    /// Returns the threshold that about this percentage of wins reach. It can't be exact, because many wins have equal points. If in doubt, more wins reach it.
    /// </summary>
    private static int FindThreshold(int[] points, int share, int min) => Enumerable.Range(0, 1 + Math.Max(0, points.Max() + Step - min) / Step)
        .Select(step => min + step * Step)
        .MinBy(needed =>
        {
            var surplus = 100.0 * points.Count(earned => earned >= needed) / points.Length - share;
            return surplus < 0 ? -Generosity * surplus : surplus;
        });
}
