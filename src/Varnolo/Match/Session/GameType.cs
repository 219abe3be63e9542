using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>The kind of game. The names are also used in tracking events.</summary>
public enum GameType
{
    /// <summary>A level of the map.</summary>
    Saga,
    Multiplayer,

    /// <summary>Against a stranger online, or a bot if nobody is available.</summary>
    PvP,
    StreakMode,

    /// <summary>Against a friend, in a room.</summary>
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
