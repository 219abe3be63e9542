using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>The result of a match, for the screen that shows it.</summary>
internal abstract record ResultsData(bool IsWinner)
{
    public GameType Type { get; init; } = GameType.Saga;

    public FinalScore Score { get; init; } = new(0, 0, Phrases.CharacterSomebody);

    /// <param name="lastLevel">The outcome of the last level, which may be this match.</param>
    public static ResultsData Of(MatchData? match, LevelOutcome? lastLevel)
    {
        var parameters = match?.MatchParameters;
        var isWinner = match?.IsWinner(parameters?.PlayerId) == true;
        ResultsData results = parameters?.Metadata switch
        {
            PvEMatchMetadata level => PvEResultsData.OfLevel(isWinner, level.SagaLevel, parameters.MatchId, level.HasPreviouslyCompleted, lastLevel),
            PvPMatchMetadata => new PvPResultsData(isWinner) { Type = GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata) },
            _ => PvEResultsData.WithoutLevel(isWinner),
        };
        return results with { Score = FinalScore.Of(match) };
    }

    /// <summary>Returns the result of a game on the older board.</summary>
    /// <param name="lastLevel">The outcome of the last level, which may be this game.</param>
    public static ResultsData Of(GameResults? game, Profile player, LevelOutcome? lastLevel)
    {
        var parameters = game?.Parameters;
        var isWinner = game?.IsWinner(player) == true;
        ResultsData results = parameters?.Type switch
        {
            null => PvEResultsData.WithoutLevel(isWinner),
            GameType.Saga => PvEResultsData.OfLevel(isWinner, parameters.Level, parameters.GameId, parameters.HasPreviouslyCompleted, lastLevel),
            { } type => new PvPResultsData(isWinner) { Type = type },
        };
        return results with { Score = FinalScore.Of(game) };
    }
}

/// <param name="Level">The level on the map, or -1 if the match wasn't a level.</param>
/// <param name="HasPreviouslyCompleted">Whether the player had already won the level before this match.</param>
internal sealed record PvEResultsData(bool IsWinner, int Level, Rank Rank, bool HasPreviouslyCompleted) : ResultsData(IsWinner)
{
    /// <summary>Returns the result of a match that wasn't a level.</summary>
    public static PvEResultsData WithoutLevel(bool isWinner) => new(isWinner, Level: -1, Rank.None, HasPreviouslyCompleted: false);

    /// <summary>Returns the result of a level, with the stars from its outcome. There is at least one.</summary>
    public static PvEResultsData OfLevel(bool isWinner, int level, string? matchId, bool hasPreviouslyCompleted, LevelOutcome? lastLevel)
    {
        var stars = lastLevel != null && lastLevel.Level == level && lastLevel.MatchId == matchId ? lastLevel.Stars : 0;
        return new(isWinner, level, (Rank)Math.Max(1, stars), hasPreviouslyCompleted);
    }
}

internal sealed record PvPResultsData(bool IsWinner) : ResultsData(IsWinner);

internal interface IResultsView
{
    bool ShouldShow(bool isWinner, GameType gameType);

    void PopulateGameResults(ResultsData results);
}
