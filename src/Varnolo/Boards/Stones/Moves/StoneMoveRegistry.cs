/*
 * Looks up a move's type in a table and runs its handler, which works through the shared animator
 * and returns without waiting for the stones to arrive. Sowing, captures and boosts have their own
 * classes, while the handlers here mainly drop stones into slots.
 */
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>
/// Animates moves with the stones. Each handler only assigns actions to stones. Moves that don't change any stones have no handler.
/// </summary>
internal sealed class StoneMoveRegistry(StoneAnimator animator)
{
    private static readonly Dictionary<string, Action<StoneAnimator, ProcessedMove>> Handlers = new()
    {
        [MoveType.Sow] = SowMove.Show,
        [MoveType.Capture] = CaptureMove.Show,
        [MoveType.Boost] = BoostMove.Show,
        [MoveType.StartRound] = ShowStartRound,
        [MoveType.ScoreDraw] = static (animator, move) => animator.PopulateSlots(((ScoreDrawMoveData)move.MovePlayed.MoveData!).AddStonesBoardState),
        [MoveType.KeepPlaying] = ShowKeepPlaying,
        [MoveType.VictoryCheat] = ShowVictoryCheat,
    };

    public void HandleMove(ProcessedMove move)
    {
        if (Handlers.TryGetValue(move.MoveType, out var handler)) handler(animator, move);
    }

    private static void ShowStartRound(StoneAnimator animator, ProcessedMove move)
    {
        var secondsToClear = animator.Clear();
        // Clear acts on all active agents, so it runs before new ones are pulled from the pool.
        // Its duration makes the new stones start higher and land later; on an empty board it's 0.
        animator.PopulateSlots(move.ResultingBoardState, delay: secondsToClear);
    }

    private static void ShowKeepPlaying(StoneAnimator animator, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is KeepPlayingMoveData { KeepPlaying: true, AddStonesBoardState: { } addedStones }) animator.PopulateSlots(addedStones);
    }

    private static void ShowVictoryCheat(StoneAnimator animator, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not VictoryCheatMoveData cheat) return;
        var store = cheat.IsWin ? BoardStateData.PlayerStore : BoardStateData.OpponentStore;
        var slot = move.ResultingBoardState.Slots[store];
        var shownIds = animator.Board.GetSlotAgent(store).GetAllStoneIds();
        var stones = slot.GetStones();
        // The resulting store also contains stones that are already on the screen. Only the others
        // may fall in, or the shown ones would drop a second time.
        stones.RemoveAll(stone => shownIds.Contains(stone.Id));
        animator.PopulateSlot(store, slot.WithStones(stones.ToArray()));
    }
}
