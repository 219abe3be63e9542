/*
 * Checks that the faster ways to calculate a match agree with the real engine. One test ranks
 * moves on random boards with and without stone counting, another plays whole matches in the
 * simulator and in the engine, and a third adds a rule of its own to see that the search applies
 * it. The random cases derive from a seed, so a failing case can be repeated by its number.
 */
using Bench.Levels;
using Levels.Simulation;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

public class SearchTests
{
    /// <summary>For any board, rules and bot, the fast search, which only counts stones, must find the same moves and scores as the engine.</summary>
    [Fact]
    public void Stone_counting_ranks_moves_exactly_like_the_engine()
    {
        for (var seed = 0; seed < 300; seed++) RankBothWays(seed);
    }

    private static void RankBothWays(int seed)
    {
        // All random values are drawn before Rank is called, so both rankings get the same
        // position and settings. Drawing one inside Rank would give the second call a different
        // value.
        var random = new Random(seed);
        // A modifier is left out in one of five cases, so the searches also meet incomplete sets
        // of rules.
        var parameters = On(Board(random), target: random.Next(10, 30), [.. new IMatchModifier[]
        {
            new CaptureModifier(), new ExtraMoveModifier(), new BoostModifier { BoostCosts = { [BoostType.Swap] = 2 } },
        }.Where(_ => random.Next(5) != 0)]);
        parameters.OpponentMatchInventory!.Items!.Reverse();
        var player = random.Next(2) == 0 ? Me : Other;
        var board = BoardStateBuilder.BuildBoardState(parameters.RoundParameters[0].BoardLayout);
        // One board in eight gets an entity that isn't a stone, which a search that only counts
        // stones can't express as a count.
        if (random.Next(8) == 0) board = WithHazard(board, random.Next(6));
        // The history holds a single turn, which tells the rankers whose move it is and on which
        // board.
        var match = new MatchData(parameters) { PlayedRounds = { new(0) { Turns = { new(player, 0, board) } } } };
        var weights = new HeuristicsData(random.Next(100), random.Next(-2, 5), random.Next(-2, 5) / 2f, random.Next(1, 4), random.Next(3));
        var depth = random.Next(1, 5);
        var cull = random.Next(-1, 3) / 2f;
        var strategy = (MinimaxEvaluationStrategy)random.Next(3);
        var includesBoosts = random.Next(2) == 0;

        Assert.Equal(Rank(countsStones: false), Rank(countsStones: true));

        // Describes a ranking as text: the seed, the number of possibilities computed, then the
        // moves in order with their scores. Equal texts mean that both searches also did the same
        // amount of work. The R format keeps the full precision of a score, so small rounding
        // differences show up.
        string Rank(bool countsStones)
        {
            var ranker = new MoveRanker(match, new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers(), weights, player)
            {
                MaxDepth = depth, StandardMoveCullWeight = cull, Strategy = strategy, CountsStones = countsStones,
            };
            // The time limit is far longer than a search needs. If it ran out, the result would
            // depend on the speed of the machine.
            var moves = ranker.RankMoves(board, new(TimeSpan.FromMinutes(5)), includesBoosts);
            return $"{seed}: {ranker.PossibilitiesComputed} " + string.Join(' ', moves.Select(static move => $"{move.Move.MoveData switch
            {
                SowMoveData sow => $"{sow.SlotIndex}",
                BoostMoveData boost => $"{boost.BoostType}{boost.TargetSlot}",
                _ => "?",
            }}={move.HeuristicScore:R}{(move.HandsOverRound ? "!" : "")}"));
        }
    }

    /// <summary>Bots must follow every rule of the engine. Here, every third turn gives nine stones to the player who moves.</summary>
    [Theory]
    [InlineData(0, 2, 0)]
    [InlineData(1, 2, -9)]
    [InlineData(2, 1, 9)]
    public void A_search_applies_additional_rules_at_the_right_turn(int turn, int depth, int gain)
    {
        // The added rule applies at turns 2, 5, 8 and so on. From turn 0, a depth of 2 covers
        // turns 0 and 1, so nothing changes. From turn 1 it reaches turn 2, where the opponent
        // gets the nine stones, hence -9. From turn 2, a depth of 1 is enough for Me to get them,
        // hence 9.
        var parameters = Parameters();
        var board = BoardStateBuilder.BuildBoardState(parameters.RoundParameters[0].BoardLayout);
        var match = new MatchData(parameters) { PlayedRounds = { new(0) { Turns = { new(Me, turn, board) } } } };
        var rules = new RuleHandlerRegistry(new(null), parameters).GetRuleHandlers();
        // The difference between the two searches cancels out what sowing itself is worth.
        Assert.Equal(gain, FindBest([.. rules, new ThirdTurnHandler()]) - FindBest(rules));

        // The first ranked move is the best one. With a weight of 1 for stones in the store, nine
        // more stones change the score by exactly 9.
        float FindBest(IReadOnlyList<IRuleHandler> rules) =>
            new MoveRanker(match, rules, new() { StoreValueWeight = 1 }, Me) { MaxDepth = depth }
                .RankMoves(board, new(TimeSpan.FromMinutes(5)), includeBoostMoves: false)[0].HeuristicScore;
    }

    private sealed class ThirdTurnHandler : IRuleHandler
    {
        public string MoveType => "ThirdTurn";

        public bool CanPlay(MatchData match) => match.TryGetLastTurn(out var turn) && turn.Index % 3 == 2;

        public void Execute(MatchData match)
        {
            if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
            var stones = new int[BoardStateData.SlotCount];
            stones[turn.TurnPlayerId == Me ? BoardStateData.PlayerStore : BoardStateData.OpponentStore] = 9;
            // Adds a board that is empty except for the nine stones in the mover's store to the
            // last board, and records the result as a move in the history.
            match.Append(MoveType, new(), board.PlusStones(BoardStateBuilder.BuildBoardState(stones)));
        }
    }

    private static BoardStateData WithHazard(BoardStateData board, int pit)
    {
        var slot = board.Slots[pit];
        return board.With(pit, new(slot.BoardSide, slot.SlotType, slot.SlotEntities.Add(new("hazard", SlotEntityType.Hazard))));
    }

    /// <summary>Compares whole matches between two bots without random choices, once simulated and once played in the engine.</summary>
    [Fact]
    public void A_simulated_match_has_the_same_result_as_a_played_one()
    {
        for (var seed = 0; seed < 40; seed++) PlayBothWays(seed);
    }

    /// <summary>
    /// Plays the match in the simulator first and then in the engine, where a ranker with the bot's
    /// settings picks the moves. Both sides use the same bot. In the custom layouts, slots 3 and 10
    /// get 4 stones, one pit on each side.
    /// </summary>
    private static void PlayBothWays(int seed)
    {
        var random = new Random(seed);
        var parameters = Parameters(
            rounds: 3, target: random.Next(10, 25), new CaptureModifier(), new ExtraMoveModifier(), new AlternatingStartingPlayerModifier());
        // Even seeds play with boosts. The condition has to match includeBoostMoves below, or the
        // engine's bot would consider other moves than the rules allow.
        if (seed % 2 == 0) parameters.MatchModifiers!.Add(new BoostModifier());

        // Leave stones on both sides, because a side that starts empty would be given random ones.
        foreach (var round in parameters.RoundParameters)
            round.BoardLayout = new CustomBoardLayout([.. Board(random).Select(static (count, slot) => slot % 7 == 3 ? 4 : count)]);
        SimulatedPlayer bot = new(
            new(WinWeight: 50, ExtraMoveWeight: 2, CaptureWeight: 1, StoreValueWeight: 2, BoostWeight: 1), SearchDepth: random.Next(1, 4));
        var simulator = new MatchSimulator(parameters, bot, bot);
        var simulated = simulator.Play(seed);

        var state = new MatchStateService();
        state.StartMatch(parameters);
        while (!state.CurrentMatchData.IsMatchCompleted())
        {
            // Update moves the engine forward until it waits for a player. Until then there is no
            // move to choose, so the loop goes round again.
            state.Update();
            if (!state.IsWaitingForMove || !state.CurrentMatchData.TryGetLastTurn(out var turn) || !state.CurrentMatchData.TryGetLastBoardState(out var board))
                continue;
            // Created anew for each move, because the search starts from the match as it stands
            // now and from the player on turn.
            var ranker = new MoveRanker(state.CurrentMatchData!, state.RuleHandlerRegistry.GetRuleHandlers(), bot.Heuristics, turn.TurnPlayerId)
            {
                MaxDepth = bot.SearchDepth, Strategy = MinimaxEvaluationStrategy.HybridBatchedPruning,
            };
            Assert.True(state.TrySubmitMove(ranker.RankMoves(board, new(TimeSpan.FromMinutes(5)), includeBoostMoves: seed % 2 == 0)[0].Move));
        }
        state.CurrentMatchData.TryGetEnd(out var end);
        var played = (EndMatchMoveData)end!.MovePlayed.MoveData!;
        Assert.Equal(played.WinningPlayerId, simulated.WinningPlayerId);
        // The engine's moves name a player and the simulated ones don't. Clearing PlayerId lets
        // the records be compared by their other values.
        Assert.Equal(played.EndRoundMoves.Select(static round => round with { PlayerId = null }), simulated.EndRoundMoves);

        var points = new ScoringPoints(30, 4, 10, 15, 0, 3, 3, 0);
        Assert.Equal(
            StarScoringOperations.GetStarPoints(points, state.CurrentMatchData!, Me), SimulatedStars.GetStarPoints(points, simulated, simulator.Rounds));
    }

    /// <summary>
    /// Creates random stone counts that include empty and very full pits. With maxStones = 2, a pit
    /// draws -1, 0 or 1, and negative values become 0, so two of three pits are empty. One pit in
    /// twenty gets 12 more, which can make sowing go all the way round, as 13 stones do. Stores get
    /// 0 to 11.
    /// </summary>
    private static int[] Board(Random random)
    {
        var maxStones = random.Next(2, 9);
        return [.. Enumerable.Range(0, BoardStateData.SlotCount)
            .Select(slot => BoardStateOperations.IsPlayableSlot(slot)
                ? Math.Max(0, random.Next(-1, maxStones)) + (random.Next(20) == 0 ? 12 : 0)
                : random.Next(12))];
    }
}
