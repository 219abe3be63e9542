using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Games;

/// <summary>Describes a game to be launched. Values that aren't set are 0, off or null. Use <c>with</c> to create a changed copy.</summary>
public sealed record GameParameters
{
    /// <summary>A new ID for every game that is started.</summary>
    public string? GameId { get; init; }
    public GameType Type { get; init; }

    /// <summary>How a computer opponent plays. Not set if the opponent is a person.</summary>
    public AiSettings Ai { get; init; }
    public DynamicEnhancements DynamicEnhancements { get; init; }
    public NodeSettings Node { get; init; }
    public MatchConfig MatchConfig { get; init; } = new();

    /// <summary>The terms of an online match, which are fixed before it starts. Null for other games.</summary>
    public DuelTerms? Terms { get; init; }

    /// <summary>The ID of the player on this machine.</summary>
    public string? PlayerId { get; init; }

    /// <summary>The name of an online opponent.</summary>
    public string? OpponentName { get; init; }
    public PowerupSettings Powerups { get; init; }
    public bool HasBuffs { get; init; }
    public StarSettings Stars { get; init; }
    public TimedTurns TimedTurns { get; init; }
    public RoundSettings RoundBased { get; init; }
    public bool IsRanked { get; init; }
    public RematchLimit LimitRematch { get; init; }
    public PurchaseSettings Purchasing { get; init; }
    public GameLauncher? Launcher { get; init; }

    /// <summary>The number of the level on the map.</summary>
    public int Level { get; init; }

    /// <summary>Whether the level has no rewards to give, usually because the player has already won it.</summary>
    public bool HasPreviouslyCompleted { get; init; }
    public List<BoostData>? PlayerBoosts { get; init; }
    public List<BoostData>? OpponentBoosts { get; init; }
    public string? BoardID { get; init; }
    public string? PlayerStoneID { get; init; }
    public string? OpponentStoneID { get; init; }
}

/// <summary>How the computer opponent of the older board plays, or a bot that replaces an online opponent.</summary>
/// <param name="Profile">The replacement bot's style of play, by name.</param>
public readonly record struct AiSettings(
    float MinYieldingTimeSeconds, float MaxYieldingTimeSeconds, float ThinkingTimeoutSeconds, int PowerupsStoreCountDifferenceThreshold, float Difficulty,
    int SearchDepth, string? Profile = null);

/// <summary>How much easier the opponent becomes when the player uses a boost or continues after a loss.</summary>
public readonly record struct DynamicEnhancements(int BoostUsageDifficultyReduce, int KeepPlayingDifficultyReduce);

/// <summary>The levels of one map.</summary>
public interface INodeManager
{
    /// <summary>The ID under which the player's progress on this map is saved.</summary>
    string ProgressStorageId { get; }
}

/// <summary>The map that the game belongs to, if any.</summary>
public readonly record struct NodeSettings(bool Enabled, INodeManager? NodeManager);

public enum PowerupType
{
    /// <summary>The boosts that the player owns.</summary>
    Consumable = 0,

    /// <summary>Boosts drawn at random.</summary>
    Random = 1,
}

public readonly record struct PowerupSettings(bool Enabled, PowerupType Type);

public readonly record struct StarSettings(bool Enabled, int MaxStars);

/// <param name="OpponentTimeBuffer">How many extra seconds a remote opponent gets.</param>
public readonly record struct TimedTurns(bool Enabled, float TimePerTurn, float OpponentTimeBuffer);

public readonly record struct RoundSettings(bool Enabled, int Rounds);

public readonly record struct RematchLimit(bool Enabled, int MaxRematches);

public readonly record struct PurchaseSettings(bool InGamePurchasing, bool EndGamePurchasing);

/// <summary>Where games are launched from, such as a map. Determines the type of the games and their prizes.</summary>
public interface GameLauncher
{
    IPrizeManager? GetPrizeManager();
    GameType GetGameType();
}

/// <summary>A launcher whose games can be played again.</summary>
public interface RematchHandler : GameLauncher
{
    bool ShouldShowRematch(GameResults results);
    void OnRematch(GameResults results);
}

/// <summary>Gives the player the prizes of a game.</summary>
public interface IPrizeManager
{
    void ClaimPrizes(GameResults results);
}
