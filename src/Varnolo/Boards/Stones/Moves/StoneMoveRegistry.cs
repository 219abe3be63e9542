using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>
/// Animates moves with the stones. Each handler only assigns actions to stones. Moves that don't change any stones have no handler.
/// </summary>
internal sealed class StoneMoveRegistry(StoneTable table)
{
    private static readonly Dictionary<string, Action<StoneTable, ProcessedMove>> Handlers = new()
    {
        [MoveType.Sow] = SowMove.Show,
        [MoveType.Capture] = CaptureMove.Show,
        [MoveType.Boost] = BoostMove.Show,
        [MoveType.StartRound] = ShowStartRound,
        [MoveType.ScoreDraw] = static (table, move) => table.PopulateSlots(((ScoreDrawMoveData)move.MovePlayed.MoveData!).AddStonesBoardState),
        [MoveType.KeepPlaying] = ShowKeepPlaying,
        [MoveType.VictoryCheat] = ShowVictoryCheat,
    };

    public void HandleMove(ProcessedMove move)
    {
        if (Handlers.TryGetValue(move.MoveType, out var handler)) handler(table, move);
    }

    private static void ShowStartRound(StoneTable table, ProcessedMove move) => table.PopulateSlots(move.ResultingBoardState, delay: table.Clear());

    private static void ShowKeepPlaying(StoneTable table, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is KeepPlayingMoveData { KeepPlaying: true, AddStonesBoardState: { } addedStones }) table.PopulateSlots(addedStones);
    }

    private static void ShowVictoryCheat(StoneTable table, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not VictoryCheatMoveData cheat) return;
        var store = cheat.IsWin ? BoardStateData.PlayerStore : BoardStateData.OpponentStore;
        var slot = move.ResultingBoardState.Slots[store];
        var shownIds = table.Board.GetSlotAgent(store).GetAllStoneIds();
        slot.TryGetStoneEntities(out var stones);
        stones.RemoveAll(stone => shownIds.Contains(stone.Id));
        table.PopulateSlot(store, slot.WithStones(stones.ToArray()));
    }
}
