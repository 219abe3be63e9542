/*
 * Checks single data providers without running the game. TestSaves.Start prepares a provider, and
 * its Scheduled counter shows how many saves the provider has asked for. The tests send data
 * through the two stored forms, text for the file and converted objects for the cloud, including
 * damaged and missing data. xUnit creates the class anew for each test, so the counter starts
 * afresh.
 */
using Newtonsoft.Json;
using Varnolo.Online.Cloud;
using Varnolo.Save.Data;
using Varnolo.Save.Providers;

namespace Varnolo.Tests.Save;

public class ProviderTests
{
    private readonly TestSaves _saves = new();

    [Fact]
    public void Stats_count_online_games_and_are_saved_only_when_they_change()
    {
        var stats = _saves.Start(new PlayerStatsDataProvider());
        // Only the exact names "PvP" and "PwF" are counted. That makes three changes here, and the
        // first "PvP" in the next loop is the fourth. The repeated and the empty mode change
        // nothing, hence four scheduled saves.
        foreach (var type in new[] { "PvP", "PwF", "PvP", "Saga", "pvp", "", null }) stats.UpdateGamePlayedCount(type);
        foreach (var type in new[] { "PvP", "PvP", "" }) stats.UpdateLastGameModePlayed(type);
        Assert.Equal(2, stats.GetGameTypeGamesPlayed("PvP"));
        Assert.Equal(1, stats.GetGameTypeGamesPlayed("PwF"));
        Assert.Equal(0, stats.GetGameTypeGamesPlayed("Saga"));
        Assert.Equal("PvP", stats.GetLastGameModePlayed());
        Assert.Equal(4, _saves.Scheduled);
        Assert.Equal("""{"PwfGamesPlayed":1,"PvpGamesPlayed":2,"LastGameModePlayed":"PvP"}""", stats.SerializeToString());

        // Cloud data replaces the record and isn't merged with it: the negative count becomes 0,
        // and the missing last mode becomes an empty string.
        stats.ConvertFromCloudFirestore(new GameState { PlayerStatsData = new() { PvpGamesPlayed = -4 } });
        Assert.Equal(0, stats.GetGameTypeGamesPlayed("PvP"));
        Assert.Equal("", stats.GetLastGameModePlayed());
    }

    [Fact]
    public void Each_completed_tutorial_is_recorded_only_once()
    {
        var progress = _saves.Start(new ProgressDataProvider());
        Assert.True(progress.CheckFirstTutorialLaunch());
        // Empty, null and repeated names are dropped, which leaves "a" and "b". Of the later
        // calls, only the first update brings a new name, "c".
        progress.ConvertFromCloudFirestore(new GameState { ProgressData = new() { CompletedBoardRuleTutorials = ["a", "", "a", null!, "b"] } });
        progress.UpdateOldPlayerProgression(["a", "c", ""]);
        progress.UpdateOldPlayerProgression(["a", "c"]);
        progress.PlayerCompletedABoardRuleTutorial("b");
        Assert.Equal(["a", "b", "c"], progress.GetCompletedBoardRuleTutorials());
        Assert.Equal(2, _saves.Scheduled);

        var text = progress.SerializeToString();
        // Removing "a" first shows that the text replaces the list. If it were merged, "a" would
        // come last.
        progress.RemoveCompletedTutorial("a");
        progress.DeserializeFromString(text);
        Assert.Equal(["a", "b", "c"], progress.GetCompletedBoardRuleTutorials());
    }

    [Fact]
    public void Unreadable_data_leaves_the_record_unchanged()
    {
        var progress = _saves.Start(new ProgressDataProvider());
        progress.PlayerCompletedABoardRuleTutorial("a");
        // Cleared so that the final check of IsDirty covers only the failed reads.
        progress.ClearDirtyData();
        // These are no text, an object without the data, a broken array and a JSON null. Each must
        // throw before the record is touched.
        foreach (var text in new[] { "", "{}", "[1", "null" }) Assert.ThrowsAny<JsonException>(() => progress.DeserializeFromString(text));

        // The three cases differ for the caller: no cloud state means a new user, a state without
        // this provider's part requires migration, and an object of another type is an error.
        Assert.Equal("No ProgressData found - new user", progress.ConvertFromCloudFirestore(null).Data!.Message);
        Assert.True(progress.ConvertFromCloudFirestore(new GameState()).Data!.RequiresMigration);
        Assert.Equal("Invalid GameState type", progress.ConvertFromCloudFirestore("text").Error);
        Assert.Equal("a", Assert.Single(progress.GetCompletedBoardRuleTutorials()));
        Assert.False(progress.IsDirty);
    }

    [Fact]
    public void Every_type_of_value_can_be_restored_from_the_file_and_the_cloud()
    {
        var provider = _saves.Start(new TestSaveDataProvider());
        // The added ticks are .1234567 seconds, which uses the full precision of DateTime.
        var time = new DateTime(2031, 2, 3, 4, 5, 6, DateTimeKind.Utc).AddTicks(1234567);
        provider.TestData = new(-3, "é\"\n", true, time, ["a", ""], .1f, TimeSpan.MinValue, new(SimpleEnum.ValueC, "c", DateTime.MinValue), []);
        provider.AddSimpleStruct(SimpleEnum.ValueB, "b", time.AddDays(1));

        // Passes through the map form and back, so that the values are restored from what the
        // cloud would hold and not from the same objects.
        var cloud = CloudValue.To<TestGameState>(CloudValue.ToMap(new TestGameState
        {
            TestDataModel = (FirestoreTestDataModel)provider.ConvertToCloudFirestore(),
        }));
        var before = Describe(provider.TestData);
        provider.ConvertFromCloudFirestore(cloud);
        Assert.Equal(before, Describe(provider.TestData));

        provider.DeserializeFromString(provider.SerializeToString());
        // The file keeps whole seconds only, so 04:05:06.1234567 returns as 04:05:06, whereas the
        // cloud has kept the fraction.
        Assert.Equal(before.Replace(".1234567", "", StringComparison.Ordinal), Describe(provider.TestData));

        // Removes the UTC mark, so that times are compared by value and not by their DateTimeKind.
        static string Describe(TestDataModel data) => JsonConvert.SerializeObject(data).Replace("Z\"", "\"", StringComparison.Ordinal);
    }
}
