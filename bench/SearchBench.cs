/*
 * Times MoveRanker on a fixed set of boards at growing depths, without and with boosts, prints a
 * table, and then times complete matches. Run builds the positions once, so their construction
 * isn't part of any measurement. Measure repeats Search over all of them and turns the counts into
 * averages, while Simulate plays matches through MatchSimulator instead. The player id in
 * CreatePosition has to agree with the one in Search, which ranks moves for "me".
 */
using System.Diagnostics;
using Levels.Simulation;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench;

/// <summary>
/// Measures, on one core, how long a bot takes to choose a move in five fixed positions, how many positions it evaluates per second, and how many whole matches
/// can be simulated per second.
/// </summary>
static class SearchBench
{
    private const int MaxDepth = 6;
    /// <summary>
    /// The loops compare the time with this only between whole passes or matches, so a slow depth
    /// runs for longer.
    /// </summary>
    private static readonly TimeSpan MinDuration = TimeSpan.FromSeconds(.5);

    private static readonly HeuristicsData Weights = new(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>
    /// Each row has 14 counts that add up to 48. Simulate takes its match parameters from the first
    /// row.
    /// </summary>
    private static readonly int[][] Boards =
    [
        [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0],
        [0, 5, 5, 1, 6, 5, 2, 5, 0, 5, 6, 1, 5, 2],
        [3, 0, 7, 2, 0, 8, 9, 1, 6, 0, 2, 5, 0, 5],
        [1, 2, 0, 1, 3, 0, 17, 0, 4, 1, 0, 2, 1, 16],
        [9, 1, 0, 0, 2, 1, 12, 3, 0, 10, 0, 1, 2, 7],
    ];

    private sealed record Position(MatchData Match, BoardStateData Board, IReadOnlyList<IRuleHandler> Rules);

    public static void Run()
    {
        Position[] positions = [.. Boards.Select(CreatePosition)];
        Console.WriteLine("                  counted boards             engine boards");
        Console.WriteLine("depth  boosts      move   positions/s         move   positions/s");
        foreach (var boosts in new[] { false, true })
        {
            for (var depth = 1; depth <= MaxDepth; depth++)
            {
                var countedBoards = Measure(positions, depth, boosts, countsStones: true);
                var engineBoards = Measure(positions, depth, boosts, countsStones: false);
                Console.WriteLine($"{depth,5}  {(boosts ? "yes" : "no"),6}  {countedBoards}    {engineBoards}");
            }
        }
        for (var depth = 1; depth <= 3; depth++) Console.WriteLine($"matches simulated at depth {depth}: {Simulate(depth),8:N0} a second");
    }

    private static double Simulate(int depth)
    {
        SimulatedPlayer bot = new(Weights, depth) { Skill = new() { BaseDifficultyPercentile = 80 }, Shuffles = true };
        var simulator = new MatchSimulator(CreatePosition(Boards[0]).Match.MatchParameters, bot, bot);
        var matches = 0;
        var since = Stopwatch.GetTimestamp();
        // The running count is also the argument of Play, so each match gets a different number:
        // 0, 1, 2 and so on.
        for (; Stopwatch.GetElapsedTime(since) < MinDuration; matches++) simulator.Play(matches);
        // Divides by the time really taken, because the last match ends after the minimum.
        return matches / Stopwatch.GetElapsedTime(since).TotalSeconds;
    }

    private static string Measure(Position[] positions, int depth, bool boosts, bool countsStones)
    {
        // Warm up.
        foreach (var position in positions) Search(position, depth, boosts, countsStones);
        var evaluated = 0L;
        var searches = 0;
        var since = Stopwatch.GetTimestamp();
        do
        {
            // Complete passes search every position equally often, however long each one takes.
            foreach (var position in positions) evaluated += Search(position, depth, boosts, countsStones);
            searches += positions.Length;
        }
        while (Stopwatch.GetElapsedTime(since) < MinDuration);
        var seconds = Stopwatch.GetElapsedTime(since).TotalSeconds;
        // For example, 50 searches in 0.5 s that evaluate 1,000,000 positions give 10 ms and
        // 2,000,000 a second.
        return $"{1000 * seconds / searches,8:F3} ms  {evaluated / seconds,11:N0}";
    }

    /// <summary>Returns the number of positions evaluated.</summary>
    private static long Search(Position position, int depth, bool boosts, bool countsStones)
    {
        // With a new ranker for each search, PossibilitiesComputed covers that search alone, so
        // Measure can add up the results.
        var ranker = new MoveRanker(position.Match, position.Rules, Weights, "me") { MaxDepth = depth, CountsStones = countsStones };
        ranker.RankMoves(position.Board, new(TimeSpan.FromMinutes(1)), boosts);
        return ranker.PossibilitiesComputed;
    }

    private static Position CreatePosition(int[] counts)
    {
        var parameters = new MatchParameters
        {
            PlayerId = "me",
            OpponentId = "other",
            RoundParameters = [new() { BoardLayout = new CustomBoardLayout(counts), TargetScore = 25 }],
            MatchModifiers = [new CaptureModifier(), new ExtraMoveModifier(), new BoostModifier()],
            DrawAddStonesLayout = new ClassicBoardLayout(1),
            PlayerMatchInventory = CreateInventory(),
            OpponentMatchInventory = CreateInventory(),
        };
        var board = BoardStateBuilder.BuildBoardState(counts);
        // The match has one round, whose single turn already holds the board. Search passes the
        // same board object to the ranker, so both describe the same situation.
        return new(
            new(parameters) { PlayedRounds = { new(0) { Turns = { new("me", 0, board) } } } },
            board,
            new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers());
    }

    private static MatchInventory CreateInventory() => new()
    {
        Items = [.. new[] { BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne }
            .Select(static id => new MatchInventoryItem { Id = id, Count = 1 })],
    };
}
