using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A possible move, its result and its score.</summary>
internal sealed class RankedMove(Move move, BoardStateData resultingBoardState, MatchData resultingMatchData)
{
    public Move Move { get; } = move;

    /// <summary>The board right after the move, before captures and other rules.</summary>
    public BoardStateData ResultingBoardState { get; } = resultingBoardState;

    /// <summary>The match after the move, with all rules applied.</summary>
    public MatchData ResultingMatchData { get; } = resultingMatchData;

    /// <summary>Higher is better for the searching player.</summary>
    public float HeuristicScore { get; internal set; }

    /// <summary>Whether the opponent can win the round with the next sow, as far as the bot can see.</summary>
    public bool HandsOverRound { get; internal set; }

    internal TurnEvents Events => ResultingMatchData.TryGetLastTurn(out var turn) ? TurnSummary.Of(turn, turn.TurnPlayerId).Events : TurnEvents.None;
}
