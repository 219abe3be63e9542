/*
 * Checks how configured levels and tutorials become matches, and how older game parameters become
 * a match and are converted back. Besides comparing fields, the tests play the results: a
 * MatchTable runs the match services without a board, and a simulator plays seeded matches against
 * bots. MatchParameterOperations is initialized in the constructor, before any test creates a
 * match. Where logged messages matter, an ErrorLog is opened before the calls that may write them.
 */
using Levels.Simulation;
using Varnolo.Config;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using MatchConfig = Varnolo.Match.Older.MatchConfig;

namespace Varnolo.Tests.Match;

/// <summary>Tests how levels, tutorials and game parameters are converted to matches.</summary>
public sealed class LevelMatchTests : IDisposable
{
    private readonly GameRun _run = new();

    public LevelMatchTests() => _run.Host.Run(_run.Get<MatchParameterOperations>().Initialize);

    [Fact]
    public void An_undefined_level_becomes_an_ordinary_match()
    {
        using var log = new ErrorLog();
        // Level 5000 isn't configured, yet creation succeeds: it falls back to one round on a
        // random board and reports the gap only in the log.
        Assert.True(_run.Get<MatchParameterOperations>().TryCreateFromConfigs(5000, "me", "Bot", out var match));
        var round = Assert.Single(match.RoundParameters);
        Assert.Equal(25, round.TargetScore);
        Assert.Equal(BoardLayoutType.Random, round.BoardLayout.Type);
        Assert.Equal("me", match.StartingPlayerId);
        Assert.Contains("Level is not registered: 5000", log.Errors);
        // Starting the match shows that the fallback is complete enough for the match services; an
        // exception here fails the test.
        new MatchTable().Core.StartMatch(match);
    }

    [Fact]
    public void A_boss_level_has_three_rounds_and_uses_the_players_loadout()
    {
        // The boost has to be equipped before the match is created, because the match inventory is
        // filled from the loadout at that moment.
        _run.Player.Loadout.EquipBoost(_run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetComponent<Powerup>("boost_swap"), 0);
        var match = _run.Get<MatchParameterOperations>().CreateFromConfigs(10, "me", "Bot");
        Assert.Equal(3, match.RoundParameters.Length);
        Assert.All(match.RoundParameters, round => Assert.Single(round.RoundModifiers!));
        // The token for continuing after a lost round is added after the equipped boost, though it
        // isn't part of the loadout set up here.
        Assert.Equal([BoostType.Swap, BoostType.KeepPlayingToken], match.PlayerMatchInventory!.Items!.Select(item => item.Id));
        Assert.Equal(10, Assert.IsType<PvEMatchMetadata>(match.Metadata).SagaLevel);
    }

    [Fact]
    public void Every_level_starts_and_can_be_won_and_lost()
    {
        using var log = new ErrorLog();
        var matches = _run.Get<MatchParameterOperations>();
        var bots = new BotProfiles(_run.Get<IBotProfileDataProvider>());
        // Winning weighs 100 against at most 2 for anything else, so this player prefers a winning
        // move to any collection of stones it can see three moves deep.
        SimulatedPlayer goodPlayer = new(new(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0), SearchDepth: 3)
        {
            Carelessness = .1f,
        };
        foreach (var level in LevelsConfig.Instance.GetAllLevels().Select(row => row.Level!.Value))
        {
            // The level is also started on the match services, because the simulated matches below
            // don't use this table.
            new MatchTable().Core.StartMatch(Create());
            // Two different players are used on purpose: a strong one has to win at least once,
            // and one that moves at random has to lose at least once.
            Assert.True(IsEverWonBy(MatchTable.Me, goodPlayer), $"Level {level} cannot be won");
            Assert.True(IsEverWonBy(MatchTable.Other, SimulatedPlayer.Random), $"Level {level} cannot be lost");

            MatchParameters Create() => matches.CreateFromConfigs(level, MatchTable.Me, MatchTable.Other);

            // Any stops at the first seed with the wanted winner, so all 500 matches are played
            // only for a level that fails.
            bool IsEverWonBy(string winner, SimulatedPlayer player) => Enumerable.Range(0, 500).Any(seed =>
            {
                // The starting player and the opponent's skill are chosen at random for every match.
                var match = Create();
                // Each round brings its own opponent, whose settings are in the round's first
                // modifier. A round without modifiers would throw here.
                var opponents = match.RoundParameters.Select(static round => (AIConfig)round.RoundModifiers![0].ModifierConfig!)
                    .Select(bot => SimulatedPlayer.Of(bot, bots.Choose(bot.BotProfile)));
                return new MatchSimulator(match, player, [.. opponents]).Play(seed).WinningPlayerId == winner;
            });
        }
        // The log has been open since before the first level, so one warning or error from any
        // level fails the test.
        Assert.Empty(log.Errors.Concat(log.Warnings));
    }

    /// <summary>
    /// The last argument tells whether the final move shown is an extra move. It is false for the
    /// tutorials that end in an ordinary sowing, a capture or an incineration.
    /// </summary>
    [Theory]
    [InlineData("Sow", 1, false)]
    [InlineData("ExtraTurn", 2)]
    [InlineData("Capture", 3, false)]
    [InlineData("TakeOnePerk", 8)]
    [InlineData("Incinerate", 11, false)]
    [InlineData("Swap", 21)]
    [InlineData("BackOne", 31)]
    public void Every_tutorial_can_be_played_as_instructed_at_its_level(string key, int level, bool leadsToAnotherMove = true)
    {
        var matches = _run.Get<MatchParameterOperations>();
        Assert.True(matches.TryCreateFromConfigsWithSpecificTutorial(level, MatchTable.Me, MatchTable.Other, key, out var match));
        // A tutorial match has a single round but keeps the target score of the level's first
        // round.
        Assert.Equal(
            matches.CreateFromConfigs(level, MatchTable.Me, MatchTable.Other).RoundParameters[0].TargetScore, Assert.Single(match.RoundParameters).TargetScore);
        var table = new MatchTable();
        table.Core.StartMatch(match);
        // Using a boost takes two steps: one highlights the boost and a later one the slot to use
        // it on. The id is kept here in between.
        string? boost = null;
        foreach (var step in ((TutorialMatchModifier)match.FindModifier(MatchModifierType.Tutorial)!).TutorialSteps!)
        {
            // The previous move has to be shown and the turn passed on before the next one is
            // accepted. Steps that highlight neither a boost nor a slot submit nothing.
            table.Settle();
            if (step.Highlight?.Type == HighlightType.Boost) boost = step.Highlight.Data!.BoostId;
            else if (step.Highlight is { Data.SlotIndex: var slot })
            {
                Assert.True(
                    table.TrySubmitMove(boost == null ? MatchTable.SowMove(MatchTable.Me, slot) : table.BoostMove(MatchTable.Me, boost, slot)),
                    $"step {step.StepIndex}");
                // Without this reset, the next highlighted slot would be boosted again instead of
                // sown.
                boost = null;
            }
        }
        table.Settle();
        Assert.Equal(leadsToAnotherMove, table.Shown[^1].MoveType == MoveType.ExtraMove);
    }

    [Fact]
    public void Each_rule_is_taught_at_the_level_where_it_first_applies()
    {
        var rules = BoardRulesUnlockConfigDataProvider.Instance;
        var slides = BoardRulesSlidesConfigDataProvider.Instance;
        foreach (var rule in rules.Data.BoardRulesUnlockSets!) Assert.True(slides.GetSlides(rule.Key, out _), rule.Key);
        // The comparison works both ways: a modifier that is missing after its rule is unlocked
        // fails, and so does one that appears too early.
        foreach (var (key, type) in new[] { ("ExtraTurn", MatchModifierType.ExtraMoveMode), ("Capture", MatchModifierType.CaptureMode) })
            // Some later chapters leave out a rule.
            foreach (var level in Enumerable.Range(1, 40))
                Assert.Equal(
                    rules.GetAllRuleUnlockSetsOfTypeLevel().Exists(rule => rule.Key == key && rule.UnlockCriteria!.Level <= level),
                    _run.Get<MatchParameterOperations>().CreateFromConfigs(level, "me", "Bot").FindModifier(type) != null);
        Assert.True(rules.IsVictoryViewSpecified(2, BoardRuleVictoryView.Claim) && rules.IsVictoryViewSpecified(3, BoardRuleVictoryView.Claim));

        Assert.True(rules.TryGetInventoryUnlockSet(out var lessons));
        // Comparing sequences also fixes the order of the lessons: the perk comes first, then the
        // three boosts.
        var powerups = new[] { "perk_take_ball", "boost_incinerate", "boost_swap", "boost_back_one" }
            .Select(id => _run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetComponent<Powerup>(id)!.PowerupName);
        Assert.Equal(powerups, lessons.Select(lesson => lesson.UnlockCriteria!.InventoryItem));
    }

    [Fact]
    public void Game_parameters_survive_conversion_to_a_match_and_back()
    {
        var game = new GameParameters
        {
            Type = GameType.Saga,
            Level = 20,
            MatchConfig = new()
            {
                Player1Id = "me", Player2Id = "Bot", StartingPlayerId = "me", MatchId = "m", BallCountGoal = 21, Player1SlotDesign = [5, -1], Player2Store = 2,
            },
            PlayerBoosts = [new("boost_swap", 2), new("boost_unheard_of", 1)],
            OpponentBoosts = [new("perk_take_ball", 1)],
            RoundBased = new(Enabled: true, Rounds: 3),
            TimedTurns = new(Enabled: true, 15, 2),
            Ai = new() { Difficulty = 40.5f, SearchDepth = 2 },
        };
        Assert.True(_run.Get<GameParameterOperations>().TryConvertToMatchParameters(game, out var match));
        Assert.Equal(3, match!.RoundParameters.Length);
        // The slot design sets slot 0 to 5. Its -1 and the slots it doesn't list, here 1 to 5, are
        // filled with 3 to 6 stones each. Slots 6 and 13 are the stores, which take 0 and the
        // given 2.
        var counts = ((CustomBoardLayout)match.RoundParameters[0].BoardLayout).SlotStoneCounts!;
        Assert.Equal(5, counts[0]);
        Assert.Equal(0, counts[6]);
        Assert.Equal(2, counts[13]);
        Assert.All(counts[1..6], count => Assert.InRange(count, 3, 6));
        Assert.NotNull(match.FindModifier(MatchModifierType.CaptureMode));
        Assert.Equal("Bram", match.Metadata!.OpponentName);
        Assert.Equal(3, match.PlayerMatchInventory!.CountOf(BoostType.KeepPlayingToken));

        Assert.True(GameParameterOperations.TryConvertToGameParameters(match, out var convertedGame));
        Assert.Equal(GameType.Saga, convertedGame!.Type);
        Assert.Equal(20, convertedGame.Level);
        Assert.Equal("m", convertedGame.GameId);
        Assert.Equal(21, convertedGame.MatchConfig.BallCountGoal);
        // The fraction is lost on the way: 40.5 goes in and 40 comes back.
        Assert.Equal(40f, convertedGame.Ai.Difficulty);
        Assert.Equal(2, convertedGame.Ai.SearchDepth);
        Assert.Equal(15f, convertedGame.TimedTurns.TimePerTurn);
        Assert.Equal(3, convertedGame.RoundBased.Rounds);
        // The boost with an unknown id is dropped by the conversion without making it fail, so
        // only the swap returns.
        Assert.Equal([new BoostData("boost_swap", 2)], convertedGame.PlayerBoosts!);

        // The log is opened only now, so it counts the errors of the failed conversion alone. An
        // empty match configuration gives false and one error, not an exception.
        using var log = new ErrorLog();
        Assert.False(_run.Get<GameParameterOperations>().TryConvertToMatchParameters(game with { MatchConfig = new MatchConfig() }, out _));
        Assert.Single(log.Errors);
    }

    public void Dispose() => _run.Dispose();
}
