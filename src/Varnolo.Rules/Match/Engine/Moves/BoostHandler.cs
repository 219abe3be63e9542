namespace Varnolo.Match.Engine;

/// <summary>Plays boosts. Each boost can be used once per turn, uses up one item and may cost stones.</summary>
internal sealed class BoostHandler : IMoveHandler
{
    public string MoveType => Engine.MoveType.Boost;

    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data)
    {
        if (data is not BoostMoveData move || BoostRule.Find(move.BoostType) is not { } boost) return false;
        var parameters = match.MatchParameters;
        return BoostModifier.Find(parameters)?.IsEnabledFor(move.PlayerId, parameters) == true
            && IsPaymentValid(board, parameters, move)
            && BoardStateOperations.IsSlot(move.TargetSlot) && BoardStateOperations.IsPlayableSlot(move.TargetSlot)
            && boost.CanHit(board, move.TargetSlot)
            && !(match.TryGetLastTurn(out var turn) && turn.TurnContainsBoost(boost.Type));
    }

    public BoardStateData Execute(BoardStateData board, MatchData match, Move move)
    {
        if (move.MoveData is not BoostMoveData data) throw new InvalidOperationException($"[BoostHandler] No handler for boost of type {move.MoveType} found");
        InventoryChange.Execute(match.MatchParameters.GetInventory(data.PlayerId), data.InventoryChangeData!);
        return Apply(board, data);
    }

    /// <summary>The board after the boost has been paid for and applied.</summary>
    public static BoardStateData Apply(BoardStateData board, BoostMoveData data) =>
        BoostRule.Find(data.BoostType) is { } boost
            ? boost.Effect(DestroyRandomStones.Execute(board, data.PlayerStoreSlot, data.Cost), data)
            : throw new InvalidOperationException($"[BoostHandler] No handler for a boost of type {data.BoostType} found");

    // Boosts also come from other machines, so the paying store, the price and the item used are all checked.
    private static bool IsPaymentValid(BoardStateData board, MatchParameters parameters, BoostMoveData data) =>
        data.PlayerStoreSlot == BoardStateOperations.GetStoreSlotIndex(BoardStateOperations.GetBoardSideForPlayer(data.PlayerId, parameters))
        && data.Cost == BoostMoves.GetCost(data.BoostType!, parameters) && DestroyRandomStones.CanPlay(board, data.PlayerStoreSlot, data.Cost)
        && data.InventoryChangeData is { InventoryChangeAmount: -1 } change && change.InventoryType == data.BoostType
        && InventoryChange.CanPlay(parameters.GetInventory(data.PlayerId), change);
}
