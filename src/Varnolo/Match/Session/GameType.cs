using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>What kind of game is played. The names stand in reports too.</summary>
public enum GameType
{
    /// <summary>A level of the map.</summary>
    Saga,
    Multiplayer,

    /// <summary>Against somebody online, or a bot when there is nobody.</summary>
    PvP,
    StreakMode,

    /// <summary>With a friend, in a room.</summary>
    PwF,
}

public static class GameTypeOperations
{
    public static GameType ConvertGameModeToGameType(string? gameMode, MatchMetadata? metadata) => metadata switch
    {
        PvEMatchMetadata => GameType.Saga,
        PvPMatchMetadata online => online.PvPType == PvPType.PwF ? GameType.PwF : GameType.PvP,
        _ => gameMode == GameModeType.PvP ? GameType.PvP : GameType.Saga,
    };
}
