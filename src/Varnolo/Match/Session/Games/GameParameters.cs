using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Games;

/// <summary>One game that is to be launched. What isn't said is 0, off or absent; a copy is changed by <c>with</c>.</summary>
public sealed record GameParameters
{
    /// <summary>Another one for every game that is started.</summary>
    public string? GameId { get; init; }
    public GameType Type { get; init; }

    /// <summary>Nothing where a person plays.</summary>
    public AiSettings Ai { get; init; }
    public DynamicEnhancements DynamicEnhancements { get; init; }
    public NodeSettings Node { get; init; }
    public MatchConfig MatchConfig { get; init; } = new();

    /// <summary>All that is settled before a match online; null for other games.</summary>
    public DuelTerms? Terms { get; init; }

    /// <summary>Who of the two sits at this machine.</summary>
    public string? PlayerId { get; init; }

    /// <summary>What an opponent online calls himself.</summary>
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

    /// <summary>The saga's level.</summary>
    public int Level { get; init; }
    public bool HasPreviouslyCompleted { get; init; }
    public List<BoostData>? PlayerBoosts { get; init; }
    public List<BoostData>? OpponentBoosts { get; init; }
    public string? BoardID { get; init; }
    public string? PlayerStoneID { get; init; }
    public string? OpponentStoneID { get; init; }
}

/// <summary>How the older computer opponent plays, and a bot who stands in for somebody online.</summary>
/// <param name="Profile">The style of such a bot, by its name.</param>
public readonly record struct AiSettings(
    float MinYieldingTimeSeconds, float MaxYieldingTimeSeconds, float ThinkingTimeoutSeconds, int PowerupsStoreCountDifferenceThreshold, float Difficulty,
    int SearchDepth, string? Profile = null);

/// <summary>By how much the opponent becomes easier when the player uses a boost, or goes on after a loss.</summary>
public readonly record struct DynamicEnhancements(int BoostUsageDifficultyReduce, int KeepPlayingDifficultyReduce);

/// <summary>The levels of one map.</summary>
public interface INodeManager
{
    /// <summary>Under which the progress on it is saved.</summary>
    string ProgressStorageId { get; }
}

/// <summary>The game belongs to a map.</summary>
public readonly record struct NodeSettings(bool Enabled, INodeManager? NodeManager);

public enum PowerupType
{
    /// <summary>The player's own.</summary>
    Consumable = 0,

    /// <summary>Drawn anew.</summary>
    Random = 1,
}

public readonly record struct PowerupSettings(bool Enabled, PowerupType Type);

public readonly record struct StarSettings(bool Enabled, int MaxStars);

/// <param name="OpponentTimeBuffer">What a remote opponent gets on top, in seconds.</param>
public readonly record struct TimedTurns(bool Enabled, float TimePerTurn, float OpponentTimeBuffer);

public readonly record struct RoundSettings(bool Enabled, int Rounds);

public readonly record struct RematchLimit(bool Enabled, int MaxRematches);

public readonly record struct PurchaseSettings(bool InGamePurchasing, bool EndGamePurchasing);

/// <summary>Whoever launches games, and knows what they are worth.</summary>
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

/// <summary>Gives out what a game has won.</summary>
public interface IPrizeManager
{
    void ClaimPrizes(GameResults results);
}
