using Varnolo.Online.Cloud;
using Varnolo.Save;

namespace Varnolo.Tests.Save;

/// <summary>When this machine and the cloud were last in sync, the player was at level 5 and had 100 coins.</summary>
public sealed class SaveConflictTests
{
    private const int Sync = 10, Later = 20, Latest = 30;

    [Theory]
    // The columns: the local save, its level and coins, the cloud's save, its level and coins, and the decision.
    [InlineData("unchanged", 5, 100, "continues", 6, 50, "UseCloud")]
    [InlineData("unchanged", 5, 100, "continues", 4, 100, "UseCloudAndKeepLocal")]
    [InlineData("unchanged", 5, 100, "may continue", 5, 60, "UseCloud")]
    // The last synced save is missing in the cloud, so the local save may be the better one.
    [InlineData("unchanged", 5, 100, "lacks the sync", 5, 60, "UseLocalAndKeepCloud")]
    [InlineData("unchanged", 5, 100, "lacks the sync", 4, 120, "AskPlayer")]
    // The local save was uploaded, but this machine didn't receive the confirmation.
    [InlineData("later", 6, 90, "includes the later save", 6, 50, "UseCloud")]
    [InlineData("later", 6, 100, "continues", 5, 120, "AskPlayer")]
    [InlineData("later", 6, 100, "continues", 5, 100, "UseLocalAndKeepCloud")]
    [InlineData("later", 5, 100, "continues", 6, 100, "UseCloudAndKeepLocal")]
    // Coins were only spent, so the save with fewer coins is the later one.
    [InlineData("later", 5, 100, "continues", 5, 60, "UseCloudAndKeepLocal")]
    [InlineData("later", 5, 60, "continues", 5, 100, "UseLocalAndKeepCloud")]
    // The player has given up level 5 by choosing another save on another machine. If the cloud may lack the last sync, the level may be lost.
    [InlineData("later", 5, 90, "continues", 4, 120, "UseCloudAndKeepLocal")]
    [InlineData("later", 5, 90, "may continue", 4, 120, "AskPlayer")]
    // The cloud received a save after the last sync without a confirmation. The coins since then were earned, even if their number is the same as at the sync.
    [InlineData("latest", 5, 100, "includes the later save", 5, 40, "UseLocalAndKeepCloud")]
    [InlineData("latest", 5, 100, "includes the later save", 6, 40, "AskPlayer")]
    [InlineData("latest", 6, 40, "includes the later save", 5, 100, "AskPlayer")]
    [InlineData("latest", 5, 40, "includes the later save", 4, 100, "AskPlayer")]
    // An earlier state of the cloud was restored, so it still has coins that were spent later.
    [InlineData("unchanged", 5, 100, "is restored", 4, 130, "UseLocalAndKeepCloud")]
    [InlineData("later", 5, 60, "is restored", 6, 100, "UseCloudAndKeepLocal")]
    public void The_player_keeps_everything_that_they_would_miss(
        string localSave, int localLevel, int localCoins, string cloudSave, int cloudLevel, int cloudCoins, string decision)
    {
        var local = MakeLocal(localSave switch { "later" => Later, "latest" => Latest, _ => Sync });
        var cloud = cloudSave switch
        {
            "continues" => MakeCloud(Latest, $"{MakeId(Sync, "here")}", $"{MakeId(Latest, "there")}"),
            "may continue" => MakeCloud(Latest, $"{MakeId(Latest, "there")}"),
            "lacks the sync" => MakeCloud(Latest, $"{MakeId(Sync - 5, "here")}", $"{MakeId(Latest, "there")}"),
            "includes the later save" => MakeCloud(Latest, $"{MakeId(Later, "here")}", $"{MakeId(Latest, "there")}"),
            _ => MakeCloud(Sync - 5),
        };
        var lastSync = new SyncPoint(Time(Sync), Time(Sync), MakeContents(5, 100).GetAmounts(), "here");
        var conflict = new SaveConflict(local, MakeContents(localLevel, localCoins), cloud, MakeContents(cloudLevel, cloudCoins), lastSync);
        Assert.Equal(decision, $"{conflict.Decide()}");
    }

    private static DateTime Time(int seconds) => new(2030, 1, 1, 0, 0, seconds, DateTimeKind.Utc);

    private static SaveId MakeId(int seconds, string run) => new(Time(seconds), run);

    private static SaveContents MakeContents(int level, int coins) =>
        new([new(PossessionKind.Level, "", level), new(PossessionKind.Coins, "coin", coins)]);

    private static LocalState MakeLocal(int seconds)
    {
        var time = SaveDateTimeUtils.ToText(Time(seconds));
        return new(SaveSource.Local, new() { LastUpdated = time, IncludedSavesUpdated = time, IncludedSaves = [$"{MakeId(seconds, "here")}"] });
    }

    /// <param name="includedSaves">Empty if an earlier version of the game made the save.</param>
    private static CloudState MakeCloud(int seconds, params string[] includedSaves) => new(
        new Dictionary<string, object?>
        {
            ["LastUpdated"] = Timestamp.From(Time(seconds)),
            ["SaveId"] = includedSaves.LastOrDefault(),
            ["HeldSaves"] = includedSaves.ToList<object?>(),
        },
        null!);
}
