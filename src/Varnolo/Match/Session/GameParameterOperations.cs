using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using MatchConfig = Varnolo.Match.Older.MatchConfig;

namespace Varnolo.Match.Session;

/// <summary>Converts <see cref="GameParameters"/>, which describe a game to be launched, to the <see cref="MatchParameters"/> of the board.</summary>
public sealed partial class GameParameterOperations() : BaseService(autoInitialize: false)
{
    internal const int FirstLevelWithKeepPlaying = 8;

    private const int KeepPlayingTokens = 3, LastLevelWithHints = 10, LastPeacefulLevel = 4, PitsPerSide = 6;

    /// <summary>The number of stones in a pit whose design doesn't define it.</summary>
    private const int MinRandomStones = 3, MaxRandomStones = 6;

    [Injected] private partial ILevelParametersConfigProvider LevelParameters { get; }
    [Injected] private partial IHintMoveConfigProvider Hints { get; }
    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial ISagaService SagaService { get; }

    public bool TryConvertToMatchParameters(GameParameters game, out MatchParameters? match) =>
        Try(() => ConvertToMatchParameters(game), "GameParameters to MatchParameters", out match);

    /// <summary>Converts launch parameters to those of a match. Throws if they don't describe one.</summary>
    public MatchParameters ConvertToMatchParameters(GameParameters game) => game.Terms is { } terms ? CreateDuel(game, terms) : CreateMatch(game);

    protected override Task OnInitialize() =>
        Task.WhenAll(LevelParameters.Initialize(), Hints.Initialize(), BoardRules.Initialize(), SagaService.Initialize());

    internal static bool Try<T>(Func<T> convert, string description, out T? result) where T : class
    {
        try
        {
            result = convert();
            return true;
        }
        catch (Exception exception)
        {
            Log.Error($"[GameParameterOperations] Failed to convert {description}: {exception.Message}");
            result = null;
            return false;
        }
    }

    /// <summary>
    /// Creates a duel. Both machines and the referee create the match from the
    /// same terms. This adds its appearance and, if no opponent was found, a bot.
    /// </summary>
    private static MatchParameters CreateDuel(GameParameters game, DuelTerms terms)
    {
        var match = terms.CreateParameters(game.PlayerId ?? terms.Player1);
        match.Metadata = new PvPMatchMetadata { PvPType = game.Type == GameType.PwF ? PvPType.PwF : PvPType.PvP, OpponentName = game.OpponentName };
        match.BoardSkin = game.BoardID;
        match.PlayerStoneSkin = game.PlayerStoneID;
        match.OpponentStoneSkin = game.OpponentStoneID;
        // Don't recognise a bot by its ID, because a remote player may be using the same one.
        if (game.Ai == default) return match;
        match.GameMode = GameModeType.PvE;
        match.RoundParameters[0].RoundModifiers = [new() { Name = RoundModifierType.AI, ModifierConfig = CreateDuelist(game.Ai) }];
        return match;
    }

    internal static AIConfig CreateDuelist(AiSettings ai) => new()
    {
        SearchDepthOverride = ai.SearchDepth > 0 ? ai.SearchDepth : null,
        MinimumWaitSeconds = ai.MinYieldingTimeSeconds,
        MaximumWaitSeconds = ai.MaxYieldingTimeSeconds,
        ThinkingBufferSeconds = .5f,
        BotProfile = ai.Profile ?? BotProfileNames.LegacyBot,
        MinBotDifficulty = (int)ai.Difficulty,
        MaxBotDifficulty = (int)ai.Difficulty,
        // Don't add a filter for random moves after the opening, because they would ruin the bot's plans.
        MoveFilterConfigs = [new LegacySkillFilterData { BaseDifficultyPercentile = ai.Difficulty }],
    };

    /// <summary>Creates any match that isn't a duel. Usually it's a level.</summary>
    private MatchParameters CreateMatch(GameParameters game)
    {
        var config = game.MatchConfig;
        var isEmpty = config == new MatchConfig();
        if (isEmpty) throw new ArgumentException("GameParameters must have a valid matchConfig", nameof(game));
        var rounds = Saga.IsBoss(game.Level) ? Saga.BossRounds : 1;
        var match = new MatchParameters
        {
            PlayerId = config.Player1Id,
            OpponentId = config.Player2Id,
            StartingPlayerId = config.StartingPlayerId,
            MatchId = config.MatchId ?? CreateMatchId(game.Type.ToString()),
            GameMode = GetGameMode(game.Type),
            PlayerMatchInventory = ToInventory(game.PlayerBoosts),
            OpponentMatchInventory = ToInventory(game.OpponentBoosts),
            RoundParameters = [.. Enumerable.Range(0, rounds).Select(_ => CreateRoundParameters(game))],
            MatchModifiers = [.. CreateMatchModifiers(game)],
            Metadata = CreateMetadata(game),
            DrawAddStonesLayout = new RandomBoardLayout(minStoneCount: 1, maxStoneCount: 3),
            BoardSkin = game.BoardID,
            PlayerStoneSkin = game.PlayerStoneID,
            OpponentStoneSkin = game.OpponentStoneID,
        };
        AddKeepPlayingTokens(match);
        return match;
    }

    private static string GetGameMode(GameType type) => type switch
    {
        GameType.Saga or GameType.StreakMode => GameModeType.PvE,
        GameType.Multiplayer or GameType.PvP or GameType.PwF => GameModeType.PvP,
        _ => GameModeType.Local,
    };

    private MatchMetadata CreateMetadata(GameParameters game) => game.Type switch
    {
        GameType.Saga or GameType.StreakMode => new PvEMatchMetadata
        {
            SagaLevel = game.Level,
            HasPreviouslyCompleted = game.HasPreviouslyCompleted,
            OpponentName = SagaService.GetLevelCharacterProfile(game.Level).ChallengerName,
        },
        GameType.PvP => new PvPMatchMetadata { PvPType = PvPType.PvP },
        GameType.PwF => new PvPMatchMetadata { PvPType = PvPType.PwF },
        _ => new MatchMetadata(MatchMetadataType.Default),
    };

    private RoundParameters CreateRoundParameters(GameParameters game)
    {
        var hasBot = game.Type == GameType.Saga || game.Ai.Difficulty > 0;
        return new RoundParameters
        {
            BoardLayout = ConvertBoardLayout(game.MatchConfig),
            TargetScore = game.MatchConfig.BallCountGoal,
            RoundModifiers = hasBot ? [new() { Name = RoundModifierType.AI, ModifierConfig = CreateAIConfig(game) }] : [],
        };
    }

    private static BoardLayout ConvertBoardLayout(MatchConfig config)
    {
        var hasDesign = config.Player1SlotDesign is { Length: > 0 } || config.Player2SlotDesign is { Length: > 0 };
        if (!hasDesign) return new RandomBoardLayout(MinRandomStones, MaxRandomStones);
        return new CustomBoardLayout(
        [
            .. FillPits(config.Player1SlotDesign),
            Math.Max(0, config.Player1Store),
            .. FillPits(config.Player2SlotDesign),
            Math.Max(0, config.Player2Store),
        ]);
    }

    /// <summary>Returns the stones of each pit, with random numbers where the design has none.</summary>
    private static int[] FillPits(int[]? design)
    {
        var designedPits = design ?? [];
        var pits = new int[PitsPerSide];
        for (var pit = 0; pit < pits.Length; pit++)
        {
            var isDesigned = pit < designedPits.Length && designedPits[pit] >= 0;
            pits[pit] = isDesigned ? designedPits[pit] : ThreadSafeRandom.Range(MinRandomStones, MaxRandomStones + 1);
        }
        return pits;
    }

    private AIConfig CreateAIConfig(GameParameters game)
    {
        var level = LevelParameters.GetLevelParameters(game.Level);
        var difficulty = (int)game.Ai.Difficulty;
        return new()
        {
            ThinkingBufferSeconds = .5f,
            MinimumWaitSeconds = 1,
            MaximumWaitSeconds = (int)game.Ai.ThinkingTimeoutSeconds,
            SearchDepthOverride = game.Ai.SearchDepth,
            BotProfile = game.Level <= LastPeacefulLevel ? BotProfileNames.PacifistBot : BotProfileNames.LegacyBot,
            KeepPlayingDifficultyDecrease = game.DynamicEnhancements.KeepPlayingDifficultyReduce,
            BoostUsageDifficultyDecrease = game.DynamicEnhancements.BoostUsageDifficultyReduce,
            MinBotDifficulty = difficulty,
            MaxBotDifficulty = difficulty,
            MoveFilterConfigs =
            [
                new LegacySkillFilterData
                {
                    BaseDifficultyPercentile = difficulty,
                    BoostThreshold = game.Ai.PowerupsStoreCountDifferenceThreshold,
                    LossThreshold = level.LossDifficultyRampUpThreshold,
                    LossDifficultyBonus = level.LossDifficultyRampUpAmount,
                },
                new RandomConfig(),
            ],
        };
    }

    private IEnumerable<IMatchModifier> CreateMatchModifiers(GameParameters game)
    {
        if (game.RoundBased is { Enabled: true, Rounds: >= 2 }) yield return new AlternatingStartingPlayerModifier();
        if (game.TimedTurns.Enabled) yield return new TimedModeModifier(game.TimedTurns.TimePerTurn, game.TimedTurns.OpponentTimeBuffer);
        foreach (var rule in CreateLearntRules(game.Level)) yield return rule;
        if (game.Powerups.Enabled) yield return new BoostModifier { BoostCosts = PowerUpsConfig.Instance.GetBoostCosts() };
        if (game.Level >= FirstLevelWithKeepPlaying) yield return new KeepPlayingModifier();
        // Lets the board hint at the best move.
        if (game.Level <= LastLevelWithHints && Hints.GetLevel(game.Level) is { } hints)
            yield return new YNWAHintModifier(new HintConfig { Frequency = hints.Frequency, Delay = hints.Delay });
    }

    /// <summary>Returns the rules that only apply once the player has had their lesson, except the one that this level leaves out.</summary>
    private IEnumerable<IMatchModifier> CreateLearntRules(int level)
    {
        var leftOutRule = LevelParameters.GetLevelParameters(level).LeftOutRule;
        foreach (var topic in BoardRules.RuleTopics.Where(topic => topic.UnlockCriteria?.Level <= level))
        {
            IMatchModifier? rule = topic.Key switch
            {
                "ExtraTurn" => new ExtraMoveModifier { EnableHints = true },
                "Capture" => new CaptureModifier { EnableHints = true },
                _ => null,
            };
            if (rule != null && rule.MatchHandlerType != leftOutRule) yield return rule;
        }
    }

    internal static string CreateMatchId(string kind) => $"{kind}_{Guid.NewGuid().ToString("N")[..8]}";

    /// <summary>Gives the player tokens to continue after a lost round, if the match allows that.</summary>
    internal static void AddKeepPlayingTokens(MatchParameters match)
    {
        if (match.FindModifier(MatchModifierType.KeepPlaying) == null) return;
        match.PlayerMatchInventory ??= new();
        match.PlayerMatchInventory.Items ??= [];
        match.PlayerMatchInventory.Items.Add(new MatchInventoryItem { Id = BoostType.KeepPlayingToken, Count = KeepPlayingTokens });
    }

    /// <summary>Returns the boosts as items of a match, without unknown ones.</summary>
    internal static MatchInventory ToInventory(IEnumerable<BoostData>? boosts)
    {
        var items = new List<MatchInventoryItem>();
        foreach (var boost in boosts ?? [])
        {
            var itemId = ConvertBoostIdToMatchItem(boost.Id);
            if (itemId != "") items.Add(new() { Id = itemId, Count = boost.Count });
        }
        return new() { Items = items };
    }

    // A boost has two IDs: players own it as "boost_swap", for example, and use it in matches as the item "Swap".

    /// <summary>Converts the ID of a boost that players own to that of the item in a match. If it's unknown, logs a warning and returns "".</summary>
    public static string ConvertBoostIdToMatchItem(string? boostId)
    {
        var matchItemId = BoostKind.Find(boostId)?.Id;
        if (matchItemId == null) Log.Warning($"[GameParameterOperations] Unknown boost ID: {boostId}");
        return matchItemId ?? "";
    }

    /// <summary>
    /// Converts the ID of an item in a match to that of the boost that players own. If the item isn't a boost, such as the token to keep playing, logs a
    /// warning and returns an empty string.
    /// </summary>
    public static string ConvertBoostTypeToBoostId(string? matchItemId)
    {
        var boostId = BoostKind.Find(matchItemId)?.PowerupId;
        if (boostId == null) Log.Warning($"[GameParameterOperations] Unknown match item ID: {matchItemId}");
        return boostId ?? "";
    }
}
