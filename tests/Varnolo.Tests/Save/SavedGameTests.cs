/*
 * These tests run the complete game in a temporary folder, quit by disposing the run, and start it
 * again to see what was kept. OnlineOptions.Current is static and has to be set before a run
 * starts: a shared database file puts machines online with the same cloud, and a folder in its
 * place keeps a machine offline. Copying account.json makes a second machine sign in as the same
 * player. Each Win unlocks a level and adds 10 gems, so a new player who wins n levels has n + 1
 * as the next level and 10 * n gems. The older formats are imitated by editing gamestate.json and
 * the cloud database between runs.
 */
using Microsoft.Data.Sqlite;
using Newtonsoft.Json.Linq;
using Stagix.Tests;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Save;

namespace Varnolo.Tests.Save;

/// <summary>Starts, plays and quits the whole game, with its own cloud.</summary>
public sealed class SavedGameTests : IDisposable
{
    /// <summary>
    /// The older formats keep the wallet and the sessions as JSON text in fields of their own. The
    /// 500 gems differ from any amount won in these tests, which shows where a balance came from.
    /// </summary>
    private const string
        OlderWallet = """{"items":[{"Id":"gem","Amount":500}]}""",
        OlderSessions = """
            {"DatePlayerJoinedGame":"2020-01-01T00:00:00","CurrentSessionStarted":"2020-02-01T00:00:00","LongestSession":"00:20:00","TotalTimePlayerPlayed":"05:00:00"}
            """;

    private readonly TestDisk _disk = new();

    public void Dispose()
    {
        // The options are static, so without this reset the next test would start with a cloud
        // file from a deleted folder.
        OnlineOptions.Current = new();
        _disk.Dispose();
    }

    [Fact]
    public void The_first_level_is_saved_even_if_the_player_quits_immediately()
    {
        // The log has to exist before the first run, so that errors while starting and quitting
        // are included.
        using var log = new ErrorLog();
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal(1, run.State.NextLevel);
            Assert.Equal(3, run.Save.SagaLives!.CurrentLives);
            Assert.Equal(0, run.Gems);
            var saga = run.State.Progress;
            saga.UnlockNextLevel();
            saga.SetLevelResult(1, 4);
            run.Wallet.AddAmount("gem", 25);
        }
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal(2, run.State.NextLevel);
            Assert.Equal(25, run.Gems);
            Assert.Equal(4, run.State.GetRank(1));
        }
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void The_gift_for_a_returning_player_is_added_once_to_the_current_wallet()
    {
        using (var run = new GameRun(_disk.Folder))
        {
            // Without its marker, the player's data looks as if the gift had never been given.
            run.Player.Overwrite(run.Player.ToJson().Replace("gemGiver1", "before"));
            run.Wallet.AddAmount("gem", 25);
            run.Quit();
        }
        // The first visit adds 500 gems to the 25. The second one must find the marker and leave
        // the total at 525.
        for (var visit = 0; visit < 2; visit++)
            using (var run = new GameRun(_disk.Folder)) Assert.Equal(525, run.Gems);
    }

    [Fact]
    public void The_contents_of_an_older_wallet_are_imported_once()
    {
        using (var run = new GameRun(_disk.Folder))
        {
            run.Wallet.AddAmount("gem", 25);
            run.Quit();
        }
        var state = JObject.Parse(File.ReadAllText(_disk.At("gamestate.json")));
        // The older wallet replaces the current one instead of being added to it, so the first
        // visit shows 40 gems and not 65.
        state["wallet"] = """{"items":[{"Id":"gem","Amount":40,"Type":"currency"},{"Id":"coin","Amount":7,"Type":"currency"}]}""";
        File.WriteAllText(_disk.At("gamestate.json"), state.ToString());
        for (var visit = 0; visit < 2; visit++)
            using (var run = new GameRun(_disk.Folder))
            {
                // The first visit ends with 41 gems. If the wallet were imported again, the second
                // visit would not show 41.
                Assert.Equal(40 + visit, run.Gems);
                Assert.Equal(7, run.Coins);
                run.Wallet.AddAmount("gem", 1);
            }
    }

    [Fact]
    public void Progress_follows_the_player_from_one_machine_to_another()
    {
        using var otherDisk = new TestDisk();
        var shared = new OnlineOptions(CloudFile: _disk.At("shared.db"));
        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder)) Win(run, 1);
        // The account has to be there before the second machine first starts, or it would play as
        // someone else.
        File.Copy(_disk.At("account.json"), otherDisk.At("account.json"));
        using (var run = new GameRun(otherDisk.Folder))
        {
            Assert.Equal(2, run.State.NextLevel);
            Assert.Equal(10, run.Gems);
            Win(run, 2);
        }

        // A folder isn't a valid cloud file, so this machine plays offline. It also gets further than the other one.
        OnlineOptions.Current = new(CloudFile: _disk.Folder);
        // With level 1 already won, this makes 20 wins: the next level is 21 and there are 200
        // gems. The other machine has only got to level 3 with 20 gems.
        using (var run = new GameRun(_disk.Folder))
            for (var level = 2; level <= 20; level++)
            {
                Win(run, level);
                run.SaveNow();
            }

        OnlineOptions.Current = shared;
        // The machine that is ahead goes first, so that its progress is in the cloud when the
        // other one starts.
        foreach (var folder in new[] { _disk.Folder, otherDisk.Folder })
            using (var run = new GameRun(folder))
            {
                Assert.Equal(21, run.State.NextLevel);
                Assert.Equal(200, run.Gems);
            }
        // The cloud save that lost against the local one has to remain available as a file.
        Assert.NotEmpty(Directory.GetFiles(_disk.Folder, "cloudSave.json.kept-*"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Progress_found_only_in_the_older_save_file_is_not_lost(bool isOnlySave)
    {
        using var otherDisk = new TestDisk();
        var shared = new OnlineOptions(CloudFile: _disk.At("shared.db"));
        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder)) Win(run, 1);
        // This copy knows only the first win. It is put back later as an outdated save next to
        // newer progress.
        var earlierSave = File.ReadAllText(_disk.At("localFileSave.json"));
        File.Copy(_disk.At("account.json"), otherDisk.At("account.json"));
        // The cloud moves on separately, so that both sides have progress the other one lacks.
        using (var run = new GameRun(otherDisk.Folder)) Win(run, 2);

        OnlineOptions.Current = new(CloudFile: _disk.Folder);
        using (var run = new GameRun(_disk.Folder)) for (var level = 2; level < 10; level++) Win(run, level);
        // The nine wins now survive only in the files that don't match this pattern, such as
        // gamestate.json.
        foreach (var file in Directory.GetFiles(_disk.Folder, "localFileSave.json*")) File.Delete(file);
        // An earlier version of the game wouldn't have changed this file, so restore it.
        if (!isOnlySave) File.WriteAllText(_disk.At("localFileSave.json"), earlierSave);

        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal(10, run.State.NextLevel);
            // The choice has to offer the local side with level 10, not the level 2 of the
            // outdated save. If there is no choice at all, null fails the comparison too.
            Assert.Equal(10, run.Get<IGameStateService>().Choice?.Local.Count(PossessionKind.Level));
        }
    }

    [Fact]
    public void Progress_survives_the_loss_of_the_account_file()
    {
        using var otherDisk = new TestDisk();
        OnlineOptions.Current = new(CloudFile: _disk.At("shared.db"));
        using (var run = new GameRun(_disk.Folder)) Win(run, 1);
        // The backups of the account go as well, so the next run can't sign in as before, while
        // the saves stay in the folder.
        foreach (var account in Directory.GetFiles(_disk.Folder, "account.json*")) File.Delete(account);
        // The first run after the loss finds 10 gems and wins level 2. The second one must then
        // find level 3 and 20 gems.
        for (var level = 2; level < 4; level++)
            using (var run = new GameRun(_disk.Folder))
            {
                Assert.Equal(level, run.State.NextLevel);
                Assert.Equal(10 * level - 10, run.Gems);
                // The cloud doesn't let players duel under another account's ID.
                if (level == 3) Assert.Equal(run.Get<ICloud>().Account.CurrentUser?.Id, run.Player.PlayerId);
                Win(run, level);
            }

        // The other machine has no saves, so all three wins must have reached the cloud under the
        // account now in use.
        File.Copy(_disk.At("account.json"), otherDisk.At("account.json"));
        using (var run = new GameRun(otherDisk.Folder))
        {
            Assert.Equal(4, run.State.NextLevel);
            Assert.Equal(30, run.Gems);
        }
    }

    [Fact]
    public void A_second_machine_that_started_offline_adopts_the_player_once_online()
    {
        using var otherDisk = new TestDisk();
        var shared = new OnlineOptions(CloudFile: _disk.At("shared.db"));
        OnlineOptions.Current = shared;
        string player;
        using (var run = new GameRun(_disk.Folder))
        {
            player = run.Player.PlayerId;
            for (var level = 1; level < 4; level++) Win(run, level);
        }
        File.Copy(_disk.At("account.json"), otherDisk.At("account.json"));
        OnlineOptions.Current = new(CloudFile: _disk.Folder);
        using (var run = new GameRun(otherDisk.Folder))
        {
            // Offline, the machine can't look up the player of the copied account, so it begins
            // with an ID of its own.
            Assert.NotEqual(player, run.Player.PlayerId);
            Win(run, 1);
        }
        OnlineOptions.Current = shared;
        // The second machine starts twice to show that the adopted ID lasts. The first machine
        // then checks that its own progress wasn't harmed.
        foreach (var folder in new[] { otherDisk.Folder, otherDisk.Folder, _disk.Folder })
            using (var run = new GameRun(folder))
            {
                Assert.Equal(player, run.Player.PlayerId);
                Assert.Equal(4, run.State.NextLevel);
                // The offline win of level 1 isn't added on top, which would give 40 gems.
                Assert.Equal(30, run.Gems);
            }
    }

    /// <summary>The older save keeps its gems in a separate wallet.</summary>
    [Theory]
    [InlineData(1, 900)]
    [InlineData(6, 0)]
    public void The_player_chooses_between_offline_gems_and_those_of_an_older_save(int levels, int extraGems)
    {
        using var otherDisk = new TestDisk();
        var shared = new OnlineOptions(CloudFile: _disk.At("shared.db"));
        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder)) for (var level = 1; level < 4; level++) Win(run, level);
        // The cloud now has three levels won and 500 gems. Offline, the player gets either 910
        // gems with only one level, or six levels with only 60 gems, so neither side is better in
        // everything.
        DowngradeCloudSave();
        File.Copy(_disk.At("account.json"), otherDisk.At("account.json"));
        OnlineOptions.Current = new(CloudFile: _disk.Folder);
        using (var run = new GameRun(otherDisk.Folder))
        {
            for (var level = 1; level <= levels; level++) Win(run, level);
            run.Wallet.AddAmount("gem", extraGems);
        }
        OnlineOptions.Current = shared;
        using (var run = new GameRun(otherDisk.Folder))
        {
            // Until the player chooses, the game goes on with the local state.
            Assert.Equal(10 * levels + extraGems, run.Gems);
            // The gems of the older save must be read from its separate wallet field, or the
            // player would be shown a wrong amount.
            Assert.Equal(500, run.Get<IGameStateService>().Choice?.Cloud.Count(PossessionKind.Gems));
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Spending_gems_after_an_offline_update_causes_no_save_conflict(int levels)
    {
        var shared = new OnlineOptions(CloudFile: _disk.At("shared.db"));
        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder)) for (var level = 1; level < 4; level++) Win(run, level);
        DowngradeCloudSave();
        // This matches localFileSave.json, cloudSave.json and their backups, but not
        // gamestate.json, which an earlier version would have left behind.
        foreach (var file in Directory.GetFiles(_disk.Folder, "*ave*.json*")) File.Delete(file);
        var state = JObject.Parse(File.ReadAllText(_disk.At("gamestate.json")));
        // The local file now holds the same wallet and sessions as the cloud, so both describe one
        // state from before the update.
        state.Remove("LastUpdated");
        state["wallet"] = OlderWallet;
        state["playerSessionData"] = OlderSessions;
        File.WriteAllText(_disk.At("gamestate.json"), state.ToString());

        OnlineOptions.Current = new(CloudFile: _disk.Folder);
        using (var run = new GameRun(_disk.Folder))
        {
            // Three levels are already won, so the next one is level 4.
            for (var level = 4; level < 4 + levels; level++) Win(run, level);
            run.Host.Run(() => run.Wallet.TrySubtractAmount("gem", 100));
        }
        OnlineOptions.Current = shared;
        using (var run = new GameRun(_disk.Folder))
        {
            // Spending 100 of the 500 gems leaves 400, or 410 after one more win. Having fewer
            // gems than the cloud must not count as a conflict, since only this machine has played
            // on.
            Assert.Equal(400 + 10 * levels, run.Gems);
            Assert.Null(run.Get<IGameStateService>().Choice);
        }
    }

    /// <summary>Converts the only save in the shared cloud to the older format.</summary>
    private void DowngradeCloudSave()
    {
        // Without pooling, the database file is closed on disposal, so the next run and the
        // deletion of the folder don't meet an open connection.
        using var cloud = new SqliteConnection($"Data Source={_disk.At("shared.db")};Pooling=False");
        cloud.Open();
        using var command = cloud.CreateCommand();
        // The removal is the inner call, so the older fields are added to what remains. The
        // parameters are text, so they are stored as JSON strings and not as nested objects, just
        // like in gamestate.json.
        command.CommandText = """
            UPDATE documents SET fields = json_set(
                json_remove(fields, '$.LastUpdated', '$.SaveId', '$.HeldSaves', '$.WalletData'), '$.wallet', $wallet, '$.playerSessionData', $sessions)
            WHERE path LIKE 'user_saves/%'
            """;
        command.Parameters.AddWithValue("$wallet", OlderWallet);
        command.Parameters.AddWithValue("$sessions", OlderSessions);
        // Any other count would mean that the test goes on with a save that wasn't converted.
        Assert.Equal(1, command.ExecuteNonQuery());
    }

    [Fact]
    public void Saving_to_the_local_cloud_works_while_the_online_server_is_unavailable()
    {
        // Nothing is expected to listen on this port of the local machine, so connections to the
        // server fail.
        OnlineOptions.Current = new(FriendsServer: ServerAddress.Parse("http://127.0.0.1:1"));
        using (var run = new GameRun(_disk.Folder)) Win(run, 1);
        // Both the current and the older save files are deleted, so the level and the gems can
        // only come from the local cloud.
        foreach (var save in Directory.GetFiles(_disk.Folder, "*ave*.json*").Concat(Directory.GetFiles(_disk.Folder, "gamestate.json*"))) File.Delete(save);
        using (var run = new GameRun(_disk.Folder))
        {
            Assert.Equal(2, run.State.NextLevel);
            Assert.Equal(10, run.Gems);
        }
    }

    /// <summary>
    /// UnlockNextLevel takes no level, so callers have to win levels in ascending order, starting
    /// at the next one, for the result and the unlocked level to match.
    /// </summary>
    private static void Win(GameRun run, int level)
    {
        var saga = run.State.Progress;
        saga.SetLevelResult(level, 3);
        saga.UnlockNextLevel();
        run.Wallet.AddAmount("gem", 10);
    }
}
