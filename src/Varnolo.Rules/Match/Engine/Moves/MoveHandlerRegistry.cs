namespace Varnolo.Match.Engine;

/// <summary>Plays one type of move that players submit.</summary>
internal interface IMoveHandler
{
    string MoveType { get; }

    /// <summary>Whether the move may be played on this board now. Whatever the data holds, it only answers.</summary>
    bool CanPlay(BoardStateData board, MatchData match, MoveData? data);

    /// <summary>Plays a move that <see cref="CanPlay"/> has allowed, and answers the board after it.</summary>
    BoardStateData Execute(BoardStateData board, MatchData match, Move move);
}

internal sealed class MoveHandlerRegistry
{
    private readonly IMoveHandler[] _handlers =
        [new SowHandler(), new MatchInventoryHandler(), new BoostHandler(), new KeepPlayingMoveHandler(), new VictoryCheatHandler()];

    public IMoveHandler GetHandlerForMove(string moveType)
    {
        foreach (var handler in _handlers)
            if (handler.MoveType == moveType) return handler;
        throw new ArgumentException($"No handler registered for move type: {moveType}");
    }
}
