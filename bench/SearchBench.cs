using BenchmarkDotNet.Attributes;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine.Board;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;
using Varnolo.Match.Engine.Parameters;
using Varnolo.Match.Engine.Rules;

namespace Bench;

/// <summary>The bot's search from five fixed positions, one after the other: one operation is one answer.</summary>
public class SearchBench
{
    private static readonly int[][] Positions =
    [
        [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0],
        [0, 5, 5, 1, 6, 5, 2, 5, 0, 5, 6, 1, 5, 2],
        [3, 0, 7, 2, 0, 8, 9, 1, 6, 0, 2, 5, 0, 5],
        [1, 2, 0, 1, 3, 0, 17, 0, 4, 1, 0, 2, 1, 16],
        [9, 1, 0, 0, 2, 1, 12, 3, 0, 10, 0, 1, 2, 7],
    ];

    [Params(1, 2, 3, 4, 5, 6)]
    public int Depth { get; set; }

    [Params(false, true)]
    public bool OnAllCores { get; set; }

    [Params(false, true)]
    public bool Boosts { get; set; }

    private int _lookedAt;

    [Benchmark(OperationsPerInvoke = 5)]
    public int Answer()
    {
        _lookedAt = 0;
        foreach (var counts in Positions)
        {
            var parameters = new MatchParameters
            {
                PlayerId = "me",
                OpponentId = "other",
                RoundParameters = [new() { BoardLayout = new CustomBoardLayout(counts), TargetScore = 25 }],
                MatchModifiers = [new CaptureModifier(), new ExtraMoveModifier(), new BoostModifier()],
                DrawAddStonesLayout = new ClassicBoardLayout(1),
                PlayerMatchInventory = Items(),
                OpponentMatchInventory = Items(),
            };
            var board = BoardStateBuilder.BuildBoardState(counts);
            var match = new MatchData(parameters) { PlayedRounds = { new(0) { Turns = { new("me", 0, board) } } } };
            var ranker = new MoveRanker(match, new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers(), new(100, 1, 2, 2, 0), "me")
            {
                MaxDepth = Depth,
                Strategy = OnAllCores ? MinimaxEvaluationStrategy.HybridBatchedPruning : MinimaxEvaluationStrategy.SequentialWithEarlyPruning,
            };
            ranker.RankMoves(board, new(TimeSpan.FromMinutes(1)), Boosts);
            _lookedAt += ranker.PossibilitiesComputed;
        }
        return _lookedAt;
    }

    private static MatchInventory Items() => new()
    {
        Items = [.. new[] { BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne }.Select(static id => new MatchInventoryItem { Id = id, Count = 1 })],
    };
}
