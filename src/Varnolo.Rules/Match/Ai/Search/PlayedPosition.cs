using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A position played by the engine itself, with the move that led to it.</summary>
/// <param name="Match">The match after the move, with all rules applied.</param>
/// <param name="Move">Null at the start of a search.</param>
/// <param name="Board">The board right after the move, before the rules are applied.</param>
internal record struct PlayedPosition(MatchData Match, TurnSummary Turn, Move? Move = null, BoardStateData? Board = null) : ISearchPosition
{
    public float Score { get; set; }
}
