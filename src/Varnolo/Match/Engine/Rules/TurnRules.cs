using Varnolo.Match.Engine.Board;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Engine.Moves;

namespace Varnolo.Match.Engine.Rules;

// The rules that decide who moves next.

/// <summary>A boost or a change of items never ends a turn.</summary>
internal sealed class ContinueMoveHandler : IRuleHandler
{
    public string MoveType => Moves.MoveType.ContinueMove;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move) && move.MoveType is Moves.MoveType.Boost or Moves.MoveType.Hazard or Moves.MoveType.Inventory;

    public void Execute(MatchData match)
    {
        match.TryGetLastTurn(out var turn);
        match.Append(MoveType, new ContinueMoveData { TurnPlayerId = turn?.TurnPlayerId });
    }
}

/// <summary>A sow that ends in the own store gives another move, also when a draw came between.</summary>
internal sealed class ExtraMoveHandler : IRuleHandler
{
    public string MoveType => Moves.MoveType.ExtraMove;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move)
        && move.MoveType is Moves.MoveType.Sow or Moves.MoveType.ScoreDraw or Moves.MoveType.KeepPlaying
        && match.TryGetLastTurn(out var turn) && turn.ShouldTurnApplyExtraMove(match);

    public void Execute(MatchData match)
    {
        match.TryGetLastTurn(out var turn);
        match.Append(MoveType, new ExtraMoveData { TurnPlayerId = turn?.TurnPlayerId });
    }
}

/// <summary>Ends the turn unless another rule went on with it, or the local player may still go on with a lost round.</summary>
internal sealed class EndTurnHandler : IRuleHandler
{
    public string MoveType => Moves.MoveType.EndTurn;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move)
        && move.MoveType is not (Moves.MoveType.ContinueMove or Moves.MoveType.ExtraMove or Moves.MoveType.Hazard or Moves.MoveType.Inventory)
        && !match.CanKeepPlayingBeUsed();

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        turn.Moves.Add(new(new(MoveType, new EndTurnMoveData { TurnPlayerId = turn.TurnPlayerId }), board));
    }
}
