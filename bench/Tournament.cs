using Levels.Simulation;
using Newtonsoft.Json;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;

namespace Bench;

/// <summary>
/// Measures how strong the bots are: ranks all difficulties, compares a selection of them with the next weaker one, every style with the usual one, and every
/// search depth with the shallowest. Both sides start equally often and play the same openings, with fixed seeds.
/// </summary>
static class Tournament
{
    private const int MaxDepth = 6, Steps = 6;

    private sealed record Entrant(string Name, SimulatedPlayer Player, AIDifficultyConfigItem? Difficulty = null)
    {
        /// <summary>Creates the player for one match, with a random skill from the difficulty's range.</summary>
        public SimulatedPlayer Draw(Random random) => Difficulty == null ? Player : Player with
        {
            Skill = new()
            {
                BaseDifficultyPercentile = Difficulty.MinBotDifficulty + (Difficulty.MaxBotDifficulty - Difficulty.MinBotDifficulty) * random.NextSingle(),
            },
        };
    }

    public static void Run(int matches)
    {
        Entrant[] styles = [.. Read<BotProfileConfigData>("BotProfileConfig").BotProfiles.Select(static row =>
            new Entrant(row.ProfileId!, new(Weights(row.Heuristics!), row.SearchDepth ?? 1) { StandardMoveCullWeight = row.StandardMoveCullWeight ?? 0 }))];
        var usualStyle = styles.First(static style => style.Name == "legacyBot");
        Entrant[] difficulties = [.. Read<AIDifficultyConfigData>("AIDifficultyConfig").AiDifficulties.Select(row =>
        {
            var player = usualStyle.Player with
            {
                SearchDepth = row.SearchDepthOverride ?? 1,
                Shuffles = row.Filters?.Contains(MoveFilterType.Random) == true,
            };
            return new Entrant(row.DifficultyId!, player, row);
        })];

        Console.WriteLine($"{matches} matches per pairing, with both sides starting equally often");
        var matchesPerPair = Math.Max(1, matches / 10);
        (Entrant Entrant, int Wins)[] ranking = [.. difficulties.Select(entrant => (
                Entrant: entrant, Wins: difficulties.Sum(other => CountWins(entrant, other, matchesPerPair))))
            .OrderBy(static place => place.Wins)];
        foreach (var (entrant, wins) in ranking)
            Console.WriteLine($"{entrant.Name,-14} wins {100.0 * wins / matchesPerPair / ranking.Length,5:F1} % against all");
        Console.WriteLine();
        Entrant[] steps = [new("random moves", SimulatedPlayer.Random), .. Enumerable.Range(0, Steps).Select(FindStep)];
        for (var i = 1; i < steps.Length; i++) Report(steps[i], steps[i - 1], matches);
        Console.WriteLine();
        foreach (var style in styles) Report(style, usualStyle, matches);
        Console.WriteLine();
        for (var depth = 2; depth <= MaxDepth; depth++)
            Report(new($"depth {depth}", usualStyle.Player with { SearchDepth = depth }), new("depth 1", usualStyle.Player with { SearchDepth = 1 }), matches);

        // Returns the difficulty closest to a step. The steps divide the range from the weakest to the strongest difficulty evenly.
        Entrant FindStep(int step) =>
            ranking.MinBy(place => Math.Abs((Steps - 1) * (place.Wins - ranking[0].Wins) - step * (ranking[^1].Wins - ranking[0].Wins))).Entrant;
    }

    private static void Report(Entrant entrant, Entrant other, int matches)
    {
        var wins = CountWins(entrant, other, matches);
        Console.WriteLine($"{entrant.Name,-14} beats {other.Name,-14} {wins,6} of {matches}  ({100.0 * wins / matches:F1} %)");
    }

    private static int CountWins(Entrant entrant, Entrant other, int matches)
    {
        var wins = 0;
        Parallel.For(0, matches, seed => { if (Play(entrant, other, seed)) Interlocked.Increment(ref wins); });
        return wins;
    }

    private static bool Play(Entrant me, Entrant other, int seed)
    {
        var random = new Random(seed / 2);
        var parameters = new MatchParameters
        {
            PlayerId = "me",
            OpponentId = "other",
            StartingPlayerId = seed % 2 == 0 ? "me" : "other",
            RoundParameters = [new() { BoardLayout = Opening(random), TargetScore = 25 }],
            MatchModifiers = [new CaptureModifier(), new ExtraMoveModifier()],
            DrawAddStonesLayout = new ClassicBoardLayout(1),
        };
        return new MatchSimulator(parameters, me.Draw(random), other.Draw(random)).Play(seed).WinningPlayerId == "me";
    }

    /// <summary>Returns a random board that is the same for both sides. Each board is used twice, with a different side starting.</summary>
    private static CustomBoardLayout Opening(Random random)
    {
        int[] pits = [.. Enumerable.Range(0, 6).Select(_ => random.Next(3, 6))];
        return new([.. pits, 0, .. pits, 0]);
    }

    private static T Read<T>(string table) =>
        JsonConvert.DeserializeObject<T>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Resources/Data/LevelParameters", table + ".json")))!;

    private static HeuristicsData Weights(BotHeuristicsData data) =>
        new(data.WinWeight ?? 100, data.ExtraMoveWeight ?? 1, data.CaptureWeight ?? 2, data.StoreValueWeight ?? 2, data.BoostWeight ?? 0);
}
