using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Providers;
using Varnolo.Tests.Core.Files;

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
    public void What_was_played_last_is_there_again_though_the_player_quits_at_once()
    {
        using (var machine = Start())
        {
            Assert.Equal((LoadOutcome.NewPlayer, "0"), (machine.Saves.Outcome, machine.State));
            machine.Play(5, "captures");
        }
        Assert.Equal("5 captures", Reopen());
    }

    [Theory]
    // Cloud, local and backup: "-" is empty, "x" unreadable, else the time; with "?" the wallet is missing.
    [InlineData("5 4 3", "Cloud Local Backup")]
    [InlineData("4 5 3", "Local Cloud Backup")]
    [InlineData("5 5 5", "Local Cloud Backup")]
    [InlineData("5? 5 5", "Local Backup Cloud")]
    [InlineData("4 5 9", "Local Backup Cloud")]
    [InlineData("4 x 5", "Backup Cloud")]
    [InlineData("x - 5", "Backup")]
    [InlineData("- - -", "")]
    public void The_newest_source_is_tried_first_and_the_backup_never_before_its_file(string states, string order)
    {
        var sources = states.Split(' ').Select((state, i) => new SourceState(
            (SaveSource)i,
            state switch { "-" => SourceCondition.Empty, "x" => SourceCondition.Unreadable, _ => SourceCondition.Readable },
            int.TryParse(state.TrimEnd('?'), out var time) ? new(time, 1, 1) : DateTime.MinValue,
            HasWallet: !state.EndsWith('?')));
        Assert.Equal(order, string.Join(' ', LoadOrder.Of([.. sources])));
    }

    [Fact]
    public void After_a_crash_at_any_step_the_last_finished_save_is_there()
    {
        var left = new List<(string Folder, string Finished, string Next)>();
        var finished = "0";
        using (var machine = Start())
        {
            var next = finished;
            _disk.Crashed = folder => left.Add((folder, finished, next));
            foreach (var (gems, tutorial) in new[] { (1, "a"), (2, "b"), (3, "c") })
            {
                machine.Play(gems, tutorial);
                next = machine.State;
                machine.Settle();
                finished = next;
            }
            _disk.Crashed = null;
        }
        Assert.True(left.Count > 10);
        Assert.All(left, crash =>
        {
            // The cloud may be ahead of the crash; it must not have to help.
            using var machine = new Machine(crash.Folder, new() { IsAway = true });
            Assert.True(machine.State == crash.Finished || machine.State == crash.Next, $"{machine.State} instead of {crash.Finished}");
        });
    }

    [Fact]
    public void Two_machines_agree_on_the_newest_state_and_the_other_stays_in_a_file()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(100))
        {
            Assert.Equal("10 both", other.State);
            other.Play(20, "online");
        }
        _cloud.IsAway = true;
        using (var machine = Start(200)) machine.Play(30, "offline");
        _cloud.IsAway = false;

        Assert.Equal("30 both,offline", Reopen(300));
        using (var other = StartOther(400)) Assert.Equal("30 both,offline", other.State);
        Assert.Contains("online", File.ReadAllText(Assert.Single(Directory.GetFiles(_disk.Folder, "*.kept-*"))));
        Assert.Empty(Directory.GetFiles(_otherDisk.Folder, "*.kept-*"));
    }

    [Theory]
    [InlineData("less", false)]
    [InlineData("future", false)]
    [InlineData("odd", false)]
    [InlineData("less", true)]
    public void A_save_in_the_cloud_that_does_not_go_on_from_here_replaces_nothing_without_the_players_word(string fault, bool isTaken)
    {
        using (var machine = Start()) machine.Play(10, "here");
        using (var other = StartOther(fault == "future" ? Year : 100)) other.Play(fault == "less" ? 1 : 20, "there");
        if (fault == "future")
        {
            _cloud.IsAway = true;
            Start(150).Dispose();
            _cloud.IsAway = false;
        }
        if (fault == "odd") _cloud.Document!["ProgressData"] = "odd";
        using (var machine = Start(200))
        {
            Assert.Equal("10 here", machine.State);
            machine.Play(11, "later");
            machine.Settle();
            // Until he has spoken, nothing is lost there either.
            Assert.DoesNotContain("later", JsonConvert.SerializeObject(_cloud.Document));
            Assert.Equal(10, machine.Saves.Choice!.Here.Count(PossessionKind.Level));
            machine.Host.Run(() => machine.Saves.Choose(isTaken));
        }
        for (var start = 3; start < 5; start++)
            using (var machine = Start(start * 100))
                Assert.Equal((isTaken ? "1 here,there" : "11 here,later", null), (machine.State, machine.Saves.Choice));
        // No other machine undoes that by itself.
        using (var other = StartOther(500)) Assert.True(other.State == (isTaken ? "1 here,there" : "11 here,later") || other.Saves.Choice != null);
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, isTaken ? "localFileSave.json.kept-*" : "cloudSave.json.kept-*"));
    }

    [Theory]
    // Both had 100 coins when one machine went on alone. Now it has so many, the other one so many, and one of them was saved last.
    [InlineData(170, 100, "other", true)]
    [InlineData(110, 900, "this", true)]
    [InlineData(50, 110, "this", true)]
    [InlineData(50, 100, "this", false)]
    [InlineData(100, 110, "other", false)]
    [InlineData(110, 110, "other", false)]
    public void Of_two_saves_that_have_parted_none_is_left_with_more_than_the_other_without_the_players_word(int here, int there, string last, bool isAsked)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        using (var other = StartOther(100)) other.Wallet.Coins = there;
        _cloud.IsAway = true;
        using (var machine = Start(200)) machine.Wallet.Coins = here;
        _cloud.IsAway = false;
        if (last == "other") StartOther(300).Dispose();
        using (var machine = Start(400))
        {
            Assert.Equal((isAsked, isAsked || last == "this" ? here : there), (machine.Saves.Choice != null, machine.Wallet.Coins));
            machine.Settle();
            machine.Host.Run(() => machine.Saves.Choose(isCloud: true));
        }
        using (var machine = Start(500)) Assert.Equal((null, isAsked || last == "other" ? there : here), (machine.Saves.Choice, machine.Wallet.Coins));
    }

    [Fact]
    public void Nobody_is_asked_because_the_clock_of_another_machine_was_ahead()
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

    [Fact]
    public void A_machine_that_started_offline_leaves_progress_of_others_in_the_cloud_alone()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(100)) other.Play(20, "online");
        foreach (var now in new[] { 50, 200, 300 })
        {
            _cloud.IsAway = true;
            using var machine = Start(now);
            _cloud.IsAway = false;
            machine.Play(30, "late");
            machine.Settle();
            Assert.Contains(
                "online", string.Join(',', (List<object?>)((Dictionary<string, object?>)_cloud.Document!["ProgressData"]!)["CompletedBoardRuleTutorials"]!));
        }
    }

    [Fact]
    public void A_save_of_an_older_or_newer_version_keeps_all_it_holds()
    {
        using (var machine = Start()) machine.Play(5, "a");
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        var stored = JObject.Parse(File.ReadAllText(path));
        stored["Later"] = 7;
        foreach (var entry in stored["GameState"]!)
            if ((string?)entry["DataFieldName"] != "ProgressData") entry["DataFieldName"] = "Unclaimed";
        File.WriteAllText(path, stored.ToString());

        // The wallet is missing, so it comes out of the older game state.
        using (var machine = new Machine(_disk.Folder, _cloud, 0, _disk, new OlderFile())) Assert.Equal("40 a", machine.State);
        stored = JObject.Parse(File.ReadAllText(path));
        Assert.Equal(7, (int)stored["Later"]!);
        Assert.Contains("\"Amount\":5", (string?)stored["GameState"]!.Single(entry => (string?)entry["DataFieldName"] == "Unclaimed")["SerializedData"]);
    }

    /// <summary>Tells that there is an older game state.</summary>
    private sealed class OlderFile : IService, IOwnFile
    {
        public bool AutoInitialize => false;
        public Task Initialize() => Task.CompletedTask;
        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) =>
            dependencyResolver.GetDependency<IGameStateService>().RegisterProvider(this);
        public string DataFieldName => "Older";
        public DateTime? FileTime => new(2029, 1, 1);
        public void MarkAsDirty() { }
        public string SerializeToString() => """{"jewels":40}""";
        public void DeserializeFromString(string serializedData) { }
        public Task WriteFile(string serializedData) => Task.CompletedTask;
    }

    [Fact]
    public void An_empty_wallet_costs_nothing_but_itself()
    {
        using (var machine = Start()) machine.Play(5, "a");
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        File.Delete(path + ".bak");
        File.WriteAllText(path, File.ReadAllText(path).Replace("""[{\"Id\":\"gem\",\"Amount\":5,\"Type\":\"currency\"}]""", "[]", StringComparison.Ordinal));
        Assert.Equal("0 a", Reopen());
        Assert.Single(Directory.GetFiles(_disk.Folder, "localFileSave.json.corrupt-*"));
    }

    [Fact]
    public void A_record_that_makes_no_sense_is_kept_and_the_others_are_loaded()
    {
        using (var machine = Start()) machine.Play(5, "a");
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        File.WriteAllText(path, File.ReadAllText(path).Replace("\\\"a\\\"]", "odd", StringComparison.Ordinal));
        Assert.Equal("5", Reopen());
        Assert.Contains("odd", File.ReadAllText(Directory.GetFiles(_disk.Folder, "localFileSave.json.kept-*").Single()));
    }

    [Fact]
    public void Damaged_files_are_kept_and_what_follows_yields_to_earlier_progress()
    {
        using (var machine = Start())
        {
            machine.Play(5, "a");
            machine.Settle();
            machine.Play(6, "b");
        }
        File.WriteAllText(_disk.At("localFileSave.json"), "{ cut");
        _cloud.IsAway = true;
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
        _cloud.IsAway = false;
        Assert.Equal("6 a,b", Reopen(300));
    }

    [Fact]
    public void A_cloud_that_is_slow_keeps_nobody_waiting_and_gets_the_last_of_many_states()
    {
        using (var machine = Start()) machine.Play(1, "a");
        _cloud.Delay = TimeSpan.FromSeconds(1);
        using (var machine = Start(100))
        {
            Assert.Equal("1 a", machine.State);
            _cloud.Delay = TimeSpan.FromMilliseconds(5);
            machine.Settle();
            var writes = _cloud.Writes;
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
            Assert.InRange(_cloud.Writes - writes, 1, 2);
            machine.Wallet.Gems = 31;
        }
        Assert.Equal(31, FindGems());

        long FindGems() =>
            (long)((Dictionary<string, object?>)((List<object?>)((Dictionary<string, object?>)_cloud.Document!["WalletData"]!)["CurrencyItems"]!)[0]!)["Amount"]!;
    }

    [Fact]
    public void After_a_cloud_took_only_a_part_this_machine_is_the_newer_one()
    {
        using (var machine = Start()) machine.Play(1, "a");
        _cloud.RefusedField = "WalletData";
        using (var machine = Start(1)) machine.Play(2, "b");
        _cloud.RefusedField = null;
        Assert.Equal("2 a,b", Reopen(2));
    }

    [Fact]
    public void A_full_disk_costs_nothing_that_was_saved()
    {
        using (var machine = Start())
        {
            machine.Play(1, "a");
            machine.Settle();
            _cloud.IsAway = _disk.IsFull = true;
            machine.Play(2, "b");
            machine.Settle();
            _disk.IsFull = false;
        }
        Assert.Equal("2 a,b", Reopen());
    }

    [Fact]
    public void A_provider_that_waits_for_the_load_does_not_stop_it_and_is_loaded_when_it_comes()
    {
        using (var machine = new Machine(_disk.Folder, _cloud, 0, _disk, new PlayerStatsDataProvider()))
        {
            machine.Play(1, "a");
            ((PlayerStatsDataProvider)machine.Saves.GameState["PlayerStatsData"]).UpdateLastGameModePlayed("Saga");
        }
        var patience = Machine.Patience;
        Machine.Patience = TimeSpan.FromSeconds(.5);
        using var again = new Machine(_disk.Folder, _cloud, 0, _disk, new Waiting());
        Machine.Patience = patience;
        Assert.Equal("1 a", again.State);
        var stats = new PlayerStatsDataProvider();
        again.Saves.RegisterProvider(stats);
        Assert.Equal("Saga", stats.GetLastGameModePlayed());
    }

    /// <summary>Waits for the load that waits for it.</summary>
    private sealed class Waiting : IService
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
