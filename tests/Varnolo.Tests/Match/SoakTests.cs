using Varnolo.Match.Engine.Board;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;
using Varnolo.Match.Engine.Parameters;

namespace Varnolo.Tests.Match;

/// <summary>Thousands of whole matches between players who know the rules and nothing else.</summary>
public class SoakTests
{
    private const int Matches = 1500;
    private const int MostFrames = 60_000;

    [Fact]
    public void Every_match_ends_and_no_stone_is_lost()
    {
        using var log = new ErrorLog();
        Parallel.For(0, Matches, seed => Play(new(seed), seed));
        // A tie is rare but no fault, though the log calls it one.
        Assert.DoesNotContain(log.Errors, static line => !line.StartsWith("[MatchStateService] Tie.", StringComparison.Ordinal));
    }

    private static void Play(Random random, int seed)
    {
        var table = new MatchTable();
        var stones = new StoneCount();
        table.State.OnMove += stones.Check;
        table.Core.StartMatch(Parameters(random));

        var frame = 0;
        for (; !table.State.CurrentMatchData.IsMatchCompleted(); frame++)
        {
            Assert.True(frame < MostFrames, $"Match {seed} does not end");
            if (random.Next(12) == 0) table.IsBusy = random.Next(2) == 0;
            table.Hooks.Tick(.05f);
            if (!table.IsBusy && random.Next(3) == 0 && ChooseMove(table, random) is { } move) table.TrySubmitMove(move);
        }
        table.IsBusy = false;
        table.Settle(200);
        Assert.Equal(MoveType.EndMatch, table.ShownTypes.Last());
        Assert.False(table.Hooks.IsWatched);
    }

    private static MatchParameters Parameters(Random random)
    {
        var parameters = MatchTable.Parameters(random.Next(1, 4), random.Next(12, 30), [.. new IMatchModifier[]
        {
            new CaptureModifier(), new ExtraMoveModifier(), new BoostModifier(), new KeepPlayingModifier(),
            new AlternatingStartingPlayerModifier(), new TimedModeModifier(2, 1),
        }.Where(_ => random.Next(3) != 0)]);
        parameters.DrawAddStonesLayout = random.Next(2) == 0 ? new RandomBoardLayout(1, 2) : new DistributedBoardLayout(2);
        parameters.StartingPlayerId = random.Next(2) == 0 ? MatchTable.Me : MatchTable.Other;
        return parameters;
    }

    private static Move? ChooseMove(MatchTable table, Random random)
    {
        // These two may come at any moment.
        switch (random.Next(300))
        {
            case < 5: return new(MoveType.Inventory, new InventoryChangeMoveData { PlayerId = MatchTable.Me, InventoryType = BoostType.Swap, InventoryChangeAmount = 1 });
            case 5: return new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = MatchTable.Me, IsWin = random.Next(2) == 0 });
        }
        if (table.State.GetCurrentPhase() == RoundPhase.EndRound)
            return new(MoveType.KeepPlaying, new KeepPlayingMoveData
            {
                PlayerId = MatchTable.Me,
                KeepPlaying = random.Next(2) == 0,
                NewTargetScore = table.State.CurrentMatchData!.CurrentRoundParameters.TargetScore + 5,
                KeepPlayingTokenData = new() { InventoryType = BoostType.KeepPlayingToken, InventoryChangeAmount = -1 },
            });
        if (!table.State.IsWaitingForMove || !table.State.CurrentMatchData.TryGetLastTurn(out var turn)) return null;

        var player = turn.TurnPlayerId!;
        var side = BoardStateOperations.GetBoardSideForPlayer(player, table.State.CurrentMatchData!.MatchParameters);
        Assert.False(BoardStateOperations.IsSideEmpty(turn.GetBoardBefore(turn.Moves.Count), side), "Who is to move has no stones");
        string[] boosts = [BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne];
        return random.Next(6) == 0
            ? table.BoostMove(player, boosts[random.Next(4)], random.Next(14))
            : MatchTable.SowMove(player, random.Next(6) + (player == MatchTable.Me ? 0 : 7));
    }

    /// <summary>Follows the stones of one match from board to board.</summary>
    private sealed class StoneCount
    {
        private int _expected;

        public void Check(ProcessedMove move)
        {
            var stones = move.ResultingBoardState.Slots.Sum(slot => slot.StoneCount);
            var ids = move.ResultingBoardState.Slots.SelectMany(slot => slot.SlotEntities).Select(stone => stone.Id).Distinct().Count();
            Assert.Equal(stones, ids);
            var changed = move.MovePlayed.MoveData switch
            {
                StartMatchMoveData or StartRoundMoveData => stones - _expected,
                ScoreDrawMoveData draw => CountOf(draw.AddStonesBoardState),
                KeepPlayingMoveData answer => CountOf(answer.AddStonesBoardState!),
                IncinerateMoveData => stones - _expected is < -1 and var burnt ? burnt : 0,
                BackOneMoveData or SwapMoveData => -1,
                VictoryCheatMoveData => Math.Max(1, stones - _expected),
                _ => 0,
            };
            Assert.Equal(_expected + changed, stones);
            _expected = stones;
        }

        private static int CountOf(BoardStateData board) => board.Slots.Sum(slot => slot.StoneCount);
    }
}
