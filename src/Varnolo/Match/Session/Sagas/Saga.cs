using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;

namespace Varnolo.Match.Session.Sagas;

/// <summary>Starts the matches for a map's levels, on the new or the older board.</summary>
public interface IGameStarter : IService
{
    /// <summary>Whether a match is running or being set up.</summary>
    bool IsInGame { get; }

    /// <summary>Starts a level as described in the tables. Returns false if it could not start.</summary>
    bool LaunchGameMode(int level, string playerId, CharacterProfile opponent);

    /// <summary>Starts a game with these parameters.</summary>
    bool LaunchGameMode(GameParameters parameters, CharacterProfile opponent);
}

/// <summary>Starts the levels of a map, with boosts for the opponent and a life of the player's at stake.</summary>
public sealed class Saga(CharacterNodeManager nodeManager, SagaWorld world, IGameStarter games, Lives lives, IStreakStake? streaks) : RematchHandler
{
    /// <summary>The maximum length of a losing streak. Further losses aren't counted.</summary>
    private const int MaxLosses = 5;

    internal const int BossRounds = 3;

    internal const int LevelsPerBoss = SagaProgression.LevelsPerBoss;

    /// <summary>The first level with rewards.</summary>
    private const int FirstLevelWithRewards = 3;

    private readonly GameParametersBuilder _builder = new(world);

    /// <summary>Provides fixed parameters for certain levels, for example in the tutorial.</summary>
    public interface GameParametersProvider
    {
        /// <summary>Returns the fixed parameters of a level, or null if it has none.</summary>
        GameParameters? GetGameParameters(int level);
    }

    public CharacterNodeManager NodeManager { get; } = nodeManager;

    /// <summary>The base parameters for games against bosses.</summary>
    public GameParameters MainCharacterParameters { get; init; } = CreateParameters(nodeManager);

    /// <summary>The base parameters for games against all other opponents.</summary>
    public GameParameters NodeCharacterParameters { get; init; } = CreateParameters(nodeManager);

    public IPrizeManager? PrizeManager { get; set; }
    public GameParametersProvider? Provider { get; set; }

    /// <summary>Whether a level is being played.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Whether the board reads levels from the tables itself. In all other cases, it needs a complete description.</summary>
    private bool BoardReadsTables => world.IsNewLevelFormat && world.IsOn("boardRebuild");

    public int CurrentChallengerLevel => NodeManager.CurrentChallengerLevel;

    internal static bool IsBoss(int level) => level % LevelsPerBoss == 0;

    public IPrizeManager? GetPrizeManager() => PrizeManager;

    public GameType GetGameType() => GameType.Saga;

    /// <summary>Puts a life and the player's winning streak at stake. Returns false if there is no life left.</summary>
    public bool ReserveTickets(CharacterProfile opponent)
    {
        if (!lives.TryReserve(opponent.Level)) return false;
        streaks?.PutAtStake(opponent.Level);
        return true;
    }

    /// <summary>Starts the level. Returns false if it could not start or another match is running.</summary>
    public bool BeginChallenge(CharacterProfile opponent)
    {
        if (games.IsInGame)
        {
            Log.Warning("[Saga] Called BeginChallenge while currentGameMode is active (not null). Ignoring.");
            return false;
        }
        PopulateLoadout(opponent);
        IsActive = BoardReadsTables
            ? games.LaunchGameMode(opponent.Level, world.Player.PlayerId, opponent)
            : games.LaunchGameMode(GetSagaGameParameters(opponent), opponent);
        return IsActive;
    }

    /// <summary>Counts consecutive wins and losses. Must be called once after each match, on either board.</summary>
    public void EndChallenge(bool isWon)
    {
        IsActive = false;
        var stats = world.PlayerState.Streaks;
        stats.WinStreak = isWon ? stats.WinStreak + 1 : 0;
        stats.LoseStreak = isWon ? 0 : Math.Min(MaxLosses, stats.LoseStreak + 1);
    }

    /// <summary>Whether to offer a rematch, which is only available after a loss.</summary>
    public bool ShouldShowRematch(GameResults results) => results.GetOpponentProfile() is { } opponent && results.IsWinner(opponent);

    public void OnRematch(GameResults results)
    {
        if (results.GetOpponentProfile<CharacterProfile>() is { } opponent) BeginChallenge(opponent);
    }

    public void PopulateLoadout(CharacterProfile opponent)
    {
        var loadout = FindLoadout(opponent.Level);
        var boosts = DifficultyCalculatorService.ChangeBoosts(loadout.Boosts ?? [], world.Difficulty.GetFactors(opponent.Level).BoosterChange);
        opponent.PopulateLoadout(boosts, loadout.Perk, world.Assets);
    }

    /// <summary>Returns how many stones win a level that comes from the single table, or null if it comes from the several newer ones.</summary>
    public int? GetTargetFromSingleTable(int level) => BoardReadsTables ? null : world.LevelParameters.GetLevelParameters(level).WinTargetScore;

    /// <summary>Returns the complete description of the opponent's level.</summary>
    public GameParameters GetSagaGameParameters(CharacterProfile opponent)
    {
        var level = opponent.Level;
        var defaults = opponent.CharacterType == CharacterType.Main ? MainCharacterParameters : NodeCharacterParameters;
        var isTooEarlyForRewards = level < FirstLevelWithRewards;
        var parameters = (Provider?.GetGameParameters(level) ?? defaults) with
        {
            Launcher = this,
            Level = level,
            HasPreviouslyCompleted = world.PlayerState.HasWon(level) || isTooEarlyForRewards,
            OpponentBoosts = GetBoostsAndPerk(FindLoadout(level)),
        };
        return PopulateLevelBasedGameParameters(_builder.AddPlayers(parameters), level);
    }

    /// <inheritdoc cref="GameParametersBuilder.AddLevel"/>
    public GameParameters PopulateLevelBasedGameParameters(GameParameters parameters, int level) => _builder.AddLevel(parameters, level);

    private static GameParameters CreateParameters(CharacterNodeManager nodeManager) => new()
    {
        Type = GameType.Saga,
        Node = new(Enabled: true, nodeManager),
        Powerups = new(Enabled: true, PowerupType.Consumable),
        Stars = new(Enabled: true, MaxStars: 5),
        Purchasing = new(InGamePurchasing: true, EndGamePurchasing: true),
        HasBuffs = true,
    };

    private static List<BoostData> GetBoostsAndPerk(LoadoutData loadout)
    {
        List<BoostData> boosts = [.. loadout.Boosts ?? []];
        if (!string.IsNullOrEmpty(loadout.Perk)) boosts.Add(new BoostData(loadout.Perk, Count: 1));
        return boosts;
    }

    private LoadoutData FindLoadout(int level) => world.IsNewLevelFormat
        ? world.Loadouts.GetLoadoutConfig(world.Levels.GetLevelConfig(level).LoadoutId).ToLoadoutData()
        : world.LevelParameters.GetLevelParameters(level).LoadoutData;
}
