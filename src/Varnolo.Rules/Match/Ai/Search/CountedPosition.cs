namespace Varnolo.Match.Ai.Search;

/// <summary>A <see cref="CountedBoard"/> and the turn that led to it.</summary>
/// <param name="Slot">The pit of the last move.</param>
/// <param name="Boost">The boost used on that pit, or None for a sow.</param>
internal record struct CountedPosition(CountedBoard Board, float Score, TurnSummary Turn, byte Slot = 0, TurnEvents Boost = TurnEvents.None) : ISearchPosition
{
    /// <summary>The start of the searching player's turn.</summary>
    public static CountedPosition Start(CountedBoard board) => new(board, Score: 0, TurnSummary.Start);
}
