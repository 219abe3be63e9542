/*
 * Checks the converters that split a level's settings into rows for modifiers, matches, board
 * layouts and loadouts. Each Process method returns the id of the row for the given settings, and
 * the Write methods give the collected rows as text. A converter remembers the rows it has made,
 * so tests of sharing pass several levels through the same instance, while the test of
 * repeatability uses a new one each time. One test looks at the planned levels themselves, for
 * repeated boards and consistent opponents.
 */
using Levels.Converters;
using Levels.Journey;
using Varnolo.Config;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;

namespace Varnolo.Tests.Config;

/// <summary>Tests how the single row of a level becomes rows in many tables.</summary>
public class LevelConverterTests
{
    [Theory]
    [InlineData(1, "noModifier")]
    [InlineData(2, "ExtraMoveBoostMode")]
    [InlineData(5, "ExtraMoveCaptureBoostMode")]
    [InlineData(8, "ExtraMoveCaptureKeepPlayingBoostMode")]
    [InlineData(20, "ExtraMoveCaptureKeepPlayingBossBoostMode")]
    public void Rules_are_introduced_one_by_one_at_set_levels(int level, string modifiers) =>
        Assert.Equal(modifiers, new MatchModifierConfigConverter([]).ProcessMatchModifier(new() { Level = level }));

    [Fact]
    public void Chapters_can_omit_a_rule()
    {
        var modifiers = new MatchModifierConfigConverter([]);
        // The usual id at this stage is "ExtraMoveCaptureKeepPlayingBoostMode"; leaving out the
        // capture rule removes "Capture" from it.
        Assert.Equal("ExtraMoveKeepPlayingBoostMode", modifiers.ProcessMatchModifier(new() { Level = 201, LeftOutRule = MatchModifierType.CaptureMode }));
    }

    [Fact]
    public void Boss_matches_use_several_boards()
    {
        var matches = new MatchConfigConverter();
        matches.ProcessMatch(new() { Level = 20 }, "rules", "own", "bot", "third", "sixth");
        // The pattern checks the order: the two extra boards come first and the level's own board
        // last. A dot doesn't match a line break, so the names must also share a line.
        Assert.Matches("third.*sixth.*own", matches.WriteMatchConfig().Text);
    }

    [Fact]
    public void Boards_are_not_repeated_within_100_levels_and_opponents_keep_their_style()
    {
        var lastSeen = new Dictionary<string, int>();
        var styles = new Dictionary<string, (string, Chapter)>();
        foreach (var level in Itinerary.Tune(new Dictionary<int, Strength>()).Where(static level => level.Number > Level.LastFirstStep))
        {
            var board = Level.GetKey(level.Board, level.Theirs);
            // Relies on levels arriving in ascending order. A board last seen at level 150 may
            // return at 251 but not at 250.
            Assert.False(
                lastSeen.TryGetValue(board, out var previous) && level.Number - previous <= 100,
                $"level {level.Number} has the same board as level {previous}");
            lastSeen[board] = level.Number;
            // Boss levels take part in the check for boards but have no recurring face to compare.
            if (level.IsBoss) continue;
            var face = Faces.GetFace(level.Number);
            // On the first sighting of a face the fallback is the level's own pair, so the
            // comparison passes and the pair is stored for later levels.
            Assert.Equal((level.Style, level.Chapter), styles.GetValueOrDefault(face, (level.Style, level.Chapter)));
            styles[face] = (level.Style, level.Chapter);
            Assert.NotEqual(face, Faces.GetFace(level.Number + 1));
            // A face returns every third level within a group of ten, such as 21, 24 and 27. From
            // a last digit of 7 on, three levels further would reach the boss level or pass it.
            if (level.Number % 10 < 7) Assert.Equal(face, Faces.GetFace(level.Number + 3));
        }
    }

    [Fact]
    public void Levels_share_a_config_row_only_if_their_settings_are_identical()
    {
        // The two hint settings differ in Delay alone, which must be enough to keep levels 4 and 5
        // apart.
        var modifiers = new MatchModifierConfigConverter([
            new HintMoveLevelConfig { Level = 4, Frequency = 3, Delay = 1 },
            new HintMoveLevelConfig { Level = 5, Frequency = 3, Delay = 9 },
        ]);
        Assert.NotEqual(modifiers.ProcessMatchModifier(new() { Level = 4 }), modifiers.ProcessMatchModifier(new() { Level = 5 }));
        Assert.NotEqual(modifiers.ProcessMatchModifier(new() { Level = 11 }), modifiers.ProcessMatchModifier(new() { Level = 12, TurnSeconds = 15 }));
        Assert.Equal(modifiers.ProcessMatchModifier(new() { Level = 11 }), modifiers.ProcessMatchModifier(new() { Level = 13 }));

        var matches = new MatchConfigConverter();
        string[] ids = [.. new[] { 9, 10, 11 }.Select(level => matches.ProcessMatch(new() { Level = level }, "rules", "board", "bot"))];
        // Level 11 reuses the row of level 9. The boss match between them gets its own prefix but
        // continues the same numbering.
        Assert.Equal(["match001", "bossMatch002", "match001"], ids);
    }

    [Fact]
    public void Converting_a_board_keeps_its_stores_and_is_repeatable_despite_random_pits()
    {
        var level = new LevelParameters { Level = 7, Player1Board = [5, -1, 3], Player2Store = 2 };
        var first = Convert();
        var second = Convert();
        Assert.Equal(first, second);
        // The pits 5, -1, 3 become 5, a random number from 1 to 6, and 3. Pits that aren't given
        // get 4 stones, the first store stays 0, and the last number is Player2Store.
        Assert.Matches(@"""\[5,[1-6],3,4,4,4,0,4,4,4,4,4,4,2\]""", first);

        string Convert()
        {
            // A new converter for each call makes the second result a real recomputation instead
            // of a remembered row, so the random pit has to come out the same again.
            var layouts = new BoardLayoutConfigConverter();
            Assert.Equal("customLayout001", layouts.ProcessBoardLayout(level));
            // The one given pit equals the default of 4, so this counts as a classic layout and
            // not as a custom one.
            Assert.Equal("classicLayout4", layouts.ProcessBoardLayout(new() { Level = 8, Player2Board = [4] }));
            return layouts.WriteBoardLayoutConfig().Text;
        }
    }

    [Fact]
    public void Loadouts_are_named_after_their_contents()
    {
        var loadouts = new LoadoutConfigConverter();
        Assert.Equal("inc2swaperk", loadouts.ProcessLoadout(new() { LoadoutData = new([new("boost_swap", 1), new("boost_incinerate", 2)], "perk_take_ball") }));
        // The same boosts in another order give the same id, so both levels can share one row. A
        // count of 1 isn't written in the id, while 2 is.
        Assert.Equal("inc2swaperk", loadouts.ProcessLoadout(new() { LoadoutData = new([new("boost_incinerate", 2), new("boost_swap", 1)], "perk_take_ball") }));
        Assert.Equal("noLoadout", loadouts.ProcessLoadout(new() { LoadoutData = new([], "") }));
        // Missing loadout data gives an empty id, unlike the empty loadout above, which has a
        // name.
        Assert.Equal("", loadouts.ProcessLoadout(new()));
    }
}
