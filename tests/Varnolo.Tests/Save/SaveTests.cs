/*
 * Each test runs the game on a machine with a temporary folder and an in-memory cloud, disposes
 * the machine to quit, and then checks what the next start loads. In between, it damages the files
 * or the cloud document, or takes the disk or the cloud away. A state is written as the gems
 * followed by the tutorials: Play sets the gems and adds a tutorial, so playing (5, "a") and then
 * (6, "b") gives "6 a,b". Files may only be edited once the using block of the machine has ended,
 * as quitting saves too.
 */
using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Save.Providers;

namespace Varnolo.Tests.Save;

/// <summary>Tests saving and loading on one machine, also after crashes, with a full disk and with damaged files.</summary>
public sealed class SaveTests : MachineTests
{
    [Fact]
    public void Progress_is_saved_even_if_the_player_quits_immediately()
    {
        // Nothing calls Settle here, so quitting itself has to finish the save.
        using (var machine = Start())
        {
            Assert.Equal(LoadOutcome.NewPlayer, machine.Saves.Outcome);
            Assert.Equal("0", machine.State);
            machine.Play(5, "captures");
        }
        Assert.Equal("5 captures", Reopen());
    }

    [Fact]
    public void After_a_crash_at_any_step_the_last_complete_save_is_loaded()
    {
        // Each entry pairs a folder reported by the disk with the two states that are acceptable
        // for a crash at that moment.
        var crashes = new List<(string Folder, string Finished, string Next)>();
        var finished = "0";
        using (var machine = Start())
        {
            // The callback reads these variables when it's called. While the second round settles,
            // for example, it records "1 a" as finished and "2 a,b" as next.
            var next = finished;
            _disk.Crashed = folder => crashes.Add((folder, finished, next));
            foreach (var (gems, tutorial) in new[] { (1, "a"), (2, "b"), (3, "c") })
            {
                machine.Play(gems, tutorial);
                // This has to come before Settle, because a crash while settling may already leave
                // the new state behind. The old state stops being acceptable only after Settle
                // returns.
                next = machine.State;
                machine.Settle();
                finished = next;
            }
            _disk.Crashed = null;
        }
        // Assert.All also passes for an empty list, so this makes sure that crashes were really
        // recorded.
        Assert.True(crashes.Count > 10);
        Assert.All(crashes, crash =>
        {
            // The cloud may have a newer state than the crashed game, so the local files must suffice without it.
            using var machine = new Machine(crash.Folder, new() { IsOffline = true });
            Assert.True(machine.State == crash.Finished || machine.State == crash.Next, $"{machine.State} instead of {crash.Finished}");
        });
    }

    /// <summary>
    /// The second machine's cloud save has 20 gems and "there". If only its progress is unreadable,
    /// the wallet still comes from the cloud and the tutorials stay local, hence "20 here".
    /// </summary>
    [Theory]
    [InlineData("ProgressData", "20 here")]
    // Without a wallet, the whole save can't be used.
    [InlineData("WalletData", "10 here")]
    public void Unreadable_records_in_the_cloud_do_not_replace_local_ones(string record, string state)
    {
        using (var machine = Start()) machine.Play(10, "here");
        using (var other = StartOther(at: 100)) other.Play(20, "there");
        _cloud.Document![record] = "odd";
        Assert.Equal(state, Reopen(at: 200));
        Assert.Contains("odd", File.ReadAllText(Directory.GetFiles(_disk.Folder, "cloudSave.json.kept-*").Single()));
    }

    [Fact]
    public void An_unusable_wallet_in_the_cloud_is_kept_even_if_there_is_no_local_save()
    {
        using (var machine = Start()) machine.Play(10, "a");
        // The wallet is a valid object without any items. The new machine has no wallet of its own
        // to fall back on, so it starts with 0 gems but still takes "a" from the cloud.
        _cloud.Document!["WalletData"] = new Dictionary<string, object?> { ["CurrencyItems"] = new List<object?>() };
        using (var other = StartOther(at: 100)) Assert.Equal("0 a", other.State);
        Assert.Single(Directory.GetFiles(_otherDisk.Folder, "cloudSave.json.kept-*"));
    }

    [Fact]
    public void An_empty_wallet_does_not_affect_the_other_records()
    {
        using (var machine = Start()) machine.Play(5, "a");
        // With neither the cloud nor the backup file, the edited file is the only source left.
        _cloud.Document = null;
        var path = _disk.At("localFileSave.json");
        File.Delete(path + ".bak");
        // Records are stored as JSON text inside a JSON string, which is why the quotes to look
        // for are escaped. If the format changes, nothing is replaced and the next start shows "5
        // a".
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
        // This breaks only the text of the progress record, while the file around it remains valid
        // JSON. The gems are thus still readable, and "a" can only come from the cloud.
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
        // While offline, the cloud can't supply the progress, so the backup has to. It may hold
        // either of the two saves.
        _cloud.IsOffline = true;
        using (var machine = Start(at: 100))
        {
            Assert.Equal(LoadOutcome.RestoredFromBackup, machine.Saves.Outcome);
            Assert.Contains(machine.State, new[] { "5 a", "6 a,b" });
        }

        // The pattern includes the backups, so nothing readable is left in the folder.
        foreach (var file in Directory.GetFiles(_disk.Folder, "localFileSave.json*")) File.WriteAllText(file, "{ cut");
        using (var machine = Start(at: 200))
        {
            Assert.Equal(LoadOutcome.Damaged, machine.Saves.Outcome);
            machine.Play(1, "fresh");
        }
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, "localFileSave.json.corrupt-*"));
        _cloud.IsOffline = false;
        // The "fresh" game was saved later than "6 a,b", yet it must not replace the cloud save,
        // because it began from damaged files.
        Assert.Equal("6 a,b", Reopen(at: 300));
    }

    [Fact]
    public void Saved_progress_survives_a_full_disk()
    {
        using (var machine = Start())
        {
            machine.Play(1, "a");
            machine.Settle();
            _cloud.IsOffline = true;
            _disk.IsFull = true;
            machine.Play(2, "b");
            machine.Settle();
            // The disk has room again before the machine is disposed, so the unsaved state can
            // still be written on quitting.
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
            // The disk stays full until after quitting, so the second machine can find this state
            // only in the cloud.
            machine.Play(2, "b");
        }
        using (var other = StartOther(at: 100)) Assert.Equal("2 a,b", other.State);
    }

    [Fact]
    public void A_data_provider_that_waits_for_loading_does_not_block_it()
    {
        using (var machine = Start(at: 0, new PlayerStatsDataProvider()))
        {
            machine.Play(1, "a");
            ((PlayerStatsDataProvider)machine.Saves.GameState["PlayerStatsData"]).UpdateLastGameModePlayed("Saga");
        }
        var originalTimeout = Machine.ProviderTimeout;
        // The provider never finishes on its own, so loading ends only by giving up on it. The
        // timeout is static, so it's shortened just for this start.
        Machine.ProviderTimeout = TimeSpan.FromSeconds(.5);
        using var restarted = Start(at: 0, new WaitingProvider());
        Machine.ProviderTimeout = originalTimeout;
        Assert.Equal("1 a", restarted.State);
        var stats = new PlayerStatsDataProvider();
        // Loading is already over, so registering has to hand over the stored record at once.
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
            // Announcing the provider makes loading wait for it, which closes the circle with
            // Initialize.
            dependencyResolver.GetDependency<IGameStateService>().ExpectProvider(this);
        }
    }
}
