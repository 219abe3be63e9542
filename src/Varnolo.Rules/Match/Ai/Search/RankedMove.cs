using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A move that could be made, what it leads to and what that is worth.</summary>
internal sealed class RankedMove(Move move, BoardStateData resultingBoardState, MatchData resultingMatchData)
{
    public Move Move { get; } = move;

    /// <summary>The board right after the move, before captures and the like.</summary>
    public BoardStateData ResultingBoardState { get; } = resultingBoardState;

    /// <summary>The match after the move and the rules.</summary>
    public MatchData ResultingMatchData { get; } = resultingMatchData;

    /// <summary>Higher is better for the player who is searched for.</summary>
    public float HeuristicScore { get; internal set; }

    /// <summary>Whether the other player can win the round with the next sow, as far as the bot sees.</summary>
    public bool HandsOverRound { get; internal set; }

    internal TurnEvents Events => ResultingMatchData.TryGetLastTurn(out var turn) ? TurnSummary.Of(turn, turn.TurnPlayerId).Events : TurnEvents.None;

    public bool IsOver() => (Events & TurnEvents.ScoreVictory) != 0;
    public bool HasCaptureOrExtraMove() => (Events & TurnEvents.CaptureOrExtraMove) != 0;
    public bool HasBoost() => (Events & TurnEvents.Boost) != 0;
}
