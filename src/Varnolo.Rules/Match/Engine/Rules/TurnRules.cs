namespace Varnolo.Match.Engine;

// The rules that decide who moves next.

/// <summary>Lets the player go on after using a boost or changing items, even if the boost has led to a draw.</summary>
internal sealed class ContinueMoveHandler : IRuleHandler
{
    public string MoveType => Engine.MoveType.ContinueMove;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastMove(out var move)) return false;
        return move.MoveType switch
        {
            Engine.MoveType.Boost or Engine.MoveType.Hazard or Engine.MoveType.Inventory => true,
            Engine.MoveType.ScoreDraw => turn.HasJustBoosted(),
            _ => false,
        };
    }

    public void Execute(MatchData match)
    {
        match.TryGetLastTurn(out var turn);
        match.Append(MoveType, new ContinueMoveData { TurnPlayerId = turn?.TurnPlayerId });
    }
}

/// <summary>Grants an extra move for a sow that ends in the player's own store, even after a draw.</summary>
internal sealed class ExtraMoveHandler : IRuleHandler
{
    public string MoveType => Engine.MoveType.ExtraMove;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastMove(out var move)) return false;
        return move.MoveType is Engine.MoveType.Sow or Engine.MoveType.ScoreDraw or Engine.MoveType.KeepPlaying
            && turn.ShouldTurnApplyExtraMove(match);
    }

    public void Execute(MatchData match)
    {
        match.TryGetLastTurn(out var turn);
        match.Append(MoveType, new ExtraMoveData { TurnPlayerId = turn?.TurnPlayerId });
    }
}

/// <summary>Ends the turn unless another rule has continued it, or the local player can still continue a lost round.</summary>
internal sealed class EndTurnHandler : IRuleHandler
{
    public string MoveType => Engine.MoveType.EndTurn;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move)
        && move.MoveType is not (Engine.MoveType.ContinueMove or Engine.MoveType.ExtraMove or Engine.MoveType.Hazard or Engine.MoveType.Inventory)
        && !match.CanKeepPlayingBeUsed();

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        // The end of a turn has no owner, whereas Append would make it a move of the system.
        var endTurn = new Move(MoveType, new EndTurnMoveData { TurnPlayerId = turn.TurnPlayerId });
        turn.Moves.Add(new ProcessedMove(endTurn, board));
    }
}
