/*
 * Runs the inherited cloud tests against real PostgreSQL servers, and adds tests for what only
 * arises there: outages, locks, connection limits and several servers sharing one database. The
 * constructor creates a database and starts two CloudServers on it, Open connects each account to
 * one of them with the other in reserve, and _database reaches the same data without a server.
 * Tests that need special settings create a PostgresDatabase or CloudServer of their own from a
 * changed connection string. Some tests restart or reconfigure PostgreSQL itself, so they have to
 * leave it usable for the others.
 */
using System.Diagnostics;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.Http.Connections.Client;
using Microsoft.AspNetCore.SignalR.Client;
using Npgsql;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

/// <summary>Two servers with one database. Opponents are always connected to different servers.</summary>
[Collection(TestPostgres.Name)]
public sealed class PostgresServerTests : CloudTests
{
    private readonly string _connectionString;
    private readonly PostgresDatabase _database;
    private readonly CloudServer[] _servers;

    public PostgresServerTests()
    {
        // Without PostgreSQL there is no connection string, and the tests are skipped before
        // anything is started.
        var connectionString = TestPostgres.Create();
        Assert.SkipWhen(connectionString == null, "PostgreSQL is not installed");
        _connectionString = connectionString!;
        _database = new(_connectionString);
        // Port 0 lets the system pick a free port for each server, so Open has to ask for the
        // actual addresses.
        _servers = [.. Enumerable.Range(0, 2).Select(_ => CloudServer.Start(new(["http://127.0.0.1:0"], connectionString)).Result)];
    }

    private protected override ICloudDatabase Database => _database;

    /// <summary>
    /// Raises the error that PostgreSQL reports for a full disk, without having to fill one.
    /// </summary>
    private protected override int FillDisk(CloudSession session) => session.Execute("DO 'BEGIN RAISE disk_full; END'");

    /// <summary>
    /// The length of the name decides which server comes first: "Ada" has 3 letters and gets server
    /// 1, "Bo" has 2 and gets server 0. Two opponents therefore need names of which one is even and
    /// the other odd in length. The second address is what a client can turn to when its first
    /// server fails.
    /// </summary>
    private protected override ICloud Open(string account) => new RemoteCloud(
        [new(_servers[account.Length % 2].Addresses.First()), new(_servers[(account.Length + 1) % 2].Addresses.First())],
        Path.Combine(_folder, $"{account}.db"), Path.Combine(_folder, $"{account}.json"), _conditions);

    private protected override void CloseDatabase()
    {
        // The servers go first, while the database can still be used. One test has already
        // disposed of a server by then, so disposing of it twice must work.
        foreach (var server in _servers) server.DisposeAsync().AsTask().Wait();
        _database.Dispose();
    }

    [Fact]
    public void Servers_starting_together_create_the_tables_only_once()
    {
        for (var i = 0; i < 3; i++)
        {
            // A new database in each round gives the eight constructors another chance to collide.
            // If one of them fails, Parallel.For throws and so does the test.
            var connectionString = TestPostgres.Create()!;
            Parallel.For(0, 8, _ => new PostgresDatabase(connectionString).Dispose());
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_server_waits_for_an_unreachable_database(bool hasTwoHosts)
    {
        var database = new NpgsqlConnectionStringBuilder(_connectionString);
        var socketFolder = database.Host!;
        // PostgreSQL is reached through a socket folder here. This path doesn't exist yet, so
        // connecting fails until the link below is created. The second host never appears, so one
        // reachable host has to be enough.
        var host = Path.Combine(_folder, "postgres");
        database.Host = hasTwoHosts ? $"{host},{host}2" : host;
        using var log = new ErrorLog();
        var start = CloudServer.Start(new(["http://127.0.0.1:0"], $"{database}"));
        await log.WaitFor($"{database.Host} is unavailable: Failed to connect to {host}", Stop);
        // The failure has been logged, but the server must keep trying instead of giving up.
        Assert.False(start.IsCompleted);
        Directory.CreateSymbolicLink(host, socketFolder);
        await (await start.WaitAsync(Timeout, Stop)).DisposeAsync();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_server_fails_to_start_if_its_database_does_not_exist(bool hasTwoHosts)
    {
        var database = new NpgsqlConnectionStringBuilder(_connectionString) { Database = "missing" };
        // The unreachable host comes first, so its failure must not hide the answer of the second
        // one, that the database is missing.
        if (hasTwoHosts) database.Host = $"{_folder}/unreachable,{database.Host}";
        // Unlike an unreachable host, a missing database must not be waited for. If the server did
        // wait, the time limit would cause a different exception and the test would fail.
        await Assert.ThrowsAsync<PostgresException>(() => CloudServer.Start(new(["http://127.0.0.1:0"], $"{database}")).WaitAsync(Timeout, Stop));
    }

    [Fact]
    public async Task A_servers_file_can_be_moved_to_an_empty_database()
    {
        var file = Path.Combine(_folder, "club.db");
        var connectionString = TestPostgres.Create()!;
        // The import is refused as long as this database is open, and succeeds after the block has
        // closed it.
        using (var club = new CloudDatabase(file, isShared: true))
        {
            await club.Run(static session =>
            {
                session.Execute("INSERT INTO accounts (id, secret) VALUES ('anna', $0)", new byte[] { 1, 0, 255 });
                new DocumentTable(session).Write(DocumentWrite.Set(Saves.Child("anna"), new { multiplayerProfile = new Card { Name = "Änna" } }));
                return new CardTable(session).AddTrophies("anna", 1500);
            });
            // Everything that players did from now on would be lost.
            await Assert.ThrowsAsync<InvalidOperationException>(() => FileImport.Run(file, connectionString));
        }
        await FileImport.Run(file, connectionString);
        using var database = new PostgresDatabase(connectionString);
        Assert.Equal(1500, await database.Run(static session => new CardTable(session).GetTrophies("anna")));
        var save = await database.Run(static session => new DocumentTable(session).Read(Saves.Child("anna")));
        // The version counter has to be carried over, too. If it started again from the beginning,
        // new writes could get lower versions than the imported documents.
        Assert.True(await database.Run(static session => session.TakeVersion()) > save.Version);
        // A second import would mix the players of two servers.
        await Assert.ThrowsAsync<InvalidOperationException>(() => FileImport.Run(file, connectionString));
    }

    [Fact]
    public async Task Requests_succeed_even_if_the_database_allows_few_connections()
    {
        var database = new NpgsqlConnectionStringBuilder(TestPostgres.Create()!);
        await using (var owner = new NpgsqlConnection($"{database}"))
        {
            await owner.OpenAsync(Stop);
            // Roles belong to the whole PostgreSQL server, not to one database, so the name is
            // derived from that of the database to be unique.
            var name = $"few_{database.Database}";
            await using var command = new NpgsqlCommand(
                $"CREATE ROLE {name} LOGIN CONNECTION LIMIT 6; ALTER DATABASE {database.Database} OWNER TO {name}", owner);
            await command.ExecuteNonQueryAsync(Stop);
            database.Username = name;
        }
        using var limitedDatabase = new PostgresDatabase($"{database}");
        await limitedDatabase.Run(static _ => true);
        // With 60 requests but at most 6 connections, most requests have to wait for a free one.
        // Ten rounds of 0.02 seconds take at least 0.2 seconds, and none of the requests may fail.
        await Task.WhenAll(Enumerable.Range(0, 60).Select(_ =>
            limitedDatabase.Run(static session => session.Query("SELECT pg_sleep(0.02)", static _ => true))));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Restarting_the_database_makes_only_a_few_requests_fail(bool hasTwoHosts)
    {
        var settings = new NpgsqlConnectionStringBuilder(_connectionString);
        if (hasTwoHosts) settings.Host = $"{_folder}/unreachable,{settings.Host}";
        using var database = new PostgresDatabase($"{settings}");
        // Many queries at once make the pool open several connections, all of which break when
        // PostgreSQL restarts.
        await Task.WhenAll(Enumerable.Range(0, 60).Select(_ => database.Run(static session => session.Query("SELECT pg_sleep(0.05)", static _ => true))));
        TestPostgres.Restart();
        var failures = 0;
        // The requests run one after another, and Refusal returns null for each that succeeds. If
        // every broken connection cost a request, there could be more failures than the four
        // allowed.
        for (var i = 0; i < 60; i++)
            if (await Refusal(database.Run(static _ => true)) != null) failures++;
        Assert.InRange(failures, 0, 4);
    }

    [Fact]
    public async Task A_read_only_database_counts_as_unavailable_until_it_is_writable_again()
    {
        await _database.Run(static _ => true);
        await Configure("SET default_transaction_read_only = on");
        try
        {
            // Reloading the settings takes effect with a delay, so the first writes may still
            // succeed. The first refusal is the one to check.
            CloudError? refusal = null;
            while (refusal == null) refusal = await Refusal(Write());
            Assert.Equal(CloudError.Unavailable, refusal);
            Assert.Equal(CloudError.Unavailable, await Refusal(Write()));
        }
        finally
        {
            // The setting applies to the whole PostgreSQL server and is kept in its configuration,
            // so it would break other tests if it stayed after a failure here.
            await Configure("RESET default_transaction_read_only");
        }
        await Wait.UntilSuccessful(Write);

        Task Write() => _database.Run(static session => session.Execute("DELETE FROM wins"));

        async Task Configure(string setting)
        {
            await using var connection = new NpgsqlConnection(_connectionString);
            await connection.OpenAsync(Stop);
            // The statements are sent separately because ALTER SYSTEM can't run in a transaction,
            // which a command with several statements would be.
            foreach (var statement in (string[])[$"ALTER SYSTEM {setting}", "SELECT pg_reload_conf()"])
            {
                await using var command = new NpgsqlCommand(statement, connection);
                await command.ExecuteNonQueryAsync(Stop);
            }
        }
    }

    /// <summary>Otherwise players could lose a match because the server couldn't store their move in time.</summary>
    [Fact]
    public async Task A_full_disk_is_logged_and_counts_as_an_outage()
    {
        var anna = (await Connect("anna")).Documents;
        // Determined before the disk is full, so that the last line can show that the end of the
        // outage has moved.
        var outageEnd = await _database.Run(Heartbeat.DetermineOutageEnd);
        await _database.Run(static session => session.Execute("CREATE FUNCTION fill() RETURNS trigger LANGUAGE plpgsql AS 'BEGIN RAISE disk_full; END'"));
        // The trigger makes each insert into the documents fail with PostgreSQL's own error for a
        // full disk, which then has to travel through the server to the client.
        await _database.Run(static session => session.Execute("CREATE TRIGGER fill BEFORE INSERT ON documents EXECUTE FUNCTION fill()"));
        using var log = new ErrorLog();
        Assert.Equal(CloudError.Unavailable, await Refusal(anna.Set(CloudPath.Of("match_queue", "anna"), new { room_code = "" })));
        await log.WaitFor("out of disk space", Stop);
        await Wait.Until(() => _database.Run(Heartbeat.DetermineOutageEnd).Result > outageEnd, Stop);
    }

    /// <summary>Rebuilding an index takes such a lock. Turns must not run out in the meantime.</summary>
    [Theory]
    [InlineData("documents")]
    [InlineData("cards")]
    public async Task Heartbeats_fail_while_no_moves_or_wins_can_be_stored(string table)
    {
        await using var connection = new NpgsqlConnection(_connectionString);
        await connection.OpenAsync(Stop);
        await using var transaction = await connection.BeginTransactionAsync(Stop);
        // SHARE mode lets others read the table but not write to it, so a heartbeat that only read
        // it would wrongly succeed. The lock is held until the transaction is disposed of at the
        // end of the test.
        await using var command = new NpgsqlCommand($"LOCK TABLE {table} IN SHARE MODE", connection, transaction);
        await command.ExecuteNonQueryAsync(Stop);
        Assert.Equal(CloudError.Unavailable, await Refusal(_database.Run(Heartbeat.Beat)));
    }

    [Fact]
    public async Task A_forbidden_write_is_rejected_without_taking_the_lock()
    {
        var anna = await Connect("anna");
        await anna.Documents.Set(Saves.Child("anna"), new { });
        // Bo connects before the lock is taken, so that only his write is tested while it's held.
        var bo = await Connect("bo");
        // The lock is held here, so a permission check after taking the lock would have to wait.
        await _database.Run(
            _ =>
            {
                Assert.Equal(CloudError.PermissionDenied, Refusal(bo.Documents.Set(Saves.Child("anna"), new { })).Result);
                return true;
            },
            CloudLocks.Of([Saves.Child("anna")]));
    }

    [Fact]
    public async Task Many_requests_waiting_for_one_lock_do_not_block_requests_for_another()
    {
        using var mayFinish = new ManualResetEventSlim();
        // The first request holds the lock until the event is set, and the other 39 queue up
        // behind it. If each of them kept a connection while waiting, none might be left for the
        // other lock.
        var crowd = Enumerable.Range(0, 40).Select(_ => _database.Run(_ => mayFinish.Wait(Timeout), ["one"])).ToList();
        var other = _database.Run(static _ => true, ["other"]);
        // Half the time limit is less than the crowd waits for the event, so the other request
        // can't finish merely because the crowd gave up.
        var first = await Task.WhenAny(other, Task.Delay(Timeout / 2, Stop));
        // The crowd is released before the result is checked, so no request is left waiting if the
        // check fails.
        mayFinish.Set();
        await Task.WhenAll(crowd);
        Assert.Same(other, first);
    }

    [Fact]
    public async Task The_locks_of_a_frozen_server_are_released()
    {
        using var frozen = new PostgresDatabase(_connectionString);
        var isLocked = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        using var thaw = new ManualResetEventSlim();
        // Blocks in the middle of its work while it holds the lock of the queue, like a server
        // that has stopped responding.
        var frozenWork = frozen.Run(
            _ =>
            {
                isLocked.TrySetResult();
                return thaw.Wait(TimeSpan.FromSeconds(60));
            },
            [CloudLocks.Queue]);
        await isLocked.Task;
        var waitingWork = _database.Run(static _ => true, [CloudLocks.Queue]);
        // The frozen work may block for up to 60 seconds. Getting the lock within 20 shows that it
        // was taken away rather than given back.
        Assert.Same(waitingWork, await Task.WhenAny(waitingWork, Task.Delay(TimeSpan.FromSeconds(20), Stop)));
        Assert.True(await waitingWork);
        thaw.Set();
        // The frozen work does run to its end after the thaw, but it has lost its lock by then, so
        // it must be reported as failed.
        Assert.Equal(CloudError.Unavailable, await Refusal(frozenWork));
    }

    [Fact]
    public async Task A_match_survives_a_server_failure_and_a_database_restart()
    {
        OnlinePlayer[] players = [await AddPlayer("Ada", 100), await AddPlayer("Bo", 100)];
        await Task.WhenAll(players.Select(static player => player.Enter()));
        var match = await players[0].WaitForMatch().WaitAsync(Timeout, Stop);
        await Task.WhenAll(players.Select(player => player.Play(match)));
        // This is the server that Open picks first for names of even length such as "Bo", so such
        // a player has to go on through the other one.
        await _servers[0].DisposeAsync();
        // Counted after the server is gone, so any increase shows that moves still get through.
        // The match may also end before another action arrives, which is why finished results
        // count as well.
        var received = players.Sum(static player => player.Received);
        await Wait.Until(() => players.Sum(static player => player.Received) > received || players.All(static player => player.Result.IsCompleted), Stop);
        TestPostgres.Restart();
        var results = await Task.WhenAll(players.Select(static player => player.Result)).WaitAsync(Timeout, Stop);
        // Both boards were played from the received actions alone. If one had been lost or
        // repeated during the failures, they could disagree with the winner that the cloud
        // reports.
        Assert.Equal(results[0].Winner, players[0].Board!.Winner);
        Assert.Equal(results[0].Winner, players[1].Board!.Winner);
    }
}
