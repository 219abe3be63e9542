/*
 * Opens two database objects on one store, a SQLite file or a PostgreSQL database, and lets both
 * do the same work at once to see whether their transactions get in each other's way. Each test
 * calls Open first, because it fills _processes and adds the accounts Ada and Bo. SlowDialect then
 * stretches the gap between reading and writing. The matchmaking test sends its writes through
 * WriteAtOnce, Ada's by process 0 and Bo's by process 1, and reads the outcome with Query. The
 * tests about locks call Run directly and hold one transaction open while the other tries.
 */
using System.Data.Common;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

/// <summary>Tests two processes that do the same thing at the same time, each with a pause between reading and writing.</summary>
[Collection(TestPostgres.Name)]
public sealed class RaceTests : IDisposable
{
    /// <summary>Waits before each statement that changes data.</summary>
    private sealed class SlowDialect(SqlDialect dialect) : SqlDialect
    {
        /// <summary>
        /// Members other than Prepare pass straight to the wrapped dialect, so the SQL stays what
        /// it would be without the delay.
        /// </summary>
        public override string NextVersion => dialect.NextVersion;
        public override string TryLock => dialect.TryLock;

        public override DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments)
        {
            // The test is exact and case-sensitive, so a statement that merely begins with a space
            // or with WITH is delayed, too. The sleep comes after earlier reads of the same
            // transaction, which gives the other process 30 ms to act on the same state.
            if (!sql.StartsWith("SELECT", StringComparison.Ordinal)) Thread.Sleep(30);
            return dialect.Prepare(connection, sql, arguments);
        }

        public override string WritePlace(IEnumerable<string> names) => dialect.WritePlace(names);
        public override string GetJson(string placeArgument) => dialect.GetJson(placeArgument);
        public override string GetNumber(string placeArgument) => dialect.GetNumber(placeArgument);
        public override string GetText(string placeArgument) => dialect.GetText(placeArgument);
        public override string IsAmong(string column, string list) => dialect.IsAmong(column, list);
        public override object WriteList(IEnumerable<string> texts) => dialect.WriteList(texts);
        public override string GetOrder(string placeArgument) => dialect.GetOrder(placeArgument);
    }

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Empty until Open has run, so Dispose also works for a test that was skipped before it had a
    /// database.
    /// </summary>
    private ICloudDatabase[] _processes = [];

    public void Dispose()
    {
        // The databases are closed before the folder goes, since Windows does not delete a file
        // that is still open.
        foreach (var process in _processes) ((IDisposable)process).Dispose();
        TestFolder.Delete(_folder);
    }

    private async Task Open(bool isPostgres)
    {
        var database = isPostgres ? TestPostgres.Create() : null;
        // Skipping throws, so nothing below runs with a null connection string.
        Assert.SkipWhen(isPostgres && database == null, "PostgreSQL is not installed");
        // Each element gets a database object and a dialect of its own; what they share is the
        // connection string or the file.
        _processes = [.. Enumerable.Range(0, 2).Select(_ => isPostgres
            ? (ICloudDatabase)new PostgresDatabase(database!, new SlowDialect(new PostgresDialect()))
            : new CloudDatabase(Path.Combine(_folder, "cloud.db"), dialect: new SlowDialect(new SqliteDialect())))];
        // $2 is used twice: Ada and Bo get the same one-byte secret. One process inserts both
        // rows, and the other finds them in the shared store.
        await _processes[0].Run(session => session.Execute("INSERT INTO accounts (id, secret) VALUES ($0, $2), ($1, $2)", "Ada", "Bo", new byte[1]));
    }

    private Task<bool>[] WriteAtOnce(Func<string, DocumentWrite> createWrite) =>
    [
        .. ((string[])["Ada", "Bo"]).Select(async (player, i) =>
        {
            // Created once, before the first try, so a repeated try sends the same write.
            var write = createWrite(player);
            var isWritten = false;
            try
            {
                // The transaction takes the locks that belong to the written path. A
                // FailedPrecondition that arrives here means that the write lost, and the player's
                // result stays false; other errors fail the test.
                await Wait.UntilSuccessful(async () =>
                    isWritten = await _processes[i].Run(session => new Access(session, player).TryWrite([], [write]), CloudLocks.Of([write.Path])));
            }
            catch (CloudException exception) when (exception.Code == CloudError.FailedPrecondition) { }
            return isWritten;
        }),
    ];

    private Task<T> Query<T>(Func<DocumentTable, T> query) => _processes[0].Run(session => query(new(session)));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Two_players_can_search_arrive_and_leave_at_the_same_time(bool isPostgres)
    {
        await Open(isPostgres);
        await Task.WhenAll(WriteAtOnce(static player => DocumentWrite.Set(CloudPath.Of("match_queue", player), new { room_code = "" })));
        // A player without a match yields null. Two players in match m1 give the list [m1]; if
        // only one of them has it, the list is [m1, null], and if none has, [null]. Only the first
        // passes the pattern below.
        var ids = await Query(static documents => ((string[])["Ada", "Bo"])
            .Select(player => documents.Read(CloudPath.Of("player_matches", player)).TryGet<string>("Match.id", out var id) ? id : null)
            .Distinct()
            .ToList());
        Assert.True(ids is [not null], "The players were not matched");
        var match = await Query(documents => documents.Read(DuelDocument.GetPath(ids[0]!)));
        var terms = DuelDocument.ReadTerms(match);

        await Task.WhenAll(WriteAtOnce(player => DuelDocument.CreatePresenceWrite(terms, player)));
        match = await Query(documents => documents.Read(match.Path));
        // Both marks must be there, so a write that replaced the other player's mark would show up
        // here.
        Assert.All(terms.Players, player => Assert.True(DuelDocument.IsPresent(match, terms, player)));

        // Both leave at the same time, but only the first one is recorded.
        await Task.WhenAll(WriteAtOnce(player =>
            DuelDocument.CreateActionWrite(terms.MatchId, player, 0, new() { Kind = DuelActionKind.Left, Player = player })));
        var record = await Query(documents => documents.Find(new(DuelDocument.GetRecordPath(terms.MatchId))));
        // Either player may have been first, so only the number of records and the id are checked.
        Assert.Equal("000", Assert.Single(record).Id);
    }

    /// <summary>If the second claim waited, players searching for a match would have to wait too, and eventually everybody else.</summary>
    [Fact]
    public async Task Claiming_a_player_id_fails_immediately_while_another_player_claims_it()
    {
        await Open(isPostgres: true);
        var isWritten = new TaskCompletionSource();
        using var mayFinish = new ManualResetEventSlim();
        var first = _processes[0].Run(session =>
        {
            new Access(session, "Ada").Players.ActAs("Cy");
            isWritten.TrySetResult();
            // Wait returns false after 30 seconds. If the second claim were blocked by this
            // transaction, mayFinish would be set too late and first would yield false.
            return mayFinish.Wait(TimeSpan.FromSeconds(30));
        });
        await isWritten.Task;
        var failure = await Assert.ThrowsAsync<CloudException>(() => _processes[1].Run(static session =>
        {
            new Access(session, "Bo").Players.ActAs("Cy");
            return true;
        }));
        // Set before first is awaited, else the test would sit out the 30 seconds.
        mayFinish.Set();
        Assert.True(await first, "The second process waited for the first one");
        Assert.Equal(CloudError.Unavailable, failure.Code);
    }

    [Fact]
    public async Task A_transaction_blocked_by_another_one_fails_after_a_short_wait()
    {
        await Open(isPostgres: true);
        var isWritten = new TaskCompletionSource();
        using var mayFinish = new ManualResetEventSlim();
        var first = Touch(0, () =>
        {
            isWritten.SetResult();
            return mayFinish.Wait(TimeSpan.FromSeconds(30));
        });
        await isWritten.Task;
        // Unlike the claim above, this one may wait for a while, but it must give up before the 30
        // seconds of the first transaction are over.
        var failure = await Assert.ThrowsAsync<CloudException>(() => Touch(1, static () => true));
        mayFinish.Set();
        Assert.True(await first, "The second process waited for the first one");
        Assert.Equal(CloudError.Unavailable, failure.Code);

        Task<bool> Touch(int process, Func<bool> then) => _processes[process].Run(session =>
        {
            // Writes back the same values, which still locks the rows until the transaction ends,
            // so the second call runs into the first.
            session.Execute("UPDATE accounts SET secret = secret");
            return then();
        });
    }

    [Fact]
    public async Task A_transaction_gets_its_timestamp_only_after_waiting_for_its_lock()
    {
        await Open(isPostgres: true);
        var hasBegun = new TaskCompletionSource();
        // The lock is held for 300 ms and the returned time is taken just before it is released. A
        // timestamp taken when the second transaction began would be up to 300 ms too early.
        var first = _processes[0].Run(_ =>
        {
            hasBegun.SetResult();
            Thread.Sleep(300);
            return DateTime.UtcNow;
        }, [CloudLocks.Queue]);
        await hasBegun.Task;
        var second = await _processes[1].Run(static session => session.Now.ToDateTime(), [CloudLocks.Queue]);
        Assert.True(second >= await first, "The timestamp is from before the lock was released");
    }
}
