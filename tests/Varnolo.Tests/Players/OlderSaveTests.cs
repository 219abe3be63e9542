/*
 * Tests that older saves are turned into the current format based on IDs, whether they come from a
 * file, a backup or the cloud. SaveOf wraps a profile in a game state, and Convert runs
 * SaveConverterService on it in a temporary folder and returns the resulting profile. Other tests
 * start a whole GameRun on such a folder. The last ones check that SagaProgression repairs damaged
 * entries and that OlderGameState writes its fields without nulls.
 */
using Newtonsoft.Json.Linq;
using Stagix.Tests;
using Varnolo.Players.OlderSave;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tests.Players;

/// <summary>Tests how saves from older versions of the game are read.</summary>
public sealed class OlderSaveTests : IDisposable
{
    /// <summary>
    /// Assets are referred to by m_FileID numbers here. Going by the expected results, 7 is the
    /// jewel, 8 the coin, 11 boost_incinerate, 33 boost_back_one and 44 perk_take_ball. The stack
    /// without a ware has to vanish in the conversion, and the onboardRegisters are out of order
    /// and have gaps.
    /// </summary>
    private const string FirstFormat = """
        {"currencies":[{"value":150,"currency":{"m_FileID":7}},{"value":20.5,"currency":{"m_FileID":8}}],"equippedInventory":{},"inventory":{},
        "undiscoveredInventory":{},"multiWareInventory":{"tag":"","multiItems":[{"tag":"Powerup","ware":{"m_FileID":11},"amount":2},
        {"tag":"Perk","ware":{"m_FileID":44},"amount":1},{"tag":"Powerup","amount":9},{"tag":"Powerup","ware":{"m_FileID":33},"amount":1}]},
        "undiscoveredMultiWareInventory":{},"loadout":{},"avatarView":{},"challengeStats":{"wins":3},"tutoredPowerups":[{"m_FileID":44}],"shardsUnlocked":false,
        "gachaBoxStats":[],"keyHuntData":{},"unclaimedGachaPrizes":[{"a":1}],"gachaUnlocked":true,"onboardRegisters":[{"group":"b","id":1},{"group":"a","id":4},{"group":"a","id":2}]}
        """;

    private readonly TestDisk _disk = new();

    public void Dispose() => _disk.Dispose();

    private string Save => _disk.At("gamestate.json");

    /// <summary>
    /// The profile and the saga progress are JSON texts inside the JSON state, so they need a
    /// second parse. The extra field later shows that unknown fields survive in Others.
    /// </summary>
    private static string SaveOf(int version, string profile) =>
        new JObject { ["playerId"] = "mira", ["sagaProgression"] = "{\"nextLevel\":3}", ["playerProfile"] = profile, ["version"] = version, ["later"] = 5 }
            .ToString();

    private JObject Convert(int version, string profile)
    {
        File.WriteAllText(Save, SaveOf(version, profile));
        new SaveConverterService(_disk.Folder).Convert();
        var once = File.ReadAllText(Save);
        // A second conversion must change nothing. The version number is kept, so it alone can't
        // tell that a save has been converted.
        new SaveConverterService(_disk.Folder).Convert();
        Assert.True(JToken.DeepEquals(JToken.Parse(once), JToken.Parse(File.ReadAllText(Save))));

        var state = OlderGameState.Parse(once);
        Assert.Equal("mira", state.PlayerId);
        Assert.Equal("{\"nextLevel\":3}", state.SagaProgression);
        Assert.Equal(version, state.Version);
        Assert.Equal(5, (int)state.Others["later"]);
        return JObject.Parse(state.PlayerProfile!);
    }

    [Fact]
    public void Saves_in_the_oldest_format_are_converted_to_use_ids()
    {
        var profile = Convert(0, FirstFormat);
        // Currencies missing from the save are added with an amount of 0.
        Assert.Equal(
            "jewel 150, coin 20.5, life 0, birr 0, online_life 0, event_life 0",
            string.Join(", ", profile["currencies"]!.Select(static entry => $"{entry["id"]} {entry["amount"]}")));
        Assert.Equal(
            "perk_take_ball_item 1, boost_incinerate_item 2, boost_back_one_item 1",
            string.Join(", ", profile["multiWareInventoryIds"]!.Select(static entry => $"{entry["id"]} {entry["amount"]}")));
        Assert.Equal(
            """{"balls":[""],"boosts":["boost_incinerate","","boost_back_one"],"perk":"perk_take_ball"}""",
            profile["loadout"]!.ToString(Newtonsoft.Json.Formatting.None));
        // The save marks only the perk as tutored; the two boosts it owns are expected as well.
        Assert.Equal(["perk_take_ball", "boost_incinerate", "boost_back_one"], profile["tutoredPowerups"]!.Values<string>());
        Assert.Equal(
            ["chest_star_box_1", "chest_first_boss_box", "chest_third_boss_box"], profile["gachaBoxStats"]!.Select(static box => (string?)box["boxId"]));
        Assert.Equal(21, profile["inventoryIds"]!.Count());
        Assert.Equal("backdrop_dawn", (string?)profile["backdropId"]);
        Assert.Equal(3, (int)profile["challengeStats"]!["wins"]!);
    }

    /// <summary>
    /// Prizes are dropped from version 1 but kept from versions 2 and 3. In versions 1 and 2, the
    /// entries b1, a4 and a2 are sorted and the gaps below a4 are filled; version 3 keeps them as
    /// they are.
    /// </summary>
    [Theory]
    [InlineData(1, 0, "a1 a2 a3 a4 b1")]
    [InlineData(2, 1, "a1 a2 a3 a4 b1")]
    [InlineData(3, 1, "b1 a4 a2")]
    public void Converting_an_old_save_drops_old_prizes_and_adds_skipped_tutorials(int version, int prizes, string lessons)
    {
        var profile = Convert(version, FirstFormat);
        Assert.Equal(prizes, profile["unclaimedGachaPrizes"]!.Count());
        Assert.Equal(lessons, string.Join(' ', profile["onboardRegisters"]!.Select(static entry => $"{entry["group"]}{entry["id"]}")));
        Assert.Equal(version < 3, Directory.GetFiles(_disk.Folder, "converter_backup_*").Length > 0);
    }

    [Theory]
    [InlineData("{ cut", true)]
    [InlineData(FirstFormat, false)]
    public void The_oldest_save_format_can_be_read_from_a_backup_or_a_read_only_folder(string profile, bool canWrite)
    {
        File.WriteAllText(Save, SaveOf(0, profile));
        // When the profile in the main save is cut off, only this backup can supply the 150 gems.
        File.WriteAllText($"{Save}.bak", SaveOf(0, FirstFormat));
        // A folder in place of the temporary file blocks writing the converted save, so the run
        // has to work with what it has read.
        if (!canWrite) Directory.CreateDirectory($"{Save}.tmp");
        using var run = new GameRun(_disk.Folder);
        Assert.Equal(150, run.Gems);
        // The 20.5 coins of the save lose their fraction.
        Assert.Equal(20, run.Coins);
    }

    [Fact]
    public void Bombs_are_removed_from_older_saves_but_not_from_newer_ones()
    {
        File.WriteAllText(Save, SaveOf(3, """
            {"multiWareInventoryIds":[{"id":"boost_bomb_item","amount":2,"tag":"Powerup"},{"id":"boost_swap_item","amount":2,"tag":"Powerup"}],
            "loadout":{"balls":[""],"boosts":["boost_bomb","boost_swap",""],"perk":""}}
            """));
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal("boost_swap_item", Assert.Single(run.Player.MultiWareInventory.MultiItems).Ware?.ID);
            Assert.Equal("boost_swap", Assert.Single(run.Player.Loadout.EquippedBoosts).ID);
            // Unlocking the bomb again and saving stores it in a newer save, from which the next
            // run must not remove it.
            run.Player.FullyUnlockPowerup("boost_bomb");
            run.SaveNow();
        }
        using (var run = new GameRun(_disk.Folder)) Assert.Contains(run.Player.Loadout.EquippedBoosts, static boost => boost.ID == "boost_bomb");
    }

    [Fact]
    public void An_older_save_in_the_cloud_is_read_like_a_local_one()
    {
        using var run = new GameRun();
        // The cloud document keeps the profile under persistence and has no version, so the old
        // format has to be recognised without one.
        var document = new Dictionary<string, object?> { ["playerId"] = "mira", ["persistence"] = FirstFormat, ["wallet"] = "{}" };
        var state = run.Get<SaveManager>().Read(document, local: null)!;
        Assert.Equal(150, (int)JObject.Parse(state.PlayerProfile!)["currencies"]![0]!["amount"]!);
        Assert.Equal("{}", state.Wallet);
    }

    /// <summary>
    /// Six stars count as 5, and the entry for level 0 counts for nothing. A next level of -1
    /// becomes 8, one after level 7. A boss chest of 0 moves to the next multiple of ten, 10 for
    /// level 3 and 30 for level 23. Unreadable text gives the starting values 1, 0 and 10.
    /// </summary>
    [Theory]
    [InlineData("""{"nextLevel":3,"levelStates":[{"levelNumber":1,"stars":5},{"levelNumber":2,"stars":3}],"nextBossChest":0}""", 3, 8, 10)]
    // A level with six stars and one without a number. All others are missing.
    [InlineData("""{"nextLevel":23,"levelStates":[{"levelNumber":1,"stars":6},{"levelNumber":0,"stars":3}],"nextBossChest":0}""", 23, 5, 30)]
    [InlineData("""{"nextLevel":-1,"levelStates":[{"levelNumber":7,"stars":2}],"nextBossChest":10}""", 8, 2, 10)]
    [InlineData("{ cut", 1, 0, 10)]
    public void Saga_progress_survives_invalid_entries(string text, int nextLevel, int stars, int chest)
    {
        var saga = new SagaProgression("Challenge");
        saga.Deserialize(text);
        Assert.True(SagaProgression.ValidateData(saga));
        Assert.Equal(nextLevel, saga.NextLevel);
        Assert.Equal(stars, new SagaProgressionFacade(saga).GetTotalStars());
        Assert.Equal(chest, saga.NextBossChest);
    }

    [Fact]
    public void A_game_state_is_written_with_all_fields_and_no_nulls()
    {
        // Texts that aren't set are written as "" and the missing list as [].
        var text = new OlderGameState { PlayerId = "mira", Version = 3 }.ToText();
        Assert.StartsWith(
            """{"playerId":"mira","sagaLives":"","sagaProgression":"","eventSagaProgressions":[],"currencies":"","playerProfile":"","forceUpdate":0,"version":3,""",
            text);
        Assert.Equal(15, JObject.Parse(text).Count);
    }
}
