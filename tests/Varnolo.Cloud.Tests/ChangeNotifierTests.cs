using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

public sealed class ChangeNotifierTests
{
    [Fact]
    public async Task Early_listeners_are_notified_even_if_a_later_one_saw_the_change()
    {
        using var file = new CloudDatabase(null);
        var database = new LateDatabase(file);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        await database.Run(static session => session.Execute("INSERT INTO players (id, account) VALUES ('Ada', 'ada')"));
        var told = new List<string>();
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new Games(told), limits);
        var place = CloudPath.Of("user_sessions", "Ada", "sessions");

        Assert.Empty(await changeNotifier.Listen("early", 1, "ada", place, isCollection: true));
        await database.Run(session =>
        {
            new DocumentTable(session).Write(new(WriteKind.Set, place.Child("first"), new Dictionary<string, object?>()));
            return true;
        });
        Assert.Single(await changeNotifier.Listen("late", 1, "ada", place, isCollection: true));
        database.Report();

        Assert.Contains("early", told);
    }

    [Fact]
    public async Task A_change_is_read_only_once_for_all_listeners()
    {
        using var file = new CloudDatabase(null);
        var database = new LateDatabase(file);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00'), ('bo', x'00')"));
        var told = new List<string>();
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new Games(told), limits);
        var card = CloudPath.Of("user_saves", "ada");
        for (var i = 0; i < 100; i++) await changeNotifier.Listen($"line {i / 50}", i, "bo", card, isCollection: false);
        Assert.Equal(
            CloudError.FailedPrecondition,
            (await Assert.ThrowsAsync<CloudException>(() => changeNotifier.Listen("line 3", 0, "bo", card, isCollection: false))).Code);

        await database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(card, new Dictionary<string, object?>()));
            return true;
        });
        var before = database.Questions;
        database.Report();
        await Soon.Holds(() => told.Count == 100, TestContext.Current.CancellationToken);
        Assert.Equal(1, database.Questions - before);

        // Players who were sent too much get no more updates about others until they reconnect.
        var isOver = false;
        await changeNotifier.Listen("line 5", 0, "ada", CloudPath.Of("user_saves", "bo"), isCollection: false, () => isOver = true);
        for (var i = 0; i < 5; i++) limits.CountSent("ada", 1_000_000).Dispose();
        database.Report(new DocumentChange("user_saves/bo", 9, "{}"));
        Assert.True(isOver);

        // No player has such a long ID, and every path that is listened to is compared again and again.
        Assert.Equal(
            CloudError.InvalidArgument,
            await CloudTests.Refusal(changeNotifier.Listen("line 4", 0, "cy", CloudPath.Of("user_saves", new string('x', 900)), isCollection: false)));
        // Disconnecting makes room for others.
        changeNotifier.EndAll("line 0");
        await changeNotifier.Listen("line 3", 0, "bo", card, isCollection: false);
    }

    [Fact]
    public async Task Documents_deleted_long_ago_are_forgotten()
    {
        using var file = new CloudDatabase(null);
        var database = new LateDatabase(file);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new Games([]), limits);
        await changeNotifier.Listen("line", 1, "ada", CloudPath.Of("user_sessions", "ada", "sessions"), isCollection: true);
        var paths = Enumerable.Range(1, 5000).Select(Tell).ToList();
        GC.Collect();
        Assert.InRange(paths.Count(static path => path.IsAlive), 1, 2100);
        GC.KeepAlive(changeNotifier);

        WeakReference Tell(int version)
        {
            var path = $"user_sessions/ada/sessions/{version}";
            database.Report(new DocumentChange(path, version, "{}"));
            return new(path);
        }
    }

    [Fact]
    public async Task Listeners_who_do_not_read_their_updates_are_disconnected()
    {
        using var file = new CloudDatabase(null);
        var database = new LateDatabase(file);
        await database.Run(static session => session.Execute("INSERT INTO accounts (id, secret) VALUES ('ada', x'00')"));
        var limits = new Limits();
        var changeNotifier = new ChangeNotifier(database, new Games([]) { Taken = new TaskCompletionSource().Task }, limits);
        var isOver = false;
        await changeNotifier.Listen("line", 1, "ada", CloudPath.Of("user_saves", "ada"), isCollection: false, () => isOver = true);
        var ends = new List<bool>();
        for (var version = 1; version <= 3; version++)
        {
            database.Report(new DocumentChange("user_saves/ada", version, $"\"{new string('x', 700_000)}\""));
            ends.Add(isOver);
        }
        Assert.Equal([false, false, true], ends);
    }

    /// <summary>Reports changes only when the test asks for it.</summary>
    private sealed class LateDatabase(CloudDatabase file) : ICloudDatabase
    {
        private readonly List<DocumentChange> _changes = [];

        public event Action<IReadOnlyList<DocumentChange>>? OnChange;

        public int Questions { get; private set; }

        public Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null) => file.Run(session =>
        {
            Questions++;
            var result = work(session);
            _changes.AddRange(session.Changes);
            return result;
        });

        public void Report() => OnChange?.Invoke(_changes);

        public void Report(DocumentChange change) => OnChange?.Invoke([change]);
    }

    /// <summary>Records which connections are sent something.</summary>
    private sealed class Games(List<string> told) : IHubContext<CloudHub>, IHubClients, ISingleClientProxy
    {
        public Task Taken { get; init; } = Task.CompletedTask;

        public IHubClients Clients => this;
        public IGroupManager Groups => throw new NotSupportedException();
        public IClientProxy All => this;

        public ISingleClientProxy Client(string connectionId)
        {
            told.Add(connectionId);
            return this;
        }

        IClientProxy IHubClients<IClientProxy>.Client(string connectionId) => Client(connectionId);
        IClientProxy IHubClients<IClientProxy>.AllExcept(IReadOnlyList<string> excludedConnectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.Clients(IReadOnlyList<string> connectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.Group(string groupName) => this;
        IClientProxy IHubClients<IClientProxy>.Groups(IReadOnlyList<string> groupNames) => this;
        IClientProxy IHubClients<IClientProxy>.GroupExcept(string groupName, IReadOnlyList<string> excludedConnectionIds) => this;
        IClientProxy IHubClients<IClientProxy>.User(string userId) => this;
        IClientProxy IHubClients<IClientProxy>.Users(IReadOnlyList<string> userIds) => this;

        public Task SendCoreAsync(string method, object?[] args, CancellationToken cancellationToken = default) => Taken;
        public Task<T> InvokeCoreAsync<T>(string method, object?[] args, CancellationToken cancellationToken) => throw new NotSupportedException();
    }
}
