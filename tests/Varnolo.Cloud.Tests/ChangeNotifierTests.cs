/*
 * Checks who is told about document changes, how often the database is read for it, and when a
 * listener is refused or disconnected. LateDatabase runs the work on a real CloudDatabase but
 * holds back the changes until a test calls Report, which lets the tests place other steps between
 * a write and its report. FakeHub stands in for SignalR and records the connection IDs that the
 * notifier looks up. The tests insert accounts, add listeners with Listen, write or report
 * changes, and then check the recorded IDs, the query count or the disconnect callback.
 */
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

public sealed class ChangeNotifierTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_new_listener_does_not_make_existing_ones_miss_a_change(bool disconnects)
    {
        using var innerDatabase = new CloudDatabase(null);
        var database = new LateDatabase(innerDatabase);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        // The path below contains the player ID "Ada", while the listeners use the account "ada".
        // This row connects the two.
        await database.Run(static session => session.Execute("INSERT INTO players (id, account) VALUES ('Ada', 'ada')"));
        var notified = new List<string>();
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new FakeHub(notified), limits, new(limits));
        var sessions = CloudPath.Of("user_sessions", "Ada", "sessions");

        Assert.Empty(await changeNotifier.Listen("early", 1, "ada", sessions, isCollection: true));
        // Nobody is told about this write yet, because LateDatabase keeps the change until Report.
        await database.Run(session =>
        {
            new DocumentTable(session).Write(new(WriteKind.Set, sessions.Child("first"), new Dictionary<string, object?>()));
            return true;
        });
        // The second game may disconnect before its documents have been read.
        using var mayRead = new ManualResetEventSlim();
        // Keeps the database busy, so that the documents for "late" can't be read yet. If the wait
        // times out, it returns false and the assertion below fails instead of the test hanging.
        var earlierWork = database.Run(_ => mayRead.Wait(TimeSpan.FromSeconds(30)));
        var listening = changeNotifier.Listen("late", 1, "ada", sessions, isCollection: true);
        if (disconnects) changeNotifier.EndAll("late");
        mayRead.Set();
        Assert.True(await earlierWork);
        // The new listener already gets the document as part of its first read, even if it has
        // disconnected.
        Assert.Single(await listening);
        // The first report comes after "late" has read the new version. That read must not make
        // the change look old to "early".
        database.Report();

        Assert.Contains("early", notified);
    }

    [Fact]
    public async Task Each_change_is_read_once_for_all_listeners_of_an_account()
    {
        using var innerDatabase = new CloudDatabase(null);
        var database = new LateDatabase(innerDatabase);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00'), ('bo', x'00')"));
        var notified = new List<string>();
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new FakeHub(notified), limits, new(limits));
        var save = CloudPath.Of("user_saves", "ada");
        // Makes 50 listeners on "connection 0" and 50 on "connection 1". The next one is refused
        // although it uses a new connection, so the limit of 100 counts per account.
        for (var i = 0; i < 100; i++) await changeNotifier.Listen($"connection {i / 50}", i, "bo", save, isCollection: false);
        Assert.Equal(
            CloudError.FailedPrecondition,
            (await Assert.ThrowsAsync<CloudException>(() => changeNotifier.Listen("connection 3", 0, "bo", save, isCollection: false))).Code);

        await database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(save, new Dictionary<string, object?>()));
            return true;
        });
        // Taken after the write, which also counts as a query.
        var queriesBefore = database.QueryCount;
        database.Report();
        // Notifications arrive some time after Report returns, so the test waits for all 100
        // before it compares the query count.
        await Wait.Until(() => notified.Count == 100, TestContext.Current.CancellationToken);
        Assert.Equal(1, database.QueryCount - queriesBefore);

        // If a player has been sent too much data, the next change to a document that they listen to disconnects them.
        var isDisconnected = false;
        await changeNotifier.Listen("connection 5", 0, "ada", CloudPath.Of("user_saves", "bo"), isCollection: false, () => isDisconnected = true);
        // Adds up to 5,000,000 for the account. Disposing the result right away doesn't take the
        // amount back, as the disconnection below shows.
        for (var i = 0; i < 5; i++) limits.CountSent("ada", 1_000_000).Dispose();
        database.Report(new DocumentChange("user_saves/bo", 9, "{}"));
        Assert.True(isDisconnected);

        // Overlong IDs are rejected, because all paths with listeners are compared every two seconds.
        Assert.Equal(
            CloudError.InvalidArgument,
            await CloudTests.Refusal(changeNotifier.Listen("connection 4", 0, "cy", CloudPath.Of("user_saves", new string('x', 900)), isCollection: false)));
        // Disconnecting removes a connection's listeners, so the player can add new ones.
        changeNotifier.EndAll("connection 0");
        // Fits again, because ending "connection 0" has removed 50 of the 100 listeners.
        await changeNotifier.Listen("connection 3", 0, "bo", save, isCollection: false);
    }

    [Fact]
    public async Task Only_the_latest_document_changes_are_kept_in_memory()
    {
        using var innerDatabase = new CloudDatabase(null);
        var database = new LateDatabase(innerDatabase);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new FakeHub([]), limits, new(limits));
        await changeNotifier.Listen("connection", 1, "ada", CloudPath.Of("user_sessions", "ada", "sessions"), isCollection: true);
        // Each path is a new string that is tracked by a weak reference, so those still alive
        // after the collection are the ones that the notifier holds on to.
        var paths = Enumerable.Range(1, 5000).Select(ReportChange).ToList();
        GC.Collect();
        // The lower limit shows that recent changes are kept at all; without it, a notifier that
        // ignored them would pass.
        Assert.InRange(paths.Count(static path => path.IsAlive), 1, 2100);
        // Without this, the notifier could be collected together with its changes before they are
        // counted.
        GC.KeepAlive(changeNotifier);

        // Creates the string in a method of its own, so that no local variable of the test keeps
        // it alive.
        WeakReference ReportChange(int version)
        {
            var path = $"user_sessions/ada/sessions/{version}";
            database.Report(new DocumentChange(path, version, "{}"));
            return new(path);
        }
    }

    [Fact]
    public async Task Listeners_that_do_not_read_their_updates_are_disconnected()
    {
        using var innerDatabase = new CloudDatabase(null);
        var database = new LateDatabase(innerDatabase);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        var limits = new Limits();
        // The task never completes, so each update stays undelivered.
        var changeNotifier = new ChangeNotifier(database, new FakeHub([]) { Delivery = new TaskCompletionSource().Task }, limits, new(limits));
        var isDisconnected = false;
        await changeNotifier.Listen("connection", 1, "ada", CloudPath.Of("user_saves", "ada"), isCollection: false, () => isDisconnected = true);
        var disconnections = new List<bool>();
        for (var version = 1; version <= 3; version++)
        {
            // Each document has 700,002 characters with its quotes. Two of them, about 1.4
            // million, may wait for delivery; the third brings the total to about 2.1 million and
            // ends the connection.
            database.Report(new DocumentChange("user_saves/ada", version, $"\"{new string('x', 700_000)}\""));
            disconnections.Add(isDisconnected);
        }
        Assert.Equal([false, false, true], disconnections);
    }

    /// <summary>Reports changes only when the test asks for it.</summary>
    private sealed class LateDatabase(CloudDatabase innerDatabase) : ICloudDatabase
    {
        private readonly List<DocumentChange> _changes = [];

        public event Action<IReadOnlyList<DocumentChange>>? OnChange;

        public int QueryCount { get; private set; }

        /// <summary>
        /// Counts calls of Run, not SQL statements, including those made by the tests. The changes
        /// are collected inside the session once the work has returned, so work that throws adds
        /// none.
        /// </summary>
        public Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null) => innerDatabase.Run(session =>
        {
            QueryCount++;
            var result = work(session);
            _changes.AddRange(session.Changes);
            return result;
        });

        /// <summary>
        /// The list isn't cleared, so a second call would report the earlier changes again.
        /// </summary>
        public void Report() => OnChange?.Invoke(_changes);

        /// <summary>
        /// Passes the change on without storing it, so this class doesn't keep its path alive in
        /// the memory test.
        /// </summary>
        public void Report(DocumentChange change) => OnChange?.Invoke([change]);
    }

    /// <summary>Records which connections are notified.</summary>
    private sealed class FakeHub(List<string> notified) : IHubContext<CloudHub>, IHubClients, ISingleClientProxy
    {
        public Task Delivery { get; init; } = Task.CompletedTask;

        /// <summary>
        /// One object plays the hub, its clients and the proxy, so a lookup through Clients ends up
        /// in Client below.
        /// </summary>
        public IHubClients Clients => this;
        public IGroupManager Groups => throw new NotSupportedException();
        public IClientProxy All => this;

        public ISingleClientProxy Client(string connectionId)
        {
            // Recorded at the lookup, before anything is sent, so an ID appears even if its
            // delivery never completes.
            notified.Add(connectionId);
            return this;
        }

        /// <summary>
        /// Forwards to the public method, so the ID is recorded through either interface. The group
        /// and user lookups below record nothing.
        /// </summary>
        IClientProxy IHubClients<IClientProxy>.Client(string connectionId) => Client(connectionId);
        IClientProxy IHubClients<IClientProxy>.AllExcept(IReadOnlyList<string> excludedConnectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.Clients(IReadOnlyList<string> connectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.Group(string groupName) => this;
        IClientProxy IHubClients<IClientProxy>.Groups(IReadOnlyList<string> groupNames) => this;
        IClientProxy IHubClients<IClientProxy>.GroupExcept(string groupName, IReadOnlyList<string> excludedConnectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.User(string userId) => this;
        IClientProxy IHubClients<IClientProxy>.Users(IReadOnlyList<string> userIds) => this;

        public Task SendCoreAsync(string method, object?[] args, CancellationToken cancellationToken = default) => Delivery;
        public Task<T> InvokeCoreAsync<T>(string method, object?[] args, CancellationToken cancellationToken) => throw new NotSupportedException();
    }
}
