namespace Varnolo.Match.Engine;

/// <summary>Members of <see cref="MatchOperations"/> that the game doesn't use.</summary>
internal static class MatchOperationsExtensions
{
    public static bool TryGetGameMode(this MatchData? match, out string gameMode)
    {
        gameMode = match?.MatchParameters.GameMode ?? GameModeType.Local;
        return match != null;
    }

    public static bool IsPvEMode(this MatchData? match) => match.IsGameMode(GameModeType.PvE);
}
