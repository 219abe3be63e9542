/*
 * Plays out sequences of game runs against one shared cloud. Each using block is a run: Start
 * continues on this machine's disk, StartOther on the other one's, and leaving the block quits the
 * game. Switches on _cloud, such as IsOffline, apply to whatever happens until they are set back,
 * so their position between the runs is part of each scenario. The tests then look at the loaded
 * progress, at Choice, which is null unless the player must decide, and at the files and the cloud
 * document. The wallet's gems count as the player's level when saves are compared.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Online.Cloud;
using Varnolo.Save;

namespace Varnolo.Tests.Save;

/// <summary>Tests how the saves of two machines and the cloud are kept in sync, and when the player has to choose one.</summary>
public sealed class SaveSyncTests : MachineTests
{
    /// <summary>
    /// In seconds, like the other clock times.
    /// </summary>
    private const int Year = 365 * 24 * 60 * 60;

    [Fact]
    public void The_newest_save_of_two_machines_wins_and_the_older_one_is_backed_up()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(at: 100))
        {
            Assert.Equal("10 both", other.State);
            other.Play(20, "online");
        }
        _cloud.IsOffline = true;
        // This run can't see the other machine's save and continues from "10 both", so the two
        // saves diverge.
        using (var machine = Start(at: 200)) machine.Play(30, "offline");
        _cloud.IsOffline = false;

        // The saves aren't merged. The later one is taken whole, and "online" survives only in the
        // backup that is checked below.
        Assert.Equal("30 both,offline", Reopen(at: 300));
        using (var other = StartOther(at: 400)) Assert.Equal("30 both,offline", other.State);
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
        using (var other = StartOther(at: 100)) other.Play(20, "there");
        _cloud.IsOffline = true;
        // The coins are something that the cloud's save lacks, while the cloud has a higher level.
        // Without them, the cloud's save would simply be used.
        using (var machine = Start(at: 150)) machine.Wallet.Coins = 5;
        _cloud.IsOffline = false;
        using (var machine = Start(at: 200))
        {
            // The local save stays in play until the player decides.
            Assert.Equal("10 both", machine.State);
            machine.Play(11, "later");
            machine.Settle();
            // The cloud's save isn't overwritten until the player has chosen.
            Assert.DoesNotContain("later", JsonConvert.SerializeObject(_cloud.Document));
            // The choice describes the local save as it was loaded, with level 10, and not the 11
            // reached since.
            Assert.Equal(10, machine.Saves.Choice!.Local.Count(PossessionKind.Level));
            machine.Host.Run(() => machine.Saves.ChooseSave(choosesCloud));
        }
        // From now on, both machines have the chosen save, and the player isn't asked again.
        var chosenState = choosesCloud ? "20 both,there" : "11 both,later";
        // Offline, the chosen save can come only from this machine's disk, so choosing the cloud's
        // save must have stored it there.
        _cloud.IsOffline = restartsOffline;
        using (var machine = Start(at: 300)) AssertSettled(machine, chosenState);
        _cloud.IsOffline = false;
        using (var machine = Start(at: 400)) AssertSettled(machine, chosenState);
        using (var other = StartOther(at: 500)) AssertSettled(other, chosenState);
        // The rejected save is the one backed up: the local file if the cloud was chosen, and the
        // copy of the cloud's save otherwise.
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, choosesCloud ? "localFileSave.json.kept-*" : "cloudSave.json.kept-*"));
    }

    /// <summary>
    /// Checks that a machine has loaded the expected progress and isn't waiting for a decision.
    /// </summary>
    private static void AssertSettled(Machine machine, string state)
    {
        Assert.Equal(state, machine.State);
        Assert.Null(machine.Saves.Choice);
    }

    /// <summary>
    /// With 170 and 110 coins and a level won there, this machine has more coins and the other a
    /// higher level, so the player is asked. Without the level, one save has at least as much of
    /// everything and is used. With 50 and 100 coins, this machine has only spent, so its lower
    /// number is the later state.
    /// </summary>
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
        using (var other = StartOther(at: 100)) Play(other, coinsThere, hasWon: winner == "other");
        _cloud.IsOffline = true;
        using (var machine = Start(at: 200)) Play(machine, coinsHere, hasWon: winner == "this");
        _cloud.IsOffline = false;
        using (var machine = Start(at: 400))
        {
            Assert.Equal(result == "asked", machine.Saves.Choice != null);
            // While the player is being asked, the coins are still those of this machine.
            Assert.Equal(result == "other" ? coinsThere : coinsHere, machine.Wallet.Coins);
        }

        static void Play(Machine machine, int coins, bool hasWon)
        {
            machine.Wallet.Coins = coins;
            // A gem stands for the level won. Otherwise the number stays 0, as it was on both
            // machines before.
            machine.Wallet.Gems = hasWon ? 1 : 0;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_machine_recognises_its_own_upload_even_if_it_was_not_confirmed(bool startsOffline)
    {
        using (var machine = Start()) machine.Wallet.Coins = 100;
        using (var machine = Start(at: 100))
        {
            // The uploads reach the cloud, but the machine isn't told so.
            _cloud.LosesConfirmation = true;
            // Coins are earned and then spent, so the numbers alone could suggest that the cloud
            // has something the local save lacks. Settling after each change makes each one a
            // separate upload.
            foreach (var coins in new[] { 110, 60, 50 })
            {
                machine.Wallet.Coins = coins;
                machine.Settle();
            }
        }
        _cloud.LosesConfirmation = false;
        _cloud.IsOffline = startsOffline;
        using (var machine = Start(at: 200))
        {
            Assert.Null(machine.Saves.Choice);
            // If the run began offline, the connection returns only after loading. The machine
            // must then still recognise the cloud's save as its own before it uploads the next
            // one.
            _cloud.IsOffline = false;
            machine.Wallet.Coins -= 10;
        }
        // 50 less 10 gives 40, which proves that the last change was uploaded over the unconfirmed
        // save.
        using (var other = StartOther(at: 300)) Assert.Equal(40, other.Wallet.Coins);
    }

    [Fact]
    public void A_clock_that_was_ahead_does_not_cause_a_save_conflict()
    {
        using (var machine = Start()) machine.Play(10, "both");
        // The second round repeats this when the saves already have a history with both clocks.
        // The gems go from 20 to 21 and then from 40 to 41.
        for (var round = 1; round < 3; round++)
        {
            var gemsWhenAhead = 20 * round;
            var gemsLater = gemsWhenAhead + 1;
            // This save is dated a year later than the one that follows it. If only the times were
            // compared, it would win over the newer progress.
            using (var other = StartOther(at: Year)) other.Play(gemsWhenAhead, "ahead");
            using (var machine = Start(at: round * 100))
            {
                Assert.Equal(gemsWhenAhead, machine.Wallet.Gems);
                Assert.Null(machine.Saves.Choice);
                machine.Play(gemsLater, "right");
            }
            using (var other = StartOther(at: round * 100 + 50))
            {
                Assert.Equal(gemsLater, other.Wallet.Gems);
                Assert.Null(other.Saves.Choice);
            }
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
        using (var other = StartOther(at: 100)) other.Play(20, "there");
        if (isPlayedHere)
        {
            _cloud.IsOffline = true;
            using (var machine = Start(at: 200)) machine.Wallet.Coins = 5;
            _cloud.IsOffline = false;
        }
        // Give the cloud's save the time of the local one.
        var saved = (DateTime)JObject.Parse(File.ReadAllText(_disk.At("localFileSave.json")))["LastUpdated"]!;
        // With equal times, only the identity of the saves can tell them apart. The time is marked
        // as UTC without being converted.
        _cloud.Document!["LastUpdated"] = Timestamp.From(DateTime.SpecifyKind(saved, DateTimeKind.Utc));
        using (var machine = Start(at: 300))
        {
            // Without play here, the cloud's save simply follows the known one and is loaded. With
            // it, each side has something of its own, so the local 10 gems stay until the player
            // chooses.
            Assert.Equal(isPlayedHere ? 10 : 20, machine.Wallet.Gems);
            Assert.Equal(isPlayedHere, machine.Saves.Choice != null);
        }
    }

    [Fact]
    public void Another_machines_save_is_not_overwritten_even_in_the_same_second()
    {
        using (var machine = Start())
        {
            machine.Play(10, "here");
            machine.Settle();
            // Makes the document look like another machine's save with an unchanged time. The
            // upload of "later" must be held back because the ID isn't the one this machine knows.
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
        // A copy, so that the earlier state stays apart from the document that later uploads work
        // on.
        var earlier = new Dictionary<string, object?>(_cloud.Document!);
        using (var machine = Start(at: 100))
        {
            machine.Play(2, "later");
            machine.Wallet.Coins = 60;
            machine.Settle();
            // The cloud goes back while the machine is running and after its upload has finished,
            // so the machine isn't told.
            _cloud.Document = earlier;
            if (playsOn) machine.Wallet.Coins = 50;
        }
        // The first restart has to notice the older document and keep the local save. The second
        // shows that the result is stable.
        foreach (var restart in new[] { 200, 300 })
            using (var machine = Start(at: restart))
            {
                Assert.Equal("2 later", machine.State);
                Assert.Equal(playsOn ? 50 : 60, machine.Wallet.Coins);
                Assert.Null(machine.Saves.Choice);
            }
        // This machine has no save of its own, so it can get "later" only if the progress was
        // uploaded again.
        using (var other = StartOther(at: 400)) Assert.Equal("2 later", other.State);
    }

    /// <summary>The player has to choose if they have earned coins since the restoration, which the later save lacks.</summary>
    [Theory]
    [InlineData(false, 0, false)]
    [InlineData(false, 5, true)]
    [InlineData(true, 0, false)]
    [InlineData(true, 5, true)]
    public void Continuing_from_a_restored_save_does_not_overwrite_the_later_one(bool isFromEarlierVersion, int newCoins, bool isAsked)
    {
        using (var other = StartOther()) other.Play(10, "both");
        using (var machine = Start(at: 100)) machine.Wallet.Gems = 11;
        var earlier = new Dictionary<string, object?>(_cloud.Document!);
        // Without this list, the document doesn't tell which saves it includes, as with one made
        // by an earlier version of the game.
        if (isFromEarlierVersion) earlier.Remove("HeldSaves");
        using (var machine = Start(at: 200)) machine.Play(20, "later");
        _cloud.Document = earlier;
        // The other machine continues from the restored save with 11 gems. With 0 new coins it
        // gains nothing, so the later save with 20 gems is simply kept. With 5, each side has
        // something the other lacks.
        using (var other = StartOther(at: 300)) other.Wallet.Coins = newCoins;
        using (var machine = Start(at: 400))
        {
            Assert.Equal("20 both,later", machine.State);
            Assert.Equal(isAsked, machine.Saves.Choice != null);
        }
    }

    [Fact]
    public void Many_saves_on_one_machine_cause_no_conflict_on_another()
    {
        using (var other = StartOther()) other.Wallet.Coins = 100;
        // Each run spends one coin, down to 41. The other machine's last known save then lies 59
        // runs back. If it weren't recognised as a predecessor, the 100 coins there could pass for
        // something worth keeping.
        for (var start = 1; start <= 59; start++)
            using (var machine = Start(at: start * 100)) machine.Wallet.Coins = 100 - start;
        using (var other = StartOther(at: 9000))
        {
            Assert.Equal(100 - 59, other.Wallet.Coins);
            Assert.Null(other.Saves.Choice);
        }
    }

    [Fact]
    public void Reading_a_partly_uploaded_save_does_not_overwrite_the_rest()
    {
        using (var machine = Start()) machine.Play(1, "a");
        var written = new List<Dictionary<string, object?>>();
        // A write now takes at most four fields, so one save needs several writes. The document is
        // recorded after each of them.
        _cloud.MaxFields = 4;
        _cloud.OnWritten = () => written.Add(_cloud.Document!);
        using (var machine = Start(at: 100)) machine.Play(2, "b");
        _cloud.MaxFields = int.MaxValue;
        _cloud.OnWritten = null;
        // The other machine reads the document before the last part arrives.
        var partialSave = written[^2];
        var completeSave = written[^1];
        _cloud.Document = partialSave;
        // The rest arrives just after the read, so the other machine works with an outdated part
        // of the save.
        _cloud.OnRead = () => _cloud.Document = completeSave;
        using (var other = StartOther(at: 200)) Assert.Equal("2 a", other.State);
        // The same instance means that the other machine has written nothing over the complete
        // save.
        Assert.Same(completeSave, _cloud.Document);
        Assert.Equal("2 a,b", Reopen(at: 300));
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
            // Taken before playing, so it lacks both the gem and the tutorial.
            var earlier = hasEarlierDocument ? _cloud.Document : null;
            machine.Play(1, "a");
            machine.Settle();
            _cloud.Document = earlier;
            // Only the coins change from here on. Uploading just the changed fields would leave
            // the cloud without "1 a", so the machine has to notice the loss and send everything.
            for (var coins = 1; coins <= saves; coins++)
            {
                machine.Wallet.Coins = coins;
                machine.Settle();
            }
        }
        using (var other = StartOther(at: 100)) Assert.Equal("1 a", other.State);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_late_upload_neither_blocks_nor_replaces_later_ones(bool restarts)
    {
        using (var machine = Start()) machine.Play(1, "a");
        // Not in a using block, because the restart replaces the machine.
        var uploader = Start(at: 100);
        // Holds back the upload of "b". Quitting or settling must still come to an end while it is
        // pending.
        _cloud.DelaysNextWrite = true;
        uploader.Play(2, "b");
        if (restarts)
        {
            uploader.Dispose();
            uploader = Start(at: 200);
        }
        else uploader.Settle();
        _cloud.DelaysNextWrite = false;
        // The held write may now arrive around the upload of "c". It must not replace it, or the
        // other machine would miss "c".
        uploader.Play(3, "c");
        uploader.Dispose();
        using (var other = StartOther(at: 300)) Assert.Equal("3 a,b,c", other.State);
    }

    [Fact]
    public void Starting_offline_does_not_overwrite_progress_in_the_cloud()
    {
        using (var machine = Start()) machine.Play(10, "both");
        using (var other = StartOther(at: 100)) other.Play(20, "online");
        // The first clock is earlier than the cloud's save at 100 and the others are later, so the
        // time alone must not permit overwriting it.
        foreach (var now in new[] { 50, 200, 300 })
        {
            _cloud.IsOffline = true;
            using var machine = Start(at: now);
            // The machine loaded without the cloud and goes online only now. It hasn't seen
            // "online", so its upload must not remove it.
            _cloud.IsOffline = false;
            machine.Play(30, "late");
            machine.Settle();
            var progressInCloud = (Dictionary<string, object?>)_cloud.Document!["ProgressData"]!;
            Assert.Contains("online", (List<object?>)progressInCloud["CompletedBoardRuleTutorials"]!);
        }
    }

    [Fact]
    public void A_slow_cloud_delays_nothing_and_gets_only_the_latest_state()
    {
        using (var machine = Start()) machine.Play(1, "a");
        // Longer than the half second that Machine allows a delayed cloud, so the next start has
        // to go on with the local save.
        _cloud.Delay = TimeSpan.FromSeconds(1);
        using (var machine = Start(at: 100))
        {
            Assert.Equal("1 a", machine.State);
            _cloud.Delay = TimeSpan.FromMilliseconds(5);
            // Finishes what is left from the start, so that it isn't counted among the writes
            // below.
            machine.Settle();
            var writesBefore = _cloud.Writes;
            // Each of these 29 changes asks for a save, but at most two writes may follow.
            // Intermediate states have to be skipped and the last one, 30, must still arrive.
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
                while (ReadGemsInCloud() != 30) await Task.Delay(1);
            });
            Assert.InRange(_cloud.Writes - writesBefore, 1, 2);
            // Left for quitting to upload, which is checked after the block.
            machine.Wallet.Gems = 31;
        }
        Assert.Equal(31, ReadGemsInCloud());

        // Reads the raw document and takes the first currency in the wallet as the gems.
        long ReadGemsInCloud()
        {
            var wallet = (Dictionary<string, object?>)_cloud.Document!["WalletData"]!;
            var gems = (Dictionary<string, object?>)((List<object?>)wallet["CurrencyItems"]!)[0]!;
            return (long)gems["Amount"]!;
        }
    }

    [Fact]
    public void After_a_partial_upload_the_local_save_is_loaded()
    {
        using (var machine = Start()) machine.Play(1, "a");
        // The cloud takes the progress but not the wallet, so its document mixes two saves:
        // tutorial "b" with the old single gem. Loading the 2 gems shows that the complete local
        // save was preferred.
        _cloud.RefusedField = "WalletData";
        using (var machine = Start(at: 1)) machine.Play(2, "b");
        _cloud.RefusedField = null;
        Assert.Equal("2 a,b", Reopen(at: 2));
    }
}
