using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>The basic move of the game: the stones of one pit are distributed one by one to the slots after it.</summary>
public static class Sow
{
    /// <summary>Whether the player can sow the pit, which must be one of their own six and contain a stone.</summary>
    public static bool CanPlay(BoardStateData board, MatchParameters parameters, SowMoveData data)
    {
        var ownSlots = SideSlots.Of(BoardStateOperations.GetBoardSideForPlayer(data.PlayerId, parameters));
        return ownSlots.HasPit(data.SlotIndex) && SequentialDistribution.CanPlay(board, data.SlotIndex);
    }

    public static BoardStateData Execute(BoardStateData board, MatchParameters parameters, SowMoveData data) =>
        SequentialDistribution.Execute(board, data.SlotIndex, BoardStateOperations.GetBoardSideForPlayer(data.PlayerId, parameters));
}

internal sealed class SowHandler : IMoveHandler
{
    public string MoveType => MoveTypes.Sow;

    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) =>
        data is SowMoveData sow && Sow.CanPlay(board, match.MatchParameters, sow);

    public ProcessedMove Execute(BoardStateData board, MatchData match, Move move) =>
        new(move, Sow.Execute(board, match.MatchParameters, (SowMoveData)move.MoveData!));
}
