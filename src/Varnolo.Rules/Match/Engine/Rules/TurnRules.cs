using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

// The rules that decide who moves next, in the order in which they run. Each looks at the last move, which may come from the rule before it.

/// <summary>Lets the player go on after using a boost or changing items, even if the boost has led to a draw.</summary>
internal sealed class ContinueMoveHandler : IRuleHandler
{
    public string MoveType => MoveTypes.ContinueMove;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastMove(out var move)) return false;
        return move.MoveType switch
        {
            MoveTypes.Boost or MoveTypes.Hazard or MoveTypes.Inventory => true,
            MoveTypes.ScoreDraw => turn.HasJustBoosted(),
            _ => false,
        };
    }

    public void Execute(MatchData match)
    {
        if (match.TryGetLastTurn(out var turn)) match.Append(MoveType, new ContinueMoveData { TurnPlayerId = turn.TurnPlayerId });
    }
}

/// <summary>Grants an extra move for a sow that ends in the player's own store, even after a draw.</summary>
internal sealed class ExtraMoveHandler : IRuleHandler
{
    public string MoveType => MoveTypes.ExtraMove;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastMove(out var move)) return false;
        var canFollow = move.MoveType is MoveTypes.Sow or MoveTypes.ScoreDraw or MoveTypes.KeepPlaying;
        return canFollow && turn.HasEarnedExtraMove(match);
    }

    public void Execute(MatchData match)
    {
        if (match.TryGetLastTurn(out var turn)) match.Append(MoveType, new ExtraMoveData { TurnPlayerId = turn.TurnPlayerId });
    }
}

/// <summary>Ends the turn unless the same player moves again, or the local player can still continue a lost round.</summary>
internal sealed class EndTurnHandler : IRuleHandler
{
    public string MoveType => MoveTypes.EndTurn;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastMove(out var move)) return false;
        var goesOn = move.MoveType is MoveTypes.ContinueMove or MoveTypes.ExtraMove or MoveTypes.Hazard or MoveTypes.Inventory;
        return !goesOn && !match.CanKeepPlayingBeUsed();
    }

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        // The end of a turn has no owner, whereas Append would make it a move of the system.
        var endTurn = new Move(MoveType, new EndTurnMoveData { TurnPlayerId = turn.TurnPlayerId });
        turn.Moves.Add(new ProcessedMove(endTurn, board));
    }
}
