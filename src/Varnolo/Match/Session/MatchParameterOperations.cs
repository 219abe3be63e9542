/*
 * Turns a level number into a complete match against the bot. CreateFromConfigs reads the level's
 * rows, lets the difficulty factors shift the starting chance, the opponent's boosts and the bot's
 * search depth, and then adds the player's equipment. A lesson takes the same path first:
 * CreateLesson builds the ordinary match and then replaces its starter, rounds and modifiers. The
 * two Try methods wrap these paths and turn exceptions into a log entry and false. No match is
 * kept between calls.
 */
using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Session;

/// <summary>
/// Creates the match for a level from the config tables or a lesson, and adds the
/// player's equipment. Levels that aren't in the tables get an ordinary match.
/// </summary>
internal sealed partial class MatchParameterOperations() : BaseService(autoInitialize: false)
{
    /// <summary>
    /// The winning score of a round whose row gives none.
    /// </summary>
    private const int DefaultTarget = 25;

    /// <summary>
    /// Used where the tables name no layout: the first for a round's board, the second for the
    /// stones added during a match. Both are static, so the matches that fall back to them share
    /// the same objects.
    /// </summary>
    private static readonly BoardLayout
        DefaultBoard = new RandomBoardLayout(minStoneCount: 3, maxStoneCount: 6),
        DefaultAddedStones = new RandomBoardLayout(minStoneCount: 1, maxStoneCount: 3);

    [Injected] private partial SagaWorld World { get; }
    [Injected] private partial ILevelParametersProvider Levels { get; }
    [Injected] private partial IMatchModifierConfigProvider Modifiers { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial IBoardLayoutConfigProvider BoardLayouts { get; }
    [Injected] internal partial ITutorialConfigProvider Tutorials { get; }
    [Injected] private partial ISagaService SagaService { get; }

    public bool TryCreateFromConfigs(int level, string playerId, string opponentId, [NotNullWhen(true)] out MatchParameters? match)
    {
        // If CreateFromConfigs throws, the assignment in the try block never happens, and this
        // null makes the method return false.
        match = null;
        try
        {
            match = CreateFromConfigs(level, playerId, opponentId);
        }
        catch (Exception exception)
        {
            Log.Error($"[MatchParameterOperations] Failed to create MatchParameters from configs: {exception.Message}");
        }
        return match != null;
    }

    /// <summary>
    /// Lets exceptions through to the caller, unlike TryCreateFromConfigs.
    /// </summary>
    public MatchParameters CreateFromConfigs(int level, string playerId, string opponentId)
    {
        var parameters = Levels.GetLevelParameters(level);
        // Read once, so that the starting chance, the boosts and the search depth of a match rest
        // on the same factors.
        var factors = World.Difficulty.GetFactors(level);
        var opponentBoosts = GetOpponentBoosts(parameters.Loadout, factors);
        // The starter is drawn anew on each call. With a chance of 0.5 and a multiplier of 1.2,
        // the player starts if the random number is at most 0.6.
        var match = new MatchParameters
        {
            PlayerId = playerId,
            OpponentId = opponentId,
            StartingPlayerId = PlayerStarts(parameters.Match.StartingPlayerChance, factors) ? playerId : opponentId,
            MatchId = GameParameterOperations.CreateMatchId(GameModeType.PvE),
            GameMode = GameModeType.PvE,
            OpponentMatchInventory = GameParameterOperations.ToInventory(opponentBoosts),
            RoundParameters = CreateRounds(parameters, factors),
            MatchModifiers = CreateModifiers(parameters.Match.MatchModifierId),
            Metadata = new PvEMatchMetadata
            {
                SagaLevel = level,
                OpponentName = GetOpponentName(level),
                HasPreviouslyCompleted = World.PlayerState.HasWon(level),
            },
            DrawAddStonesLayout = FindLayout(parameters.Match.DrawAddStonesLayoutId) ?? DefaultAddedStones,
        };
        // Sets the player's inventory and the skins, which the initialiser above leaves out.
        Equip(match);
        GameParameterOperations.AddKeepPlayingTokens(match);
        return match;
    }

    /// <summary>Creates a level's match with the given lesson. Returns false and logs a warning if there is no such lesson.</summary>
    public bool TryCreateFromConfigsWithSpecificTutorial(
        int level, string playerId, string opponentId, string tutorialKey, [NotNullWhen(true)] out MatchParameters? match)
    {
        match = null;
        try
        {
            // An unknown key only gives a warning, while an exception from CreateLesson is logged
            // as an error. The match stays null and the caller gets false in both cases.
            if (Tutorials.TryGetTutorialMatchParametersByBoardRuleKey(tutorialKey, out var lesson)) match = CreateLesson(lesson, level, playerId, opponentId);
            else Log.Warning($"[MatchParameterOperations] No tutorial config found for key: {tutorialKey}");
        }
        catch (Exception exception)
        {
            Log.Error($"[MatchParameterOperations] Failed to create MatchParameters for tutorial '{tutorialKey}': {exception.Message}");
        }
        return match != null;
    }

    /// <summary>Creates a level's match with the board and the steps of a lesson. The player always starts.</summary>
    internal MatchParameters CreateLesson(MatchParameters lesson, int level, string playerId, string opponentId)
    {
        var match = CreateFromConfigs(level, playerId, opponentId);
        match.StartingPlayerId = playerId;
        if (lesson.RoundParameters is { Length: > 0 } rounds)
        {
            // The level's last round fills the gaps in the lesson's rounds, so the level's match
            // needs at least one. If that round's target is 40, a lesson round with target 0 gets
            // 40, and one with target 10 keeps 10. A lesson round with its own modifiers replaces
            // the whole list, including the level's bot settings.
            var levelRound = match.RoundParameters[^1];
            // New objects are created, so that the level's values aren't written into the lesson's
            // own rounds.
            match.RoundParameters = [.. rounds.Select(round => new RoundParameters
            {
                BoardLayout = round.BoardLayout,
                TargetScore = round.TargetScore > 0 ? round.TargetScore : levelRound.TargetScore,
                RoundModifiers = round.RoundModifiers is { Count: > 0 } ? round.RoundModifiers : levelRound.RoundModifiers,
            })];
        }
        match.DrawAddStonesLayout = lesson.DrawAddStonesLayout ?? match.DrawAddStonesLayout;
        foreach (var modifier in lesson.MatchModifiers ?? [])
        {
            // The lesson's modifier takes the place of those with the same handler type. If the
            // lesson has two of one type, the later one remains.
            match.MatchModifiers!.RemoveAll(other => other.MatchHandlerType == modifier.MatchHandlerType);
            match.MatchModifiers.Add(modifier);
        }
        // Comes last, so that FindLentBoosts sees the lesson's rounds and modifiers. The inventory
        // was set by Equip.
        foreach (var boost in match.FindLentBoosts()) Lend(match.PlayerMatchInventory!, boost);
        return match;
    }

    /// <summary>
    /// The five providers start together, and the task completes once they have all finished.
    /// </summary>
    protected override Task OnInitialize() =>
        Task.WhenAll(Levels.Initialize(), Modifiers.Initialize(), PowerUps.Initialize(), Tutorials.Initialize(), SagaService.Initialize());

    /// <summary>Decides at random whether the player starts. Without a configured chance, they always do.</summary>
    private static bool PlayerStarts(float? chance, ResponsiveDifficultyFactors factors) =>
        chance == null || ThreadSafeRandom.NextDouble() <= chance * factors.StartingChanceMultiplier;

    /// <summary>Returns the boosts and the perk of a level's opponent, adjusted to the player's last results.</summary>
    private static List<BoostData> GetOpponentBoosts(LoadoutConfigItem loadout, ResponsiveDifficultyFactors factors)
    {
        // The perk is added after the change, so BoosterChange doesn't affect its count of one.
        var boosts = DifficultyCalculatorService.ChangeBoosts(loadout.Boosts ?? [], factors.BoosterChange);
        if (!string.IsNullOrEmpty(loadout.Perk)) boosts.Add(new BoostData(loadout.Perk, Count: 1));
        return boosts;
    }

    /// <summary>
    /// Without an ID, the result is a new empty list rather than null, because CreateLesson may add
    /// modifiers to it.
    /// </summary>
    private List<IMatchModifier> CreateModifiers(string? modifierId) =>
        string.IsNullOrEmpty(modifierId) ? [] : Modifiers.GetMatchModifierConfig(modifierId).ConvertToMatchModifiers(BoardLayouts);

    /// <summary>
    /// Returns null without an ID, so that each caller can choose its own default.
    /// </summary>
    private BoardLayout? FindLayout(string? layoutId) =>
        string.IsNullOrEmpty(layoutId) ? null : Levels.GetBoardLayoutConfig(layoutId).ConvertToBoardLayout();

    /// <summary>Creates the rounds of a level. If the tables have none, it is a single round on an ordinary board.</summary>
    private RoundParameters[] CreateRounds(LevelParameters level, ResponsiveDifficultyFactors factors)
    {
        // An empty row goes through the same CreateRound, which fills in the default board and
        // target.
        if (level.Match.Rounds is not { Count: > 0 } rounds) return [CreateRound(new MatchRoundData(), Levels.GetAIDifficultyConfig(difficultyId: null))];
        // Rounds and difficulties are paired by position, and Zip stops at the shorter list: three
        // rounds with two difficulties give two rounds.
        return [.. rounds.Zip(level.AIDifficulties, CreateRound)];

        RoundParameters CreateRound(MatchRoundData round, AIDifficultyConfigItem difficulty) => new()
        {
            BoardLayout = FindLayout(round.BoardLayoutId) ?? DefaultBoard,
            TargetScore = round.WinTargetScore ?? DefaultTarget,
            RoundModifiers = [new RoundModifier { Name = RoundModifierType.AI, ModifierConfig = CreateAIConfig(difficulty, level, factors.LookaheadIncrease) }],
        };
    }

    /// <summary>
    /// Combines the round's difficulty, the level's bot profile and the general waiting times. A
    /// missing search depth counts as 1, and the result never falls below 1: a depth of 3 with an
    /// increase of -1 gives 2, while a depth of 1 with -2 still gives 1.
    /// </summary>
    private AIConfig CreateAIConfig(AIDifficultyConfigItem difficulty, LevelParameters level, int lookaheadIncrease)
    {
        var general = World.General;
        return new()
        {
            MinimumWaitSeconds = general.SagaBotMinYieldingTimeSeconds,
            MaximumWaitSeconds = general.SagaBotMaxYieldingTimeSeconds,
            ThinkingBufferSeconds = .5f,
            BotProfile = level.BotProfile.ProfileId,
            SearchDepthOverride = Math.Max(1, (difficulty.SearchDepthOverride ?? 1) + lookaheadIncrease),
            MinBotDifficulty = (int)difficulty.MinBotDifficulty,
            MaxBotDifficulty = (int)difficulty.MaxBotDifficulty,
            KeepPlayingDifficultyDecrease = difficulty.KeepPlayingDifficultyDecrease,
            BoostUsageDifficultyDecrease = difficulty.BoostUsageDifficultyDecrease,
            MoveFilterConfigs = World.Difficulty.CreateMoveFilterConfigs(difficulty, level.Level),
        };
    }

    /// <summary>Adds one boost of the kind that the lesson teaches, even if the player already has some. Perks are only added if missing.</summary>
    private static void Lend(MatchInventory inventory, string boost)
    {
        inventory.Items ??= [];
        // TakeOne is handled as a perk, so an owned one keeps its count, whereas two of another
        // boost become three.
        var isPerk = boost == BoostType.TakeOne;
        var owned = inventory.Items.Find(item => item.Id == boost);
        if (owned == null) inventory.Items.Add(new MatchInventoryItem { Id = boost, Count = 1 });
        else if (!isPerk) owned.Count++;
    }

    /// <summary>Adds the player's loadout and the equipped looks to the match.</summary>
    private void Equip(MatchParameters match)
    {
        match.PlayerMatchInventory = GameParameterOperations.ToInventory(World.Player.GetEquippedBoosts());
        match.BoardSkin = World.Wallet.GetEquippedId(WalletConst.BoardCosmeticID);
        match.PlayerStoneSkin = World.Wallet.GetEquippedId(WalletConst.StoneCosmeticID);
        match.OpponentStoneSkin = "default";
    }

    /// <summary>
    /// The level's character profile supplies the name, which is why OnInitialize also starts
    /// SagaService.
    /// </summary>
    private string GetOpponentName(int level) => SagaService.GetLevelCharacterProfile(level).ChallengerName;
}
