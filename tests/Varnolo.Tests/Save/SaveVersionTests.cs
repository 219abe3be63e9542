/*
 * Each test plays with the current code and then rewrites the local files or the cloud document to
 * look like the work of another version, or leaves out a data provider to act as an earlier one.
 * The next start must pick the right state and lose no data it doesn't understand. The edits need
 * the machine to be disposed first, and they rely on the stored layout: a GameState list whose
 * entries carry a DataFieldName and their data as JSON text.
 */
using Newtonsoft.Json.Linq;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Providers;

namespace Varnolo.Tests.Save;

/// <summary>Tests saves written by earlier and later versions of the game.</summary>
public sealed class SaveVersionTests : MachineTests
{
    /// <summary>The player had 100 coins on both machines, and then spent 40 on one of them, or on none.</summary>
    [Theory]
    [InlineData("nowhere", false, 100)]
    [InlineData("here", false, 60)]
    [InlineData("there", false, 60)]
    [InlineData("here", true, 60)]
    public void Saves_from_earlier_versions_are_compared_by_timestamp(string spentCoins, bool hasNewerFields, int coins)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        // Without this ID, only timestamps are left to tell which side has changed.
        Change("cloudSave.json", static file => file.Remove("Id"));
        if (hasNewerFields)
        {
            // Earlier versions update the timestamps, but keep fields they don't know about.
            _cloud.Document!["LastUpdated"] = Timestamp.From(new(2030, 1, 1, 0, 0, 30, DateTimeKind.Utc));
            // Both times equal the one just given to the cloud document, so only the local file,
            // moved to 00:01:00 by SpendCoins, is newer.
            Change("cloudSave.json", static file =>
            {
                file["Local"] = "2030-01-01T00:00:30Z";
                file["Cloud"] = "2030-01-01T00:00:30Z";
            });
        }
        else
        {
            // Here the save looks as if the newer fields had never existed, on either side.
            _cloud.Document!.Remove("SaveId");
            Change("localFileSave.json", static file => file.Remove("Held"));
        }
        if (spentCoins == "here") Change("localFileSave.json", SpendCoins);
        if (spentCoins == "there")
        {
            using (var other = StartOther(at: 100)) other.Wallet.Coins = 60;
            // The second machine has just written a new ID, which an earlier version wouldn't have
            // done.
            _cloud.Document.Remove("SaveId");
        }
        using (var machine = Start(at: 200))
        {
            Assert.Equal(coins, machine.Wallet.Coins);
            // Only one side has changed at most, so the player must not be asked, and no save
            // needs to be set aside.
            Assert.Null(machine.Saves.Choice);
        }
        Assert.Empty(Directory.GetFiles(_disk.Folder, "*.kept-*"));

        void Change(string name, Action<JObject> change)
        {
            var file = JObject.Parse(File.ReadAllText(_disk.At(name)));
            change(file);
            File.WriteAllText(_disk.At(name), file.ToString());
        }

        static void SpendCoins(JObject file)
        {
            // One minute past the hour is later than the 30 seconds used for the cloud, so the
            // local file wins with its 60 coins.
            file["LastUpdated"] = "2030-01-01T00:01:00";
            var wallet = file["GameState"]!.Single(static entry => (string?)entry["DataFieldName"] == "WalletData");
            // The wallet is text within the entry, so the amount is replaced in that text.
            wallet["SerializedData"] = ((string)wallet["SerializedData"]!).Replace("100", "60", StringComparison.Ordinal);
        }
    }

    [Fact]
    public void An_older_cloud_save_is_used_even_without_a_timestamp()
    {
        using (var other = StartOther()) other.Play(20, "earlier");
        string[] newerFields = ["LastUpdated", "SaveId", "HeldSaves"];
        // The copy lacks everything that could date or identify the save.
        _cloud.Document = new(_cloud.Document!.Where(field => !newerFields.Contains(field.Key))) { ["persistence"] = "{}" };
        // The machine must not see the cloud save on its first start, so that it builds up a
        // competing local save with 10 gems. Once online, it has to give that up for the 20 gems
        // in the cloud.
        _cloud.IsOffline = true;
        using (var machine = Start()) machine.Wallet.Gems = 10;
        _cloud.IsOffline = false;
        Assert.Equal("20 earlier", Reopen());
    }

    [Fact]
    public void Unknown_data_in_a_save_from_another_version_is_kept()
    {
        using (var machine = Start()) machine.Play(5, "a");
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        var stored = JObject.Parse(File.ReadAllText(path));
        stored["Later"] = 7;
        // After renaming, no provider asks for the wallet's entry, so its 5 gems are unknown data
        // that must be written back unchanged.
        foreach (var entry in stored["GameState"]!)
            if ((string?)entry["DataFieldName"] != "ProgressData") entry["DataFieldName"] = "Unclaimed";
        File.WriteAllText(path, stored.ToString());

        // The wallet is missing, so it's taken from the older game state.
        using (var machine = Start(at: 0, new OlderFile())) Assert.Equal("40 a", machine.State);
        stored = JObject.Parse(File.ReadAllText(path));
        Assert.Equal(7, (int)stored["Later"]!);
        var unclaimed = stored["GameState"]!.Single(static entry => (string?)entry["DataFieldName"] == "Unclaimed");
        // The amount is still 5, although the game ran with 40 gems and saved again.
        Assert.Contains("\"Amount\":5", (string?)unclaimed["SerializedData"]);
    }

    /// <summary>On a slow machine, loading doesn't wait for every provider, so one may register late.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Data_from_a_later_version_survives_playing_an_earlier_one(bool isOtherMachine, bool registersLate)
    {
        var stats = new PlayerStatsDataProvider();
        using (var later = Start(at: 0, stats))
        {
            later.Play(1, "a");
            stats.UpdateLastGameModePlayed("Saga");
        }
        var disk = isOtherMachine ? _otherDisk : _disk;
        // This machine has no provider for the player stats, which makes it the earlier version.
        // It still has to carry their record along when it saves "2 a,b", on the other machine
        // even by way of the cloud.
        using (var earlier = new Machine(disk.Folder, _cloud, now: 100, disk)) earlier.Play(2, "b");
        // A new instance is empty, so "Saga" can only come from the save.
        stats = new();
        using (var later = new Machine(disk.Folder, _cloud, now: 200, disk, registersLate ? [] : [stats]))
        {
            // Loading has finished by now, so the record must have been held back for a provider
            // that comes late.
            if (registersLate) later.Saves.RegisterProvider(stats);
            Assert.Equal("2 a,b", later.State);
            Assert.Equal("Saga", stats.GetLastGameModePlayed());
        }
    }

    [Fact]
    public void Loading_waits_for_the_players_files_even_on_a_slow_disk()
    {
        var originalTimeout = Machine.ProviderTimeout;
        // The file takes five times as long as the timeout. If loading gave up on it as on other
        // providers, the outcome would no longer be pending when the file is read.
        Machine.ProviderTimeout = TimeSpan.FromSeconds(.1);
        var file = new OlderFile(TimeSpan.FromSeconds(.5));
        using (Start(at: 0, file)) Assert.Equal(LoadOutcome.Pending, file.OutcomeWhenRead);
        Machine.ProviderTimeout = originalTimeout;
    }

    /// <summary>Provides an older game state, which may take a while to read.</summary>
    private sealed class OlderFile(TimeSpan delay = default) : IService, IOlderSaveFile
    {
        private IGameStateService _saves = null!;

        /// <summary>
        /// Stays null until the file has been read, which would fail the test as well.
        /// </summary>
        public LoadOutcome? OutcomeWhenRead { get; private set; }
        public bool AutoInitialize => false;

        public async Task Initialize()
        {
            await Task.Delay(delay);
            // The outcome has to be noted before registering, since that is what loading waits
            // for.
            OutcomeWhenRead = _saves.Outcome;
            _saves.RegisterProvider(this);
        }

        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            dependencyResolver.Inject(out _saves);
            _saves.ExpectProvider(this);
        }

        public string DataFieldName => "Older";
        /// <summary>
        /// Older than the saves in these tests, which are dated 2030.
        /// </summary>
        public DateTime? FileTime => new(2029, 1, 1);
        public string? FirstPlayed => null;
        public void MarkAsDirty() { }
        /// <summary>
        /// These jewels appear as the 40 gems in the state when the save has no wallet.
        /// </summary>
        public string SerializeToString() => """{"jewels":40}""";
        public void DeserializeFromString(string serializedData) { }
        public Task WriteFile(string serializedData) => Task.CompletedTask;
    }
}
