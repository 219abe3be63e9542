using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using MatchConfig = Varnolo.Match.Older.MatchConfig;

namespace Varnolo.LegacyBoard;

/// <summary>Creates the rules and settings of a game from its parameters.</summary>
internal sealed partial class Board
{
    private GameTerms CreateTerms(GameParameters parameters)
    {
        var level = LevelParameters.GetLevelParameters(parameters.Level);
        var isLevel = parameters.Type == GameType.Saga;
        return new()
        {
            Match = CreateMatch(parameters, level),
            Network = _onlineMatch?.Network,
            StoneNames = PickStones(parameters.MatchConfig),
            Rounds = parameters.RoundBased.Enabled ? Math.Max(1, parameters.RoundBased.Rounds) : 1,
            EarlierBoards = isLevel ? [.. (level.EarlierBoards ?? []).Select(static board => (board.Player1Board, board.Player2Board))] : [],
            HasFreeTurns = !isLevel || HasRule(level, OverrideRules.FreeTurnRule, MatchModifierType.ExtraMoveMode),
            HasCaptures = !isLevel || HasRule(level, OverrideRules.CaptureRule, MatchModifierType.CaptureMode),
            TimePerTurn = parameters.TimedTurns.Enabled ? parameters.TimedTurns.TimePerTurn : 0,
            OpponentTimeBuffer = parameters.TimedTurns.OpponentTimeBuffer,
            TimeExtension = General.Data.TimeExtensionPerMoveSeconds,
            AutoMoveDelay = (General.Data.AutoMoveDelayMinSeconds, General.Data.AutoMoveDelayMaxSeconds),
            Ai = CreateAiTerms(parameters.Ai, level, isLevel),
            BoostUsageDifficultyReduce = parameters.DynamicEnhancements.BoostUsageDifficultyReduce,
            KeepPlayingDifficultyReduce = parameters.DynamicEnhancements.KeepPlayingDifficultyReduce,
            Stars = isLevel && parameters.Stars.Enabled ? StarScoring.GetConfigForLevel(parameters.Level) : null,
            FindPowerup = FindPowerup,
        };
    }

    private MatchConfig CreateMatch(GameParameters parameters, PopulatedLevelParameters level)
    {
        // In a match's settings, the slot design is the stones in a player's pits, and the ball count goal is the target.
        var match = parameters.MatchConfig;
        // Both players of an online game need the same stones, so the terms define them.
        if (parameters.Terms is { Board: { Length: BoardState.SlotCount } stones })
        {
            // The last slot of each side is its store.
            var side1 = stones[..BoardState.SlotsPerSide];
            var side2 = stones[BoardState.SlotsPerSide..];
            match = match with
            {
                Player1SlotDesign = side1[..^1],
                Player1Store = side1[^1],
                Player2SlotDesign = side2[..^1],
                Player2Store = side2[^1],
            };
        }
        return match with
        {
            Player1Id = match.Player1Id ?? LocalPlayer.Id,
            Player2Id = match.Player2Id ?? Opponent.Id,
            BallCountGoal = match.BallCountGoal > 0 ? match.BallCountGoal : level.WinTargetScore,
        };
    }

    /// <summary>
    /// How much lower the bot's difficulty is in levels, in percentage points. This bot plans whole turns, so
    /// without the reduction it would be stronger than the newer board's.
    /// </summary>
    private const float LevelDifficultyReduction = 25;

    private static AiTerms CreateAiTerms(AiSettings ai, PopulatedLevelParameters level, bool isLevel) => new(
        Difficulty: isLevel ? ai.Difficulty - LevelDifficultyReduction : ai.Difficulty,
        SearchDepth: Math.Max(1, ai.SearchDepth),
        MinimumWait: ai.MinYieldingTimeSeconds,
        MaximumWait: ai.MaxYieldingTimeSeconds,
        Timeout: Math.Max(1, ai.ThinkingTimeoutSeconds),
        PowerupThreshold: ai.PowerupsStoreCountDifferenceThreshold,
        // The bot plays better once it's more than this many stones behind. Levels give the difference as a negative number.
        BoostScoreDifference: Math.Abs(level.LossDifficultyRampUpThreshold),
        BoostScoreAmount: level.LossDifficultyRampUpAmount);

    /// <summary>Whether a rule applies in a level: new players have already learned it, and the level doesn't leave it out.</summary>
    /// <param name="newerName">The same rule's name on the newer board, which levels use to leave it out.</param>
    private bool HasRule(PopulatedLevelParameters level, OverrideRules rule, string newerName) =>
        RuleUnlocks.IsRuleUnlocked(rule, level.Level) && level.LeftOutRule != newerName;

    /// <summary>Returns the stone types of player 1 and player 2.</summary>
    private string[] PickStones(MatchConfig match)
    {
        // Online, both machines must use the same ones.
        if (_onlineMatch != null) return [BallCollection.Pebble, BallCollection.Pebble];
        return LocalPlayer.Id == match.Player2Id
            ? [PickStone(Opponent), PickStone(LocalPlayer)]
            : [PickStone(LocalPlayer), PickStone(Opponent)];
    }

    /// <summary>Picks one of the stones in the player's loadout at random.</summary>
    private static string PickStone(Player player)
    {
        Ball[] stones = [.. player.Controller.Profile.GetLoadout().Balls.OfType<Ball>()];
        return stones.Length switch
        {
            0 => BallCollection.Pebble,
            1 => stones[0].ID,
            _ => stones[Random.Range(0, stones.Length)].ID,
        };
    }

    private PowerupTerms? FindPowerup(string id)
    {
        if (_onlineMatch != null) return BoardRules.FindFixedTerms(id);
        if (PowerUps.PowerUps.FirstOrDefault(row => row.Id == id) is not { } data) return null;
        var ownedPowerup = FindOwned(LocalPlayer) ?? FindOwned(Opponent);
        return new PowerupTerms(Cost: ownedPowerup?.GetCost() ?? data.Cost, Count: Math.Max(1, data.Count));

        Powerup? FindOwned(Player player) => (player.Stock as LoadoutPowerups)?.Find(id);
    }

    private static IPowerupStock? CreatePowerupStock(Profile profile, GameParameters parameters) => parameters.Powerups switch
    {
        { Enabled: false } when parameters.Type == GameType.Saga => null,
        { Type: PowerupType.Random } => new RandomPowerups(profile),
        _ when parameters.Type is GameType.PvP or GameType.PwF => DuelPowerups.FromLoadout(profile),
        _ => new LoadoutPowerups(profile),
    };
}
