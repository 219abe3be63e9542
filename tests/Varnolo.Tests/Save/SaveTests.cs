using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix.Tests;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Providers;

namespace Varnolo.Tests.Save;

public sealed class SaveTests : IDisposable
{
    private const int Year = 365 * 24 * 60 * 60;

    private readonly TestDisk _disk = new(), _otherDisk = new();
    private readonly TestCloud _cloud = new();

    public void Dispose()
    {
        _disk.Dispose();
        _otherDisk.Dispose();
    }

    private Machine Start(int now = 0) => new(_disk.Folder, _cloud, now, _disk);
    private Machine StartOther(int now = 0) => new(_otherDisk.Folder, _cloud, now, _otherDisk);

    private string Reopen(int now = 0)
    {
        using var machine = Start(now);
        return machine.State;
    }

    [Fact]
    public void Progress_is_saved_even_if_the_player_quits_immediately()
    {
        using (var machine = Start())
        {
            Assert.Equal((LoadOutcome.NewPlayer, "0"), (machine.Saves.Outcome, machine.State));
            machine.Play(5, "captures");
        }
        Assert.Equal("5 captures", Reopen());
    }

    [Fact]
    public void After_a_crash_at_any_step_the_last_complete_save_is_loaded()
    {
        var crashes = new List<(string Folder, string Finished, string Next)>();
        var finished = "0";
        using (var machine = Start())
        {
            var next = finished;
            _disk.Crashed = folder => crashes.Add((folder, finished, next));
            foreach (var (gems, tutorial) in new[] { (1, "a"), (2, "b"), (3, "c") })
            {
                machine.Play(gems, tutorial);
                next = machine.State;
                machine.Settle();
                finished = next;
            }
            _disk.Crashed = null;
        }
        Assert.True(crashes.Count > 10);
        Assert.All(crashes, crash =>
        {
            // The cloud may have a newer state than the crashed game, so the local files must suffice without it.
            using var machine = new Machine(crash.Folder, new() { IsOffline = true });
            Assert.True(machine.State == crash.Finished || machine.State == crash.Next, $"{machine.State} instead of {crash.Finished}");
        });
    }

    [Fact]
    public void The_newest_save_of_two_machines_wins_and_the_older_one_is_backed_up()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(100))
        {
            Assert.Equal("10 both", other.State);
            other.Play(20, "online");
        }
        _cloud.IsOffline = true;
        using (var machine = Start(200)) machine.Play(30, "offline");
        _cloud.IsOffline = false;

        Assert.Equal("30 both,offline", Reopen(300));
        using (var other = StartOther(400)) Assert.Equal("30 both,offline", other.State);
        Assert.Contains("online", File.ReadAllText(Assert.Single(Directory.GetFiles(_disk.Folder, "*.kept-*"))));
        Assert.Empty(Directory.GetFiles(_otherDisk.Folder, "*.kept-*"));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void The_player_chooses_between_saves_that_diverged_on_two_machines(bool choosesCloud, bool restartsOffline)
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(100)) other.Play(20, "there");
        _cloud.IsOffline = true;
        using (var machine = Start(150)) machine.Wallet.Coins = 5;
        _cloud.IsOffline = false;
        using (var machine = Start(200))
        {
            Assert.Equal("10 both", machine.State);
            machine.Play(11, "later");
            machine.Settle();
            // The cloud's save isn't overwritten until the player has chosen.
            Assert.DoesNotContain("later", JsonConvert.SerializeObject(_cloud.Document));
            Assert.Equal(10, machine.Saves.Choice!.Local.Count(PossessionKind.Level));
            machine.Host.Run(() => machine.Saves.Choose(choosesCloud));
        }
        var expected = (choosesCloud ? "20 both,there" : "11 both,later", (SaveChoice?)null);
        for (var start = 3; start < 5; start++)
        {
            _cloud.IsOffline = restartsOffline && start == 3;
            using (var machine = Start(start * 100)) Assert.Equal(expected, (machine.State, machine.Saves.Choice));
        }
        using (var other = StartOther(500)) Assert.Equal(expected, (other.State, other.Saves.Choice));
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, choosesCloud ? "localFileSave.json.kept-*" : "cloudSave.json.kept-*"));
    }

    [Theory]
    // Both machines had 100 coins before this one went offline. The columns: coins here, coins there, which machine won a level, and the result.
    [InlineData(170, 110, "other", "asked")]
    [InlineData(50, 110, "this", "asked")]
    [InlineData(170, 110, "", "this")]
    [InlineData(110, 900, "", "other")]
    [InlineData(110, 110, "other", "other")]
    // Coins that were only spent don't count as lost.
    [InlineData(100, 60, "other", "other")]
    [InlineData(50, 100, "", "this")]
    // Players aren't asked if they only opened the game on one of the machines, no matter which.
    [InlineData(170, 100, "", "this")]
    [InlineData(100, 110, "", "other")]
    public void The_player_must_choose_a_save_only_if_each_has_something_the_other_lacks(int coinsHere, int coinsThere, string winner, string result)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        using (var other = StartOther(100)) Play(other, coinsThere, hasWon: winner == "other");
        _cloud.IsOffline = true;
        using (var machine = Start(200)) Play(machine, coinsHere, hasWon: winner == "this");
        _cloud.IsOffline = false;
        using (var machine = Start(400))
            Assert.Equal((result == "asked", result == "other" ? coinsThere : coinsHere), (machine.Saves.Choice != null, machine.Wallet.Coins));

        static void Play(Machine machine, int coins, bool hasWon)
        {
            machine.Wallet.Coins = coins;
            machine.Wallet.Gems = hasWon ? 1 : 0;
        }
    }

    [Theory]
    [InlineData("ProgressData", "20 here")]
    // Without a wallet, the whole save can't be used.
    [InlineData("WalletData", "10 here")]
    public void Unreadable_records_in_the_cloud_do_not_replace_local_ones(string record, string state)
    {
        using (var machine = Start()) machine.Play(10, "here");
        using (var other = StartOther(100)) other.Play(20, "there");
        _cloud.Document![record] = "odd";
        Assert.Equal(state, Reopen(200));
        Assert.Contains("odd", File.ReadAllText(Directory.GetFiles(_disk.Folder, "cloudSave.json.kept-*").Single()));
    }

    [Fact]
    public void An_unusable_wallet_in_the_cloud_is_kept_even_if_there_is_no_local_save()
    {
        using (var machine = Start()) machine.Play(10, "a");
        _cloud.Document!["WalletData"] = new Dictionary<string, object?> { ["CurrencyItems"] = new List<object?>() };
        using (var other = StartOther(100)) Assert.Equal("0 a", other.State);
        Assert.Single(Directory.GetFiles(_otherDisk.Folder, "cloudSave.json.kept-*"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_machine_recognises_its_own_upload_even_if_it_was_not_confirmed(bool startsOffline)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        using (var machine = Start(100))
        {
            _cloud.LosesConfirmation = true;
            foreach (var coins in new[] { 110, 60, 50 })
            {
                machine.Wallet.Coins = coins;
                machine.Settle();
            }
        }
        _cloud.LosesConfirmation = false;
        _cloud.IsOffline = startsOffline;
        using (var machine = Start(200))
        {
            Assert.Null(machine.Saves.Choice);
            _cloud.IsOffline = false;
            machine.Wallet.Coins -= 10;
        }
        using (var other = StartOther(300)) Assert.Equal(40, other.Wallet.Coins);
    }

    [Fact]
    public void A_clock_that_was_ahead_does_not_cause_a_save_conflict()
    {
        using (var machine = Start()) machine.Play(10, "both");
        for (var round = 1; round < 3; round++)
        {
            using (var other = StartOther(Year)) other.Play(20 * round, "ahead");
            using (var machine = Start(round * 100))
            {
                Assert.Equal((20 * round, null), (machine.Wallet.Gems, machine.Saves.Choice));
                machine.Play(20 * round + 1, "right");
            }
            using (var other = StartOther(round * 100 + 50)) Assert.Equal((20 * round + 1, null), (other.Wallet.Gems, other.Saves.Choice));
        }
    }

    [Theory]
    // Whether the game was also played on this machine after both machines had the same state.
    [InlineData(false)]
    [InlineData(true)]
    public void Saves_made_in_the_same_second_are_still_distinguished(bool isPlayedHere)
    {
        using (var machine = Start())
        {
            machine.Play(10, "both");
            machine.Settle();
            // Nothing has changed, so nothing is uploaded, and the local save is the later one.
            machine.Settle();
        }
        using (var other = StartOther(100)) other.Play(20, "there");
        if (isPlayedHere)
        {
            _cloud.IsOffline = true;
            using (var machine = Start(200)) machine.Wallet.Coins = 5;
            _cloud.IsOffline = false;
        }
        var saved = (DateTime)JObject.Parse(File.ReadAllText(_disk.At("localFileSave.json")))["LastUpdated"]!;
        _cloud.Document!["LastUpdated"] = Timestamp.From(DateTime.SpecifyKind(saved, DateTimeKind.Utc));
        using (var machine = Start(300)) Assert.Equal((isPlayedHere ? 10 : 20, isPlayedHere), (machine.Wallet.Gems, machine.Saves.Choice != null));
    }

    [Fact]
    public void Another_machines_save_is_not_overwritten_even_in_the_same_second()
    {
        using (var machine = Start())
        {
            machine.Play(10, "here");
            machine.Settle();
            _cloud.Document = new(_cloud.Document!) { ["SaveId"] = "another" };
            machine.Play(20, "later");
            machine.Settle();
            Assert.DoesNotContain("later", JsonConvert.SerializeObject(_cloud.Document));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Restoring_an_earlier_cloud_state_loses_no_later_progress(bool playsOn)
    {
        using (var machine = Start())
        {
            machine.Wallet.Coins = 100;
            machine.Wallet.Gems = 1;
        }
        var earlier = new Dictionary<string, object?>(_cloud.Document!);
        using (var machine = Start(100))
        {
            machine.Play(2, "later");
            machine.Wallet.Coins = 60;
            machine.Settle();
            _cloud.Document = earlier;
            if (playsOn) machine.Wallet.Coins = 50;
        }
        for (var start = 2; start < 4; start++)
            using (var machine = Start(start * 100))
                Assert.Equal(("2 later", playsOn ? 50 : 60, null), (machine.State, machine.Wallet.Coins, machine.Saves.Choice));
        using (var other = StartOther(400)) Assert.Equal("2 later", other.State);
    }

    [Theory]
    [InlineData(0, true, false)]
    [InlineData(5, true, true)]
    // The restored state was written by an earlier version of the game.
    [InlineData(0, false, false)]
    [InlineData(5, false, true)]
    public void Continuing_from_a_restored_save_does_not_overwrite_the_later_one(int coins, bool hasHeldSaves, bool isAsked)
    {
        using (var other = StartOther()) other.Play(10, "both");
        using (var machine = Start(100)) machine.Wallet.Gems = 11;
        var earlier = new Dictionary<string, object?>(_cloud.Document!);
        if (!hasHeldSaves) earlier.Remove("HeldSaves");
        using (var machine = Start(200)) machine.Play(20, "later");
        _cloud.Document = earlier;
        using (var other = StartOther(300)) other.Wallet.Coins = coins;
        using (var machine = Start(400)) Assert.Equal(("20 both,later", isAsked), (machine.State, machine.Saves.Choice != null));
    }

    [Fact]
    public void Many_saves_on_one_machine_cause_no_conflict_on_another()
    {
        using (var other = StartOther()) other.Wallet.Coins = 100;
        for (var start = 1; start < 60; start++)
            using (var machine = Start(start * 100)) machine.Wallet.Coins = 100 - start;
        using (var other = StartOther(9000)) Assert.Equal((41, null), (other.Wallet.Coins, other.Saves.Choice));
    }

    [Fact]
    public void Reading_a_partly_uploaded_save_does_not_overwrite_the_rest()
    {
        using (var machine = Start()) machine.Play(1, "a");
        var written = new List<Dictionary<string, object?>>();
        _cloud.MaxFields = 4;
        _cloud.OnWritten = () => written.Add(_cloud.Document!);
        using (var machine = Start(100)) machine.Play(2, "b");
        _cloud.MaxFields = int.MaxValue;
        _cloud.OnWritten = null;
        _cloud.Document = written[^2];
        _cloud.OnRead = () => _cloud.Document = written[^1];
        using (var other = StartOther(200)) Assert.Equal("2 a", other.State);
        Assert.Same(written[^1], _cloud.Document);
        Assert.Equal("2 a,b", Reopen(300));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    [InlineData(true, 2)]
    public void A_document_lost_by_the_cloud_is_fully_restored_by_later_saves(bool hasEarlierDocument, int saves)
    {
        using (var machine = Start())
        {
            var earlier = hasEarlierDocument ? _cloud.Document : null;
            machine.Play(1, "a");
            machine.Settle();
            _cloud.Document = earlier;
            for (var coins = 1; coins <= saves; coins++)
            {
                machine.Wallet.Coins = coins;
                machine.Settle();
            }
        }
        using (var other = StartOther(100)) Assert.Equal("1 a", other.State);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_late_upload_neither_blocks_nor_replaces_later_ones(bool restarts)
    {
        using (var machine = Start()) machine.Play(1, "a");
        var uploader = Start(100);
        _cloud.DelaysNextWrite = true;
        uploader.Play(2, "b");
        if (restarts)
        {
            uploader.Dispose();
            uploader = Start(200);
        }
        else uploader.Settle();
        _cloud.DelaysNextWrite = false;
        uploader.Play(3, "c");
        uploader.Dispose();
        using (var other = StartOther(300)) Assert.Equal("3 a,b,c", other.State);
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("here", false)]
    [InlineData("there", false)]
    [InlineData("here", true)]
    public void Saves_from_earlier_versions_are_compared_by_timestamp(string laterSave, bool hasNewerFields)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        Change("cloudSave.json", static file => file.Remove("Id"));
        if (hasNewerFields)
        {
            // Earlier versions update the timestamps, but keep fields they don't know about.
            _cloud.Document!["LastUpdated"] = Timestamp.From(new(2030, 1, 1, 0, 0, 30, DateTimeKind.Utc));
            Change("cloudSave.json", static file => file["Local"] = file["Cloud"] = "2030-01-01T00:00:30Z");
        }
        else
        {
            _cloud.Document!.Remove("SaveId");
            Change("localFileSave.json", static file => file.Remove("Held"));
        }
        if (laterSave == "here") Change("localFileSave.json", static file => Spend(file, "LastUpdated"));
        if (laterSave == "there")
        {
            using (var other = StartOther(100)) other.Wallet.Coins = 60;
            _cloud.Document.Remove("SaveId");
        }
        using (var machine = Start(200)) Assert.Equal((laterSave == "" ? 100 : 60, null), (machine.Wallet.Coins, machine.Saves.Choice));
        Assert.Empty(Directory.GetFiles(_disk.Folder, "*.kept-*"));

        void Change(string name, Action<JObject> change)
        {
            var file = JObject.Parse(File.ReadAllText(_disk.At(name)));
            change(file);
            File.WriteAllText(_disk.At(name), file.ToString());
        }

        static void Spend(JObject file, string time)
        {
            file[time] = "2030-01-01T00:01:00";
            var wallet = file["GameState"]!.Single(static entry => (string?)entry["DataFieldName"] == "WalletData");
            wallet["SerializedData"] = ((string)wallet["SerializedData"]!).Replace("100", "60", StringComparison.Ordinal);
        }
    }

    [Fact]
    public void Starting_offline_does_not_overwrite_progress_in_the_cloud()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(100)) other.Play(20, "online");
        foreach (var now in new[] { 50, 200, 300 })
        {
            _cloud.IsOffline = true;
            using var machine = Start(now);
            _cloud.IsOffline = false;
            machine.Play(30, "late");
            machine.Settle();
            Assert.Contains(
                "online", string.Join(',', (List<object?>)((Dictionary<string, object?>)_cloud.Document!["ProgressData"]!)["CompletedBoardRuleTutorials"]!));
        }
    }

    [Fact]
    public void An_older_cloud_save_is_used_even_without_a_timestamp()
    {
        using (var other = StartOther()) other.Play(20, "earlier");
        string[] newer = ["LastUpdated", "SaveId", "HeldSaves"];
        _cloud.Document = new(_cloud.Document!.Where(field => !newer.Contains(field.Key))) { ["persistence"] = "{}" };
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
        foreach (var entry in stored["GameState"]!)
            if ((string?)entry["DataFieldName"] != "ProgressData") entry["DataFieldName"] = "Unclaimed";
        File.WriteAllText(path, stored.ToString());

        // The wallet is missing, so it's taken from the older game state.
        using (var machine = new Machine(_disk.Folder, _cloud, 0, _disk, new OlderFile())) Assert.Equal("40 a", machine.State);
        stored = JObject.Parse(File.ReadAllText(path));
        Assert.Equal(7, (int)stored["Later"]!);
        Assert.Contains("\"Amount\":5", (string?)stored["GameState"]!.Single(entry => (string?)entry["DataFieldName"] == "Unclaimed")["SerializedData"]);
    }

    /// <summary>On a slow machine, loading doesn't wait for every provider, so one may register late.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Data_from_a_later_version_survives_playing_an_earlier_one(bool isOtherMachine, bool registersLate)
    {
        var stats = new PlayerStatsDataProvider();
        using (var later = new Machine(_disk.Folder, _cloud, 0, _disk, stats))
        {
            later.Play(1, "a");
            stats.UpdateLastGameModePlayed("Saga");
        }
        var disk = isOtherMachine ? _otherDisk : _disk;
        using (var earlier = new Machine(disk.Folder, _cloud, 100, disk)) earlier.Play(2, "b");
        stats = new();
        using (var later = new Machine(disk.Folder, _cloud, 200, disk, registersLate ? [] : [stats]))
        {
            if (registersLate) later.Saves.RegisterProvider(stats);
            Assert.Equal(("2 a,b", "Saga"), (later.State, stats.GetLastGameModePlayed()));
        }
    }

    [Fact]
    public void Loading_waits_for_the_players_files_even_on_a_slow_disk()
    {
        var originalTimeout = Machine.ProviderTimeout;
        Machine.ProviderTimeout = TimeSpan.FromSeconds(.1);
        var file = new OlderFile(TimeSpan.FromSeconds(.5));
        using (new Machine(_disk.Folder, _cloud, 0, _disk, file)) Assert.Equal(LoadOutcome.Pending, file.OutcomeWhenRead);
        Machine.ProviderTimeout = originalTimeout;
    }

    /// <summary>Provides an older game state, which may take a while to read.</summary>
    private sealed class OlderFile(TimeSpan delay = default) : IService, IOwnFile
    {
        private IGameStateService _saves = null!;

        public LoadOutcome? OutcomeWhenRead { get; private set; }
        public bool AutoInitialize => false;

        public async Task Initialize()
        {
            await Task.Delay(delay);
            OutcomeWhenRead = _saves.Outcome;
            _saves.RegisterProvider(this);
        }

        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            dependencyResolver.Inject(out _saves);
            _saves.ExpectProvider(this);
        }

        public string DataFieldName => "Older";
        public DateTime? FileTime => new(2029, 1, 1);
        public string? Beginning => null;
        public void MarkAsDirty() { }
        public string SerializeToString() => """{"jewels":40}""";
        public void DeserializeFromString(string serializedData) { }
        public Task WriteFile(string serializedData) => Task.CompletedTask;
    }

    [Fact]
    public void An_empty_wallet_does_not_affect_the_other_records()
    {
        using (var machine = Start()) machine.Play(5, "a");
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        File.Delete(path + ".bak");
        File.WriteAllText(path, File.ReadAllText(path).Replace("""[{\"Id\":\"gem\",\"Amount\":5,\"Type\":\"currency\"}]""", "[]", StringComparison.Ordinal));
        Assert.Equal("0 a", Reopen());
        Assert.Single(Directory.GetFiles(_disk.Folder, "localFileSave.json.corrupt-*"));
    }

    [Theory]
    [InlineData(false, "5")]
    [InlineData(true, "5 a")]
    public void An_invalid_record_is_backed_up_and_the_others_are_loaded(bool isInCloud, string state)
    {
        using (var machine = Start()) machine.Play(5, "a");
        if (!isInCloud) _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        File.WriteAllText(path, File.ReadAllText(path).Replace("\\\"a\\\"]", "odd", StringComparison.Ordinal));
        Assert.Equal(state, Reopen());
        Assert.Contains("odd", File.ReadAllText(Directory.GetFiles(_disk.Folder, "localFileSave.json.kept-*").Single()));
    }

    [Fact]
    public void Damaged_saves_are_backed_up_and_progress_returns_once_the_cloud_is_back()
    {
        using (var machine = Start())
        {
            machine.Play(5, "a");
            machine.Settle();
            machine.Play(6, "b");
        }
        File.WriteAllText(_disk.At("localFileSave.json"), "{ cut");
        _cloud.IsOffline = true;
        using (var machine = Start(100))
        {
            Assert.Equal(LoadOutcome.RestoredFromBackup, machine.Saves.Outcome);
            Assert.Contains(machine.State, new[] { "5 a", "6 a,b" });
        }

        foreach (var file in Directory.GetFiles(_disk.Folder, "localFileSave.json*")) File.WriteAllText(file, "{ cut");
        using (var machine = Start(200))
        {
            Assert.Equal(LoadOutcome.Damaged, machine.Saves.Outcome);
            machine.Play(1, "fresh");
        }
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, "localFileSave.json.corrupt-*"));
        _cloud.IsOffline = false;
        Assert.Equal("6 a,b", Reopen(300));
    }

    [Fact]
    public void A_slow_cloud_delays_nothing_and_gets_only_the_latest_state()
    {
        using (var machine = Start()) machine.Play(1, "a");
        _cloud.Delay = TimeSpan.FromSeconds(1);
        using (var machine = Start(100))
        {
            Assert.Equal("1 a", machine.State);
            _cloud.Delay = TimeSpan.FromMilliseconds(5);
            machine.Settle();
            var writesBefore = _cloud.Writes;
            for (var i = 2; i <= 30; i++)
            {
                machine.Wallet.Gems = i;
                machine.Saves.ScheduleSave();
                machine.Step();
                Thread.Sleep(10);
            }
            machine.Host.Run(5);
            machine.Host.Run(async () =>
            {
                while (FindGems() != 30) await Task.Delay(1);
            });
            Assert.InRange(_cloud.Writes - writesBefore, 1, 2);
            machine.Wallet.Gems = 31;
        }
        Assert.Equal(31, FindGems());

        long FindGems() =>
            (long)((Dictionary<string, object?>)((List<object?>)((Dictionary<string, object?>)_cloud.Document!["WalletData"]!)["CurrencyItems"]!)[0]!)["Amount"]!;
    }

    [Fact]
    public void After_a_partial_upload_the_local_save_is_loaded()
    {
        using (var machine = Start()) machine.Play(1, "a");
        _cloud.RefusedField = "WalletData";
        using (var machine = Start(1)) machine.Play(2, "b");
        _cloud.RefusedField = null;
        Assert.Equal("2 a,b", Reopen(2));
    }

    [Fact]
    public void Saved_progress_survives_a_full_disk()
    {
        using (var machine = Start())
        {
            machine.Play(1, "a");
            machine.Settle();
            _cloud.IsOffline = _disk.IsFull = true;
            machine.Play(2, "b");
            machine.Settle();
            _disk.IsFull = false;
        }
        Assert.Equal("2 a,b", Reopen());
    }

    [Fact]
    public void Progress_that_does_not_fit_on_a_full_disk_is_saved_in_the_cloud()
    {
        using (var machine = Start())
        {
            machine.Play(1, "a");
            machine.Settle();
            _disk.IsFull = true;
            machine.Play(2, "b");
        }
        using (var other = StartOther(100)) Assert.Equal("2 a,b", other.State);
    }

    [Fact]
    public void A_data_provider_that_waits_for_loading_does_not_block_it()
    {
        using (var machine = new Machine(_disk.Folder, _cloud, 0, _disk, new PlayerStatsDataProvider()))
        {
            machine.Play(1, "a");
            ((PlayerStatsDataProvider)machine.Saves.GameState["PlayerStatsData"]).UpdateLastGameModePlayed("Saga");
        }
        var originalTimeout = Machine.ProviderTimeout;
        Machine.ProviderTimeout = TimeSpan.FromSeconds(.5);
        using var restarted = new Machine(_disk.Folder, _cloud, 0, _disk, new WaitingProvider());
        Machine.ProviderTimeout = originalTimeout;
        Assert.Equal("1 a", restarted.State);
        var stats = new PlayerStatsDataProvider();
        restarted.Saves.RegisterProvider(stats);
        Assert.Equal("Saga", stats.GetLastGameModePlayed());
    }

    /// <summary>Waits for loading to finish, which in turn waits for this provider.</summary>
    private sealed class WaitingProvider : IService
    {
        private GameStateServiceInitializer _initializer = null!;

        public bool AutoInitialize => false;
        public Task Initialize() => _initializer.Initialize();

        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            dependencyResolver.Inject(out _initializer);
            dependencyResolver.GetDependency<IGameStateService>().ExpectProvider(this);
        }
    }
}
