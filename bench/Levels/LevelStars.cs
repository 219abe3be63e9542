using Levels.Journey;
using Newtonsoft.Json;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>
/// Finds how many points a star takes in each level. Of the wins of a regular player, half shall reach three stars, a
/// quarter four, and one in twenty five.
/// </summary>
static class LevelStars
{
    private const string Path = "src/Varnolo/Resources/Data/StarScoring.json";
    private const int Matches = 600, Step = 5;
    private const double Generosity = 1.1;

    public static readonly ScoringPoints Points = new(
        VictoryPoints: 30, StoneCollectedPoints: 4, ExtraTurnPoints: 10, CapturePoints: 15, BoosterUsagePoints: 0, FinalDiffPoints: 3,
        ScoreAboveTargetPoints: 3, CheatPoints: 0);

    /// <summary>Writes the stars of some levels anew and leaves the others as they are.</summary>
    public static void Write(int first = 1, int last = int.MaxValue)
    {
        using var world = new LevelWorld();
        var rows = JsonConvert.DeserializeObject<StarScoringData>(File.ReadAllText(Path))!.LevelConfigs.ToArray();
        LevelTrial[] trials = [.. Itinerary.All.Where(level => level.Number >= first && level.Number <= last).Select(level => world.Prepare(level))];
        Parallel.ForEach(
            trials,
            LevelWorld.Threads,
            trial => rows[trial.Level.Number - 1] = new(trial.Level.Number, Points, FindThresholds(trial.Play(ModelPlayer.Regular, Matches).StarPoints)));
        File.WriteAllText(
            Path,
            $"{{\n  \"levelConfigs\": [\n{string.Join(",\n", rows.Select(static (row, i) => "    " + (i == 0 ? JsonConvert.SerializeObject(row) : JsonConvert.SerializeObject(new { maxLevel = row.MaxLevel, starThresholds = row.StarThresholds }))))}\n  ]\n}}\n");
    }

    /// <param name="points">Of every win.</param>
    private static List<StarThreshold> FindThresholds(int[] points)
    {
        var three = Find(50, from: 3 * Step);
        var four = Find(25, from: three + Step);
        var five = Find(5, from: four + Step);
        var two = Math.Min(Find(80, from: 2 * Step), three - Step);
        return [.. new[] { two / 2 / Step * Step, two, three, four, five }.Select(static (needed, star) => new StarThreshold(star + 1, needed))];

        // Wins are often alike, so that no threshold meets the share exactly. Then rather too many stars than too few.
        int Find(int share, int from) => Enumerable.Range(0, 1 + Math.Max(0, points.Max() + Step - from) / Step)
            .Select(step => from + step * Step)
            .MinBy(needed =>
            {
                var surplus = 100.0 * points.Count(earned => earned >= needed) / points.Length - share;
                return surplus < 0 ? -Generosity * surplus : surplus;
            });
    }
}
