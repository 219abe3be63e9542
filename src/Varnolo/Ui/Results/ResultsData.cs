using Varnolo.Match.Session;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>The result of a match, for the screen that shows it.</summary>
internal abstract record ResultsData(bool IsWinner)
{
    public FinalScore Score { get; init; } = new(0, 0, Phrases.CharacterSomebody);
}

/// <param name="Level">The level on the map, or -1 if the match wasn't a level.</param>
/// <param name="HasPreviouslyCompleted">Whether the player had already won the level before this match.</param>
internal sealed record PvEResultsData(bool IsWinner, int Level, Rank Rank, bool HasPreviouslyCompleted) : ResultsData(IsWinner)
{
    /// <summary>Returns the result of a match that wasn't a level.</summary>
    public static PvEResultsData WithoutLevel(bool isWinner) => new(isWinner, Level: -1, Rank.None, HasPreviouslyCompleted: false);
}

internal sealed record PvPResultsData(bool IsWinner) : ResultsData(IsWinner);

internal interface IResultsView
{
    bool ShouldShow(bool isWinner, GameType gameType);

    void PopulateGameResults(ResultsData results);
}
