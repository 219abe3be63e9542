using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>
/// Handles the local player's decision after a lost round: give up, or continue with more stones and a higher target. Either choice uses up a token.
/// </summary>
internal sealed class KeepPlayingMoveHandler : IMoveHandler
{
    private const int DefaultAddedStones = 20;

    public string MoveType => MoveTypes.KeepPlaying;

    /// <summary>Both the offer and the token belong to the local player, so a remote player can't submit this move.</summary>
    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) =>
        data is KeepPlayingMoveData && data.PlayerId == match.MatchParameters.PlayerId && match.CanKeepPlayingBeUsed();

    /// <summary>
    /// Applies the decision. The returned move also tells what has come of it: whose turn it is, the added stones and the new target.
    /// </summary>
    public ProcessedMove Execute(BoardStateData board, MatchData match, Move move)
    {
        // The message calls every kind of move a boost.
        if (move.MoveData is not KeepPlayingMoveData decision)
            throw new InvalidOperationException($"[KeepPlayingMoveHandler] No handler for boost of type {move.MoveType} found");
        if (match.TryGetLastTurn(out var turn)) decision = decision with { TurnPlayerId = turn.TurnPlayerId };

        var parameters = match.MatchParameters;
        if (parameters.FindModifier(MatchModifierType.KeepPlaying) is not KeepPlayingModifier modifier)
        {
            Log.Error("[KeepPlayingMove] No Keep Playing Match Modifier found");
            return Played(decision, board);
        }

        InventoryChange.Execute(parameters.PlayerMatchInventory, decision.KeepPlayingTokenData);
        if (decision.KeepPlaying) return ContinueRound(board, match, decision, modifier);

        var noStones = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
        return Played(decision with { AddStonesBoardState = noStones }, board);
    }

    /// <summary>Gives the player the boost of the offer, adds the stones and raises the target.</summary>
    private ProcessedMove ContinueRound(BoardStateData board, MatchData match, KeepPlayingMoveData decision, KeepPlayingModifier modifier)
    {
        InventoryChange.Execute(match.MatchParameters.PlayerMatchInventory, decision.BoostChangeData);
        var addedStones = BuildAddedStones(board, modifier);
        var filledBoard = board.PlusStones(addedStones);

        // Some stones may have gone to the opponent's store, on which the new target depends.
        var round = match.CurrentRoundParameters;
        round.TargetScore = RaiseTarget(filledBoard, round.TargetScore, decision.NewTargetScore);
        return Played(decision with { AddStonesBoardState = addedStones, NewTargetScore = round.TargetScore }, filledBoard);
    }

    private ProcessedMove Played(KeepPlayingMoveData decision, BoardStateData board) => new(new Move(MoveType, decision), board);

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
