using Stagix;
using Varnolo.Boards.Stones;

namespace Varnolo.Boards;

/// <summary>Second names for members of the board, most of which speak of the match when they mean a round.</summary>
public static class BoardNames
{
    extension(BoardSkin board)
    {
        public void PlayerWonMatchAnimation(bool isLastRound = false) => board.ShowRoundWinner(isPlayer: true, isLastRound);
        public void OpponentWonMatchAnimation(bool isLastRound = false) => board.ShowRoundWinner(isPlayer: false, isLastRound);
        public void RestartMatchAnimation() => board.HideRoundWinner();
    }

    extension(BoardViewController view)
    {
        internal StoneEntityAgentPool AgentPool => view.BoardController.StoneAgentPool;
    }

    /// <summary>Replaces the pool from which the slots take their stones.</summary>
    public static void SetStoneAgentPool(this BoardController controller, StoneEntityAgentPool pool)
    {
        controller.StoneAgentPool = pool;
        foreach (var slot in controller.Node.AllBelow<SlotAgent>(onlyActive: false)) slot.StoneAgentPool = pool;
    }
}
