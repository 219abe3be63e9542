using Newtonsoft.Json;
using Varnolo.Match.Session.Games;

namespace Bench;

/// <summary>Plays the same random matches on the older and the newer board. After every move, the stones, the next player and the winner must match.</summary>
static class EngineBench
{
    private const int MaxPrinted = 10;

    public static int Run(int matches)
    {
        var path = Path.Combine(AppContext.BaseDirectory, "Resources/Data/LevelParameters.json");
        var levels = JsonConvert.DeserializeObject<LevelParametersConfigData>(File.ReadAllText(path))!.LevelParameters!;
        var tally = new BoardComparisonTally();
        var differences = 0;
        Parallel.For(0, matches, new() { MaxDegreeOfParallelism = 4 }, number =>
        {
            var level = levels[number % levels.Count];
            var difference = new BoardComparison(level, new(number), tally).Play();
            if (difference == null) return;
            if (Interlocked.Increment(ref differences) <= MaxPrinted) Console.WriteLine($"Match {number} on level {level.Level}: {difference}");
        });
        Console.WriteLine(
            $"{matches} matches on {levels.Count} levels: {tally.Sows} sows, {tally.Captures} captures, {tally.Draws} draws, {differences} differences");
        return differences == 0 ? 0 : 1;
    }
}
