/*
 * Checks that the stone total moves from one processed board to the next by exactly what the move
 * accounts for. Check must see each move in order on the same instance, because it compares with
 * the board kept from the call before.
 */
using Varnolo.Match.Engine;

namespace Varnolo.Tests.Match;

/// <summary>Tracks the stones of a match from board to board. None may disappear or appear unless a rule says so.</summary>
sealed class StoneWatch(MatchStateService match)
{
    private BoardStateData? _board;

    public void Check(ProcessedMove move)
    {
        var before = _board;
        var after = move.ResultingBoardState;
        _board = after;
        if (before == null || move.MoveType is MoveType.StartMatch or MoveType.StartRound) return;

        // Burning removes its cost and the target slot's stones: cost 3 with 4 stones there gives
        // -7.
        var change = move.MovePlayed.MoveData switch
        {
            IncinerateMoveData burn => -burn.Cost - before.Slots[burn.TargetSlot].StoneCount,
            BoostMoveData boost => -boost.Cost,
            ScoreDrawMoveData draw => CountOf(draw.AddStonesBoardState),
            KeepPlayingMoveData answer => CountOf(answer.AddStonesBoardState!),
            VictoryCheatMoveData cheat => MissingTo(
                match.CurrentMatchData!.CurrentRoundParameters.TargetScore,
                before.Slots[cheat.IsWin ? BoardStateData.PlayerStore : BoardStateData.OpponentStore]),
            _ => 0,
        };
        Assert.Equal(CountOf(before) + change, CountOf(after));
        // Catches one stone lying in two slots, which equal totals would hide.
        Assert.Equal(CountOf(after), after.Slots.SelectMany(slot => slot.SlotEntities).DistinctBy(stone => stone.Id).Count());
    }

    private static int CountOf(BoardStateData board) => board.Slots.Sum(slot => slot.StoneCount);

    /// <summary>
    /// Target 40 with 38 stored gives 2; with 45 stored it still gives 1.
    /// </summary>
    private static int MissingTo(int target, SlotData store) => Math.Max(1, target - store.StoneCount);
}
