/*
 * Checks the level tables that ship with the game, and the rules for reading values from them.
 * Tests of shipped data create a ConfigWorld with ownResources set to false and load the tables,
 * then follow the ids from a level to its match, modifiers, layouts and other rows. Lookups report
 * missing rows through the log, so an ErrorLog is part of the check. Other tests use small inputs
 * of their own to pin down prices, custom boards and the help a player gets after losses.
 */
using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Parts;

namespace Varnolo.Tests.Config;

public class LevelTableTests
{
    [Fact]
    public void Every_level_refers_to_existing_rows()
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        var layouts = BoardLayoutConfig.Instance.GetAllBoardLayouts();
        var difficulties = AIDifficultyConfig.Instance.GetAllAIDifficulties();
        // Compares whole sequences, so a gap, a duplicate or a level out of order fails here.
        Assert.Equal(Enumerable.Range(1, SagaProgression.LastLevel), LevelsConfig.Instance.GetAllLevels().Select(level => level.Level!.Value));
        foreach (var level in LevelsConfig.Instance.GetAllLevels())
        {
            // Look up the level's rows. Missing ones are logged.
            var match = MatchConfig.Instance.GetMatchConfig(level.MatchId);
            LoadoutConfig.Instance.GetLoadoutConfig(level.LoadoutId);
            BotProfileConfig.Instance.GetBotProfileConfig(level.BotProfileId!);
            // A level names either a boss or a character, so the lookup depends on BossId.
            if (string.IsNullOrEmpty(level.BossId)) CharacterConfig.Instance.GetCharacterConfig(level.CharacterId);
            else Assert.Contains(Bosses.All, boss => boss.Name == level.BossId);
            // Holds in both directions: levels 10, 20 and so on have a boss, and other levels have
            // none.
            Assert.Equal(level.Level % 10 == 0, !string.IsNullOrEmpty(level.BossId));
            // The row found must end at this very level, so a row that covers further levels
            // doesn't pass.
            Assert.Equal(level.Level, StarScoringConfigProvider.Instance.GetConfigForLevel(level.Level!.Value).MaxLevel);
            // The result isn't needed. Converting the rules makes problems in them show up in the
            // log.
            MatchModifierConfig.Instance.GetMatchModifierConfig(match.MatchModifierId).ConvertToMatchModifiers(BoardLayoutConfig.Instance);
            Assert.All(match.Rounds!, round =>
            {
                Assert.Contains(layouts, layout => layout.LayoutId == round.BoardLayoutId);
                Assert.Contains(difficulties, difficulty => difficulty.DifficultyId == round.AiDifficultyId);
            });
        }
        Assert.Empty(log.Errors.Concat(log.Warnings));
    }

    [Fact]
    public void A_level_goal_states_the_turn_time_of_its_match()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        foreach (var level in LevelsConfig.Instance.GetAllLevels())
        {
            var rules = MatchModifierConfig.Instance.GetMatchModifierConfig(MatchConfig.Instance.GetMatchConfig(level.MatchId).MatchModifierId);
            // A match without a timed rule counts as 0 seconds, which must also be the TurnSeconds
            // of its level.
            Assert.Equal(
                rules.Modifiers!.Find(static rule => rule.MatchHandlerType == MatchModifierType.TimedMode)?.InitialTimerDuration ?? 0,
                LevelParametersConfig.Instance.GetLevelParameters(level.Level!.Value).TurnSeconds);
        }
        Assert.True(LevelGoalDialogueConfigDataProvider.Instance.GetLevelGoalDialogue(61, out var goal));
        Assert.Equal("10 seconds a turn.", CombinedText.FromTable(goal.Body, 10).ToEnglish());

        // A chapter's rule is explained in its first level.
        Assert.All(
            LevelsConfig.Instance.GetAllLevels().Where(static level => level.Chapter != null && ChapterLook.All.ContainsKey(level.Chapter)).DistinctBy(static level => level.Chapter),
            static level => Assert.True(LevelGoalDialogueConfigDataProvider.Instance.GetLevelGoalDialogue(level.Level!.Value, out _)));
    }

    /// <summary>Old remote tables may still contain boost prices for individual matches.</summary>
    [Theory]
    [InlineData(null, 3, 2)]
    [InlineData("""{ "Swap": 5 }""", 5, 2)]
    public void Boost_prices_come_from_the_table_unless_the_match_overrides_them(string? matchPrices, int swapPrice, int incineratePrice)
    {
        using var world = new ConfigWorld();
        world.Ship("Data/PowerUps", """{ "powerUps": [{ "id": "boost_swap", "cost": 3 }, { "id": "boost_incinerate", "cost": 2 }] }""");
        world.Load(PowerUpsConfig.Instance);
        // Without prices of its own the match gets a JSON null for BoostCosts, as the word null is
        // inserted into the text.
        var rule = JsonConvert.DeserializeObject<MatchModifierData>($$"""{ "MatchHandlerType": "BoostMode", "BoostCosts": {{matchPrices ?? "null"}} }""")!;
        var rules = new MatchModifierConfigItem { Modifiers = [rule] };
        var match = new MatchParameters { MatchModifiers = rules.ConvertToMatchModifiers(BoardLayoutConfig.Instance) };
        // Covers four sources of a price: Swap can be overridden by the match, Incinerate is in
        // the table, BackOne is missing there and takes the price of its BoostRule, and TakeOne
        // costs 0.
        string[] boosts = [BoostType.Swap, BoostType.Incinerate, BoostType.BackOne, BoostType.TakeOne];
        var unlisted = BoostRule.Find(BoostType.BackOne)!.Price;
        Assert.Equal([swapPrice, incineratePrice, unlisted, 0], boosts.Select(boost => BoostMoves.GetCost(boost, match)));
        // An override belongs to its match. The table still says 3 for Swap when the match asks
        // for 5.
        Assert.Equal([3, 2, unlisted, 0], boosts.Select(boost => PowerUpsConfig.Instance.GetBoostCosts()[boost]));
    }

    [Theory]
    [InlineData("[1,2,3,4,5,6,7,8,9,10,11,12,13,14]", 1)]
    [InlineData("[1,2,3]", 4)]
    [InlineData("[-1,2,3,4,5,6,7,8,9,10,11,12,13,14]", 4)]
    [InlineData("[1,", 4)]
    [InlineData(null, 4)]
    public void An_invalid_custom_board_falls_back_to_the_default(string? counts, int firstPit)
    {
        using var log = new ErrorLog();
        var layout = (CustomBoardLayout)new BoardLayoutConfigItem { Type = BoardLayoutType.Custom, CustomSlotCounts = counts }.ConvertToBoardLayout();
        // The first pit tells the boards apart: the valid list starts with 1 and the default with
        // 4. A list that is too short, has a negative count, can't be parsed or is null gives the
        // default.
        Assert.Equal(firstPit, layout.SlotStoneCounts![0]);
        Assert.Equal(14, layout.SlotStoneCounts.Length);
        // Falling back logs exactly one error, also when the list is null.
        Assert.Equal(firstPit == 4, log.Errors.Count == 1);
    }

    [Theory]
    [InlineData(0, 20, 0f)]
    [InlineData(2, 9, null)]
    [InlineData(4, 20, -33f)]
    [InlineData(9, 20, -36f)]
    public void Repeated_losses_make_the_opponent_weaker(int losses, int level, float? skill)
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ResponsiveLoseDifficultyConfig.Instance);
        // The expected null differs from 0: two losses at level 9 yield no change at all, while no
        // losses at level 20 yield a change of 0.
        Assert.Equal(skill, ResponsiveLoseDifficultyConfig.Instance.GetFactors(losses, level)?.DifficultyChange);
    }
}
