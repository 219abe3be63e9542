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

    // Each boost has two IDs: one under which the player owns it, and one under which it's used in matches.

    /// <summary>Converts the ID of one of the player's boosts to that of the item in a match. Returns an empty string if the boost is unknown.</summary>
    public static string ConvertBoostIdToMatchItem(string? boostId)
    {
        var item = BoostKind.Find(boostId)?.Id;
        if (item == null) Log.Warning($"[GameParameterOperations] Unknown boost ID: {boostId}");
        return item ?? "";
    }

    /// <summary>
    /// Converts the ID of an item in a match to that of the player's boost. For items that aren't boosts, such as the token to keep playing, logs a warning
    /// and returns an empty string.
    /// </summary>
    public static string ConvertBoostTypeToBoostId(string? matchItemId)
    {
        var boost = BoostKind.Find(matchItemId)?.PowerupId;
        if (boost == null) Log.Warning($"[GameParameterOperations] Unknown match item ID: {matchItemId}");
        return boost ?? "";
    }

    public bool TryConvertToMatchParameters(GameParameters game, out MatchParameters? match) =>
        Try(() => ConvertToMatchParameters(game), "GameParameters to MatchParameters", out match);

    /// <summary>Converts launch parameters to those of a match. Throws if they don't describe one.</summary>
    public MatchParameters ConvertToMatchParameters(GameParameters game)
    {
        if (game.Terms is { } terms) return CreateDuel(game, terms);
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

    protected override Task OnInitialize() => Task.WhenAll(LevelParameters.Initialize(), Hints.Initialize(), BoardRules.Initialize());

    internal static string CreateMatchId(string kind) => $"{kind}_{Guid.NewGuid().ToString("N")[..8]}";

    internal static MatchInventory ToInventory(IEnumerable<BoostData>? boosts) => new()
    {
        Items = [.. (boosts ?? []).Select(static boost => new MatchInventoryItem { Id = ConvertBoostIdToMatchItem(boost.Id), Count = boost.Count })
            .Where(static item => item.Id != "")],
    };

    /// <summary>Gives the player tokens to continue after a lost round, if the match allows that.</summary>
    internal static void AddKeepPlayingTokens(MatchParameters match)
    {
        if (match.FindModifier(MatchModifierType.KeepPlaying) == null) return;
        match.PlayerMatchInventory ??= new();
        match.PlayerMatchInventory.Items ??= [];
        match.PlayerMatchInventory.Items.Add(new MatchInventoryItem { Id = BoostType.KeepPlayingToken, Count = KeepPlayingTokens });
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

    private static string GetGameMode(GameType type) => type switch
    {
        GameType.Saga or GameType.StreakMode => GameModeType.PvE,
        GameType.Multiplayer or GameType.PvP or GameType.PwF => GameModeType.PvP,
        _ => GameModeType.Local,
    };

    private static MatchMetadata CreateMetadata(GameParameters game) => game.Type switch
    {
        GameType.Saga or GameType.StreakMode => new PvEMatchMetadata { SagaLevel = game.Level, HasPreviouslyCompleted = game.HasPreviouslyCompleted },
        GameType.PvP => new PvPMatchMetadata { PvPType = PvPType.PvP },
        GameType.PwF => new PvPMatchMetadata { PvPType = PvPType.PwF },
        _ => new MatchMetadata(MatchMetadataType.Default),
    };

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
        var pits = new int[PitsPerSide];
        for (var pit = 0; pit < pits.Length; pit++)
        {
            var isDesigned = pit < design?.Length && design[pit] >= 0;
            pits[pit] = isDesigned ? design![pit] : ThreadSafeRandom.Range(MinRandomStones, MaxRandomStones + 1);
        }
        return pits;
    }

    private RoundParameters CreateRoundParameters(GameParameters game) => new()
    {
        BoardLayout = ConvertBoardLayout(game.MatchConfig),
        TargetScore = game.MatchConfig.BallCountGoal,
        RoundModifiers = game.Type == GameType.Saga || game.Ai.Difficulty > 0
            ? [new() { Name = RoundModifierType.AI, ModifierConfig = CreateAIConfig(game) }]
            : [],
    };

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
        // Two rules only apply once the player has had their lesson. A level can leave out one of them.
        var leftOutRule = LevelParameters.GetLevelParameters(game.Level).LeftOutRule;
        var pastLessons = BoardRules.GetAllRuleUnlockSetsOfTypeLevel().Where(lesson => lesson.UnlockCriteria?.Level <= game.Level);
        foreach (var lesson in pastLessons)
            switch (lesson.Key)
            {
                case "ExtraTurn" when leftOutRule != MatchModifierType.ExtraMoveMode:
                    yield return new ExtraMoveModifier { EnableHints = true };
                    break;
                case "Capture" when leftOutRule != MatchModifierType.CaptureMode:
                    yield return new CaptureModifier { EnableHints = true };
                    break;
            }
        if (game.Powerups.Enabled) yield return new BoostModifier { BoostCosts = PowerUpsConfig.Instance.GetBoostCosts() };
        if (game.Level >= FirstLevelWithKeepPlaying) yield return new KeepPlayingModifier();
        // Lets the board hint at the best move.
        if (game.Level <= LastLevelWithHints && Hints.GetLevel(game.Level) is { } hints)
            yield return new YNWAHintModifier(new HintConfig { Frequency = hints.Frequency, Delay = hints.Delay });
    }
}
