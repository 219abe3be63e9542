using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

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

/// <summary>
/// Starts the levels of a map. Gives the opponent boosts and reserves a life. The older
/// board doesn't read the tables, so this class also collects its match parameters.
/// </summary>
public sealed class Saga(CharacterNodeManager nodeManager, SagaWorld world, IGameStarter games, Lives lives, IStreakReserve? streaks) : RematchHandler
{
    /// <summary>The maximum length of a losing streak. Further losses aren't counted.</summary>
    private const int MaxLosses = 5;

    internal const int BossRounds = 3;

    private const int LevelsPerBoss = 10;

    /// <summary>The first level with rewards.</summary>
    private const int FirstLevelWithRewards = 3;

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

    public int CurrentChallengerLevel => NodeManager.CurrentChallengerLevel;

    /// <summary>The number of bosses that the player has reached.</summary>
    public int CurrentBossLevel => CurrentChallengerLevel / LevelsPerBoss;

    internal static bool IsBoss(int level) => level % LevelsPerBoss == 0;

    public IPrizeManager? GetPrizeManager() => PrizeManager;

    public GameType GetGameType() => GameType.Saga;

    /// <summary>Puts a life and the player's winning streak at stake. Returns false if there is no life left.</summary>
    public bool ReserveTickets(CharacterProfile opponent)
    {
        if (!lives.TryReserve(opponent.Level)) return false;
        streaks?.TryReserveStreakFusion(opponent.Level);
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
        // Only the new board can read a level from the tables. The older one needs all of its parameters.
        var readsTables = world.IsNewLevelFormat && world.IsOn("boardRebuild");
        IsActive = readsTables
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
        var boosts = DifficultyCalculatorService.ChangeBoosts(loadout.Boosts ?? [], world.Difficulty.CalculateBoosterModifier(opponent.Level));
        opponent.PopulateLoadout(boosts, loadout.Perk, world.Assets);
    }

    /// <summary>Returns the complete parameters for launching the opponent's level on the older board.</summary>
    public GameParameters GetSagaGameParameters(CharacterProfile opponent)
    {
        var level = opponent.Level;
        var player = world.Player;
        var general = world.General;
        var defaults = opponent.CharacterType == CharacterType.Main ? MainCharacterParameters : NodeCharacterParameters;
        var isWonBefore = NodeManager.GetChallengerBestRank(level) > 0;
        var hasRewards = level >= FirstLevelWithRewards && !isWonBefore;
        var parameters = (Provider?.GetGameParameters(level) ?? defaults) with
        {
            MatchConfig = new()
            {
                Player1Id = player.PlayerId,
                Player2Id = CharacterProfile.BotId,
                MatchId = GameParameterOperations.CreateMatchId(nameof(GameType.Saga)),
            },
            Ai = new()
            {
                MinYieldingTimeSeconds = general.SagaBotMinYieldingTimeSeconds,
                MaxYieldingTimeSeconds = general.SagaBotMaxYieldingTimeSeconds,
                ThinkingTimeoutSeconds = general.SagaBotThinkingTimeoutSeconds,
            },
            Launcher = this,
            Level = level,
            // The older board gives rewards for all levels that haven't been completed before.
            HasPreviouslyCompleted = !hasRewards,
            OpponentBoosts = GetBoostsAndPerk(FindLoadout(level)),
            PlayerBoosts = [.. player.GetEquippedBoosts()],
            BoardID = world.Wallet.TryGetEquippedID(WalletConst.BoardCosmeticID),
            PlayerStoneID = world.Wallet.TryGetEquippedID(WalletConst.StoneCosmeticID),
            OpponentStoneID = "default",
        };
        return PopulateLevelBasedGameParameters(parameters, level);
    }

    /// <summary>Adds the values from the level's row in the table, adjusted to the player's recent results.</summary>
    public GameParameters PopulateLevelBasedGameParameters(GameParameters parameters, int level)
    {
        var row = world.LevelParameters.GetLevelParameters(level);
        var factors = world.Difficulty.GetFactors(level);
        var chanceToStart = row.StartingPlayerChance * factors.StartingChanceMultiplier;
        if (world.IsOn("ForceRandomStart")) chanceToStart = Math.Max(chanceToStart, .5f);
        // The row can contain easier values for players who have tried the level several times.
        var attempts = world.Difficulty.CountAttempts(level);
        var easierRow = attempts >= 1 ? row.DifficultyOverrides?.FindLast(other => other.LossCountThreshold <= attempts) : null;
        var baseDifficulty = easierRow == null
            ? Random.Range(row.MinBotDifficulty, row.MaxBotDifficulty)
            : Random.Range(easierRow.MinBotDifficulty, easierRow.MaxBotDifficulty);
        var difficulty = Math.Max(0, baseDifficulty + factors.DifficultyChange);
        var playerBoard = easierRow?.Player1Board is { Length: > 0 } easierPlayerBoard ? easierPlayerBoard : row.Player1Board;
        var opponentBoard = easierRow?.Player2Board is { Length: > 0 } easierOpponentBoard ? easierOpponentBoard : row.Player2Board;
        return parameters with
        {
            MatchConfig = parameters.MatchConfig with
            {
                StartingPlayerId = CoreU.RawRoll(chanceToStart) ? world.Player.PlayerId : CharacterProfile.BotId,
                BallCountGoal = row.WinTargetScore,
                Player1SlotDesign = playerBoard,
                Player2SlotDesign = opponentBoard,
                Player1Store = row.Player1Store,
                Player2Store = row.Player2Store,
            },
            TimedTurns = new TimedTurns(Enabled: row.TurnSeconds > 0, TimePerTurn: row.TurnSeconds, OpponentTimeBuffer: 0),
            RoundBased = IsBoss(level) ? new RoundSettings(Enabled: true, BossRounds) : default,
            DynamicEnhancements = new(row.BoostUsageDifficultyReduce, row.KeepPlayingDifficultyReduce),
            Ai = parameters.Ai with
            {
                PowerupsStoreCountDifferenceThreshold = row.PowerupsStoreCountDifferenceThreshold,
                Difficulty = difficulty,
                SearchDepth = row.SearchDepth + factors.LookaheadIncrease,
            },
        };
    }

    private static GameParameters CreateParameters(CharacterNodeManager nodeManager) => new()
    {
        Type = GameType.Saga,
        Node = new(Enabled: true, nodeManager),
        Powerups = new(Enabled: true, PowerupType.Consumable),
        Stars = new(Enabled: true, MaxStars: 5),
        Purchasing = new(InGamePurchasing: true, EndGamePurchasing: true),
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
