namespace Varnolo.Match.Engine;

/// <summary>Plays one type of move that players can submit.</summary>
internal interface IMoveHandler
{
    string MoveType { get; }

    /// <summary>Whether the move can be played on this board now. Has no side effects, and doesn't throw for invalid data.</summary>
    bool CanPlay(BoardStateData board, MatchData match, MoveData? data);

    /// <summary>Plays a move that <see cref="CanPlay"/> has allowed, and returns it with the resulting board.</summary>
    ProcessedMove Execute(BoardStateData board, MatchData match, Move move);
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
