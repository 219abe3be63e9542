using Varnolo.Match.Session;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>How a match went, for the screen that follows it.</summary>
internal abstract record ResultsData(bool IsWinner)
{
    public MatchScore Score { get; init; } = new(0, 0, Phrases.CharacterSomebody);
}

/// <param name="Level">The saga's level; -1 when there was none.</param>
/// <param name="HasPreviouslyCompleted">The level had been won before this match.</param>
internal sealed record PvEResultsData(bool IsWinner, int Level, Rank Rank, bool HasPreviouslyCompleted) : ResultsData(IsWinner);

internal sealed record PvPResultsData(bool IsWinner) : ResultsData(IsWinner);

internal interface IResultsView
{
    bool ShouldShow(bool isWinner, GameType gameType);

    void PopulateGameResults(ResultsData results);
}
