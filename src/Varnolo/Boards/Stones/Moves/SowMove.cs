using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>
/// Makes the stones of a pit rise in turn, gather above it and travel together. Each stone goes one slot further than the one before.
/// </summary>
internal static class SowMove
{
    public static void Show(StoneAnimator animator, ProcessedMove move)
    {
        var pit = ((SowMoveData)move.MovePlayed.MoveData!).SlotIndex;
        var side = pit > BoardStateData.PlayerStore ? BoardSide.OpponentSide : BoardSide.PlayerSide;

        // The match sows a pit's stones in the order of their ids.
        var stones = animator.Board.ReleaseAllStoneAgentsForSlot(pit);
        stones.Sort(string.CompareOrdinal);

        var path = StoneSowAction.CalculateSlotPath(move.ResultingBoardState, pit, stones.Count, side);
        var delay = animator.Speed.GetEffectiveStoneLaunchDelay();
        foreach (var (i, agent) in animator.TakeAgents(stones))
            agent.SetAction(new StoneSowAction(animator.Board, animator.Speed)
            {
                StartSlot = pit,
                Path = path.GetRange(0, i + 1),
                IsLastStone = i == stones.Count - 1,
                IndividualDelay = delay * i,
                MaxStaggerTime = delay * (stones.Count - 1),
            });
    }
}
