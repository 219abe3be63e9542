using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>
/// Finds the pit that a stuck player should sow: the one with the highest immediate gain. "YNWA" is the name of this hint in the levels' data.
/// </summary>
public static class YNWAHintOperations
{
    private static readonly HeuristicsData Weights = new(WinWeight: 10, ExtraMoveWeight: 4, CaptureWeight: 3, StoreValueWeight: 2, BoostWeight: 0);
    private static readonly TimeSpan ThinkingTime = TimeSpan.FromSeconds(2);

    /// <summary>Returns the best pit to sow, or −1 if there is none. Works on a copy, so the match can continue.</summary>
    public static async Task<int> GetBestMoveForYNWAHintAsync(MatchData? match, IReadOnlyList<IRuleHandler> rules)
    {
        if (!match.TryGetLastBoardState(out var board)) return -1;
        try
        {
            var parameters = match!.MatchParameters;
            var side = BoardStateOperations.GetBoardSideForPlayer(parameters.PlayerId, parameters);
            var ranker = new MoveRanker(match, rules, Weights, parameters.PlayerId);
            var moves = await ranker.GetRankedMoves(board, new(ThinkingTime), includeBoostMoves: false);
            var pits = moves.Select(static move => move.Move.MoveData).OfType<SowMoveData>().Select(static sow => sow.SlotIndex);
            return pits.FirstOrDefault(pit => IsValidPlayerSlot(pit, board, side), -1);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[YNWAHintOperations] Error calculating best move");
            return -1;
        }
    }

    /// <summary>Whether the slot is a pit on this side with stones to sow.</summary>
    public static bool IsValidPlayerSlot(int slotIndex, BoardStateData board, string playerBoardSide)
    {
        if (!BoardStateOperations.IsSlot(slotIndex)) return false;
        var slot = board.Slots[slotIndex];
        return !slot.IsStore && slot.StoneCount > 0 && slot.BoardSide == playerBoardSide;
    }
}
