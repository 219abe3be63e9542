/*
 * Plays moves that change a player's match inventory, leaving both the check and the change to
 * InventoryChange.
 */
using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>Adds or removes items that a player can use during a match. The board doesn't change.</summary>
internal sealed class MatchInventoryHandler : IMoveHandler
{
    public string MoveType => MoveTypes.Inventory;

    /// <summary>
    /// The inventory is chosen by the move's PlayerId, here and in Execute, so the one checked is
    /// the one changed.
    /// </summary>
    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) =>
        data is InventoryChangeMoveData change && InventoryChange.CanPlay(match.MatchParameters.GetInventory(data.PlayerId), change);

    public ProcessedMove Execute(BoardStateData board, MatchData match, Move move)
    {
        if (move.MoveData is not InventoryChangeMoveData change)
            throw new InvalidOperationException($"[MatchInventoryHandler] No handler for move of type {move.MoveType} found");
        InventoryChange.Execute(match.MatchParameters.GetInventory(change.PlayerId), change);
        // The same board is passed on, since only the inventory changes.
        return new ProcessedMove(move, board);
    }
}
