namespace Varnolo.Match.Engine;

/// <summary>
/// The local player's answer after a lost round: give up, or go on with a higher target and more stones. Either way
/// it takes a token.
/// </summary>
internal sealed class KeepPlayingMoveHandler : IMoveHandler
{
    private const int StonesWithoutLayout = 20;

    public string MoveType => Engine.MoveType.KeepPlaying;

    /// <summary>The offer is the local player's, and so is the token: nobody on a far machine answers it.</summary>
    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) =>
        data is KeepPlayingMoveData && data.PlayerId == match.MatchParameters.PlayerId && match.CanKeepPlayingBeUsed();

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
        // A layout may put stones into the stores, too.
        board = board.PlusStones(data.AddStonesBoardState);
        match.CurrentRoundParameters.TargetScore = data.NewTargetScore = RaiseTarget(board, match.CurrentRoundParameters.TargetScore, data.NewTargetScore);
        return board;
    }

    /// <summary>The stones that whoever goes on gets on the board.</summary>
    internal static BoardStateData BuildAddedStones(BoardStateData board, KeepPlayingModifier modifier) =>
        BoardStateBuilder.BuildAddedStones(board, modifier.AddStonesLayout ?? new DistributedBoardLayout(StonesWithoutLayout));

    /// <summary>An opponent who had already passed the new target would win again at once: then it lies as far above their store.</summary>
    /// <param name="board">With the stones that are added.</param>
    internal static int RaiseTarget(BoardStateData board, int target, int newTarget) =>
        RaiseTarget(board.Slots[BoardStateData.OpponentStore].StoneCount, target, newTarget);

    internal static int RaiseTarget(int opponentStore, int target, int newTarget) =>
        newTarget > opponentStore ? newTarget : opponentStore + Math.Max(1, newTarget - target);
}
