using Varnolo.Boards;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Marks the player's pits whose sow wins another turn or captures. The marks go with his first move.</summary>
internal sealed class MoveHighlightDisplay(Board board)
{
    public void ShowPlayerTurn()
    {
        var (flow, show) = (board.Flow, board.Show);
        if (flow.Terms is not { } terms) return;
        var (side, stones) = (flow.Players[0].Side, flow.State.ToCounts());
        for (var pit = side * BoardState.Side; pit < side * BoardState.Side + BoardState.Pits; pit++)
        {
            if (stones[pit] == 0) continue;
            var (after, end) = ((int[])stones.Clone(), pit);
            after[pit] = 0;
            for (var count = stones[pit]; count > 0; count--) after[end = BoardRing.Next(end, side)]++;
            var slot = show.Skin.GetSlotAgent(show.Turn(pit));
            if (terms.HasFreeTurns && !BoardRing.IsPit(end)) slot.ShowExtraMoveHint();
            else if (terms.HasCaptures && BoardRing.Captures(after, side, end)) slot.ShowCaptureHint();
        }
    }

    /// <summary>Lights up all that can be sown, for whoever taps in vain.</summary>
    public void Invite()
    {
        var stones = board.Flow.State.ToCounts();
        foreach (var slot in board.Show.Skin.Slots.Take(BoardState.Pits))
            if (stones[board.Show.Turn(slot.SlotIndex)] > 0) slot.PlayInvitation();
    }
}
