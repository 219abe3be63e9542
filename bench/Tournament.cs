using Newtonsoft.Json;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;

namespace Bench;

/// <summary>
/// How strong the bots are. Each difficulty plays the one below it, and the strongest plays random moves; both sides
/// start equally often, with fixed seeds.
/// </summary>
static class Tournament
{
    private sealed record Player(string Name, HeuristicsData Heuristics, int Depth, float MinSkill, float MaxSkill, bool IsRandom = false, float Cull = 0);

    public static void Run(int matches)
    {
        Player[] styles = [.. Read<BotProfileConfigData>("BotProfileConfig").BotProfiles
            .Select(row => new Player(row.ProfileId!, Weights(row.Heuristics!), row.SearchDepth ?? 1, 100, 100, Cull: row.StandardMoveCullWeight ?? 0))];
        Player[] difficulties = [.. Read<AIDifficultyConfigData>("AIDifficultyConfig").AiDifficulties
            .Select(row => new Player(row.DifficultyId!, styles[^1].Heuristics, row.SearchDepthOverride ?? 1, row.MinBotDifficulty, row.MaxBotDifficulty, row.Filters!.Contains(MoveFilterType.Random)))];

        Console.WriteLine($"{matches} matches a pairing, each side starts every other one");
        for (var i = 1; i < difficulties.Length; i++) Report(difficulties[i], difficulties[i - 1], matches);
        Report(difficulties[^1], null, matches);
        Console.WriteLine();
        foreach (var style in styles) Report(style, styles.First(other => other.Name == "legacyBot"), matches);
    }

    private static void Report(Player player, Player? other, int matches)
    {
        var wins = 0;
        Parallel.For(0, matches, seed => { if (Play(player, other, seed)) Interlocked.Increment(ref wins); });
        Console.WriteLine($"{player.Name,-14} beats {other?.Name ?? "random moves",-14} {wins,5} of {matches}  ({100.0 * wins / matches:F1} %)");
    }

    private static bool Play(Player me, Player? other, int seed)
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
        var match = new MatchStateService();
        match.StartMatch(parameters);
        while (!match.CurrentMatchData.IsMatchCompleted())
        {
            match.Update();
            if (!match.IsWaitingForMove || !match.CurrentMatchData.TryGetLastTurn(out var turn) || !match.CurrentMatchData.TryGetLastBoardState(out var board)) continue;
            var player = turn.TurnPlayerId == "me" ? me : other;
            var move = player == null ? null : Choose(player, turn.TurnPlayerId!, match, board, random);
            if (move == null || !match.TrySubmitMove(move))
                while (!match.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = turn.TurnPlayerId, SlotIndex = random.Next(13) }))) { }
        }
        return match.CurrentMatchData.IsWinner("me");
    }

    /// <summary>A different start for every two matches, the same for both sides.</summary>
    private static CustomBoardLayout Opening(Random random)
    {
        int[] pits = [.. Enumerable.Range(0, 6).Select(_ => random.Next(3, 6))];
        return new([.. pits, 0, .. pits, 0]);
    }

    private static Move? Choose(Player player, string id, MatchStateService match, BoardStateData board, Random random)
    {
        var ranker = new MoveRanker(match.CurrentMatchData!, match.RuleHandlerRegistry.GetRuleHandlers(), player.Heuristics, id) { MaxDepth = player.Depth, StandardMoveCullWeight = player.Cull };
        var moves = ranker.RankMoves(board, new(TimeSpan.FromMinutes(1)), includeBoostMoves: false);
        var skill = new LegacySkillFilterData { BaseDifficultyPercentile = player.MinSkill + (player.MaxSkill - player.MinSkill) * random.NextSingle() };
        return FilteredMoveSelector.SelectMove(new(moves, match.CurrentMatchData!.MatchParameters, id, board), player.IsRandom ? [skill, new RandomConfig { Seed = random.Next() }] : [skill]);
    }

    private static T Read<T>(string table) =>
        JsonConvert.DeserializeObject<T>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Resources/Data/LevelParameters", table + ".json")))!;

    private static HeuristicsData Weights(BotHeuristicsData data) =>
        new(data.WinWeight ?? 100, data.ExtraMoveWeight ?? 1, data.CaptureWeight ?? 2, data.StoreValueWeight ?? 2, data.BoostWeight ?? 0);
}
