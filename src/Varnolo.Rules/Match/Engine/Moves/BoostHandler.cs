/*
 * Checks and plays boost moves. CanPlay tests the boost, the payment, the target and the turn
 * without changing anything. Execute then takes the item from the player's inventory and returns
 * the board that Apply computes. It doesn't repeat those checks, so CanPlay must have accepted the
 * move first. BoostMoves also uses Apply for previews, which leave the inventory alone.
 */
using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>Plays boosts. Each boost can be used once per turn, uses up one item and may cost stones.</summary>
internal sealed class BoostHandler : IMoveHandler
{
    public string MoveType => MoveTypes.Boost;

    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data)
    {
        if (data is not BoostMoveData move || BoostRule.Find(move.BoostType) is not { } boost) return false;
        var parameters = match.MatchParameters;
        // A match without a boost modifier gives null here, which also rejects the move.
        if (BoostModifier.Find(parameters)?.IsEnabledFor(move.PlayerId, parameters) != true) return false;
        if (!IsPaymentValid(board, parameters, move)) return false;

        // The index must pass IsSlot before the other checks use it, as it comes from the move.
        var isPit = BoardStateOperations.IsSlot(move.TargetSlot) && BoardStateOperations.IsPlayableSlot(move.TargetSlot);
        if (!isPit || !boost.CanHit(board, move.TargetSlot)) return false;

        // Before the first turn exists, no boost counts as used.
        var isAlreadyUsed = match.TryGetLastTurn(out var turn) && turn.TurnContainsBoost(boost.Type);
        return !isAlreadyUsed;
    }

    public ProcessedMove Execute(BoardStateData board, MatchData match, Move move)
    {
        if (move.MoveData is not BoostMoveData data)
            throw new InvalidOperationException($"[BoostHandler] No handler for boost of type {move.MoveType} found");
        InventoryChange.Execute(match.MatchParameters.GetInventory(data.PlayerId), data.InventoryChangeData!);
        return new ProcessedMove(move, Apply(board, data));
    }

    /// <summary>The board after the boost has been paid for and applied.</summary>
    public static BoardStateData Apply(BoardStateData board, BoostMoveData data)
    {
        if (BoostRule.Find(data.BoostType) is not { } boost)
            throw new InvalidOperationException($"[BoostHandler] No handler for a boost of type {data.BoostType} found");
        // Payment comes first, so the effect works on a store that is already reduced.
        var paidBoard = DestroyRandomStones.Execute(board, data.PlayerStoreSlot, data.Cost);
        return boost.Effect(paidBoard, data);
    }

    // Boosts also come from other machines, so the paying store, the price and the item used are all checked.
    private static bool IsPaymentValid(BoardStateData board, MatchParameters parameters, BoostMoveData data)
    {
        var ownSide = BoardStateOperations.GetBoardSideForPlayer(data.PlayerId, parameters);
        if (data.PlayerStoreSlot != BoardStateOperations.GetStoreSlotIndex(ownSide)) return false;
        // The price must match exactly: if the match sets 3, a move that states 2 is rejected, and
        // so is one that states 4.
        if (data.Cost != BoostMoves.GetCost(data.BoostType!, parameters)) return false;
        if (!DestroyRandomStones.CanPlay(board, data.PlayerStoreSlot, data.Cost)) return false;

        // Exactly one item of the boost's own type must be used up.
        return data.InventoryChangeData is { InventoryChangeAmount: -1 } change
            && change.InventoryType == data.BoostType
            && InventoryChange.CanPlay(parameters.GetInventory(data.PlayerId), change);
    }
}
