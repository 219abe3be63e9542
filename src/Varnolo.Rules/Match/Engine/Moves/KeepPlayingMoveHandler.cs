namespace Varnolo.Match.Engine;

/// <summary>
/// Handles the local player's decision after a lost round: give up, or continue with more stones and a higher target. Either choice uses up a token.
/// </summary>
internal sealed class KeepPlayingMoveHandler : IMoveHandler
{
    private const int DefaultAddedStones = 20;

    public string MoveType => Engine.MoveType.KeepPlaying;

    /// <summary>Both the offer and the token belong to the local player, so a remote player can't submit this move.</summary>
    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) =>
        data is KeepPlayingMoveData && data.PlayerId == match.MatchParameters.PlayerId && match.CanKeepPlayingBeUsed();

    /// <summary>
    /// Applies the decision. Adds the turn player and the new stones to the move's data, and replaces the offered target with the one that applies.
    /// </summary>
    public BoardStateData Execute(BoardStateData board, MatchData match, Move move)
    {
        if (move.MoveData is not KeepPlayingMoveData data)
            throw new InvalidOperationException($"[KeepPlayingMoveHandler] No handler for boost of type {move.MoveType} found");
        if (match.TryGetLastTurn(out var turn)) data.TurnPlayerId = turn.TurnPlayerId;

        var parameters = match.MatchParameters;
        if (parameters.FindModifier(MatchModifierType.KeepPlaying) is not KeepPlayingModifier modifier)
        {
            Log.Error("[KeepPlayingMove] No Keep Playing Match Modifier found");
            return board;
        }

        InventoryChange.Execute(parameters.PlayerMatchInventory, data.KeepPlayingTokenData);
        if (!data.KeepPlaying)
        {
            data.AddStonesBoardState = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
            return board;
        }

        InventoryChange.Execute(parameters.PlayerMatchInventory, data.BoostChangeData);
        data.AddStonesBoardState = BuildAddedStones(board, modifier);
        // Add the stones first. Some may go to the opponent's store, on which the new target depends.
        board = board.PlusStones(data.AddStonesBoardState);
        var offeredTarget = data.NewTargetScore;
        var target = RaiseTarget(board, match.CurrentRoundParameters.TargetScore, offeredTarget);
        data.NewTargetScore = target;
        match.CurrentRoundParameters.TargetScore = target;
        return board;
    }

    /// <summary>The stones that are added to the board when the round continues.</summary>
    internal static BoardStateData BuildAddedStones(BoardStateData board, KeepPlayingModifier modifier) =>
        BoardStateBuilder.BuildAddedStones(board, modifier.AddStonesLayout ?? new DistributedBoardLayout(DefaultAddedStones));

    /// <summary>
    /// Returns the new target. If the opponent's store has already reached it, they would immediately win again, so the target is their store
    /// plus the increase instead.
    /// </summary>
    /// <param name="board">The board including the added stones.</param>
    internal static int RaiseTarget(BoardStateData board, int target, int newTarget) =>
        RaiseTarget(board.Slots[BoardStateData.OpponentStore].StoneCount, target, newTarget);

    internal static int RaiseTarget(int opponentStore, int target, int newTarget) =>
        newTarget > opponentStore ? newTarget : opponentStore + Math.Max(1, newTarget - target);
}
