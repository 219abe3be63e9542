/*
 * Starts the game's online services in a headless host and checks player IDs, the gateway,
 * connectivity, error handling, document access, room creation and the parsing of time server
 * replies. A Run stands for one start of the game. Its files live in the test's temporary folder,
 * so several Runs in sequence act as restarts that share saves, preferences and cloud data, and
 * deleting files in between acts as data loss. Tests go offline through CloudConditions, either
 * while a Run is created or later on.
 */
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Tests.Tracking;
using Varnolo.Tracking;

namespace Varnolo.Tests.Online;

public sealed class OnlineTests : IDisposable
{
    /// <summary>One run of the game, reduced to its online services.</summary>
    private sealed class Run : IDisposable
    {
        private readonly HeadlessHost _host;
        private readonly ServiceRegistry _registry = new();

        /// <summary>
        /// Registers the services inside the host and resolves their dependencies last, when all of
        /// them are present. The conditions are applied after that, because CloudConditions comes
        /// from the registry, but before the test makes its first request.
        /// </summary>
        public Run(string folder, Action<CloudConditions>? setConditions = null)
        {
            _host = new(dataFolder: folder);
            _host.Run(() =>
            {
                CoreServices.RegisterGlobal(_registry);
                // The registry, the crash reporter and the event log share this one consent
                // object.
                var consent = new UserConsent(_host.Stage.Prefs);
                _registry.RegisterService<IUserConsent>(consent);
                _registry.RegisterService<ICrashReporter>(new CrashReporter(null, consent));
                _registry.RegisterService(new EventLog(null, consent));
                _registry.RegisterService<IFirebaseAnalyticsProvider>(new FirebaseAnalyticsProvider());
                _registry.RegisterService<ITrackingManager>(new RecordedTracking());
                _registry.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
                OnlineServices.RegisterGlobal(_registry);
                _registry.ResolveServiceDependencies(null);
                return Task.CompletedTask;
            });
            setConditions?.Invoke(Get<CloudConditions>());
        }

        public T Get<T>() where T : class => _registry.GetService<T>()!;

        /// <summary>
        /// The host's Run takes work without a result, so the value leaves through a captured
        /// variable. This relies on Run returning after the work has completed.
        /// </summary>
        public T Await<T>(Func<Task<T>> work)
        {
            var result = default(T);
            _host.Run(async () => result = await work());
            return result!;
        }

        public void Do(Func<Task> work) => _host.Run(work);

        /// <summary>
        /// Each read runs Initialize on the host, so it can do real work and wait for the cloud.
        /// Conditions that should affect the ID must be set before the first read.
        /// </summary>
        public string PlayerId => Await(Get<IPlayerIdProvider>().Initialize);

        /// <summary>
        /// A test may open the next Run on the same folder right away, so the services are disposed
        /// here along with the host.
        /// </summary>
        public void Dispose()
        {
            _host.Dispose();
            foreach (var service in _registry.AllServices.OfType<IDisposable>()) service.Dispose();
        }
    }

    /// <summary>
    /// A service whose connection attempts succeed or fail as the test decides through Works, and
    /// which counts them. The test leaves IsOnline alone, and the ID must equal the name under
    /// which the service is registered.
    /// </summary>
    private sealed class FlakyService : IOnlineService
    {
        public string ServiceId => "Flaky";
        public bool IsOnline { get; set; }
        public bool Works { get; set; }
        public int Attempts { get; private set; }

        public Task<bool> TryConnect()
        {
            Attempts++;
            return Task.FromResult(Works);
        }
    }

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public void Dispose() => TestFolder.Delete(_folder);

    /// <summary>
    /// Property names of the anonymous object become the JSON keys, so callers control exactly
    /// where in the save an ID appears.
    /// </summary>
    private void WriteSave(string file, object content) => File.WriteAllText(Path.Combine(_folder, file), JsonConvert.SerializeObject(content));

    [Fact]
    public void Players_keep_their_id_offline_and_after_losing_their_saves()
    {
        string cloudId;
        using (var first = new Run(_folder))
        {
            // Sign in explicitly: reading the ID only waits two seconds for the cloud, which may be too short on a busy machine.
            first.Do(first.Get<AuthenticationSignInService>().Initialize);
            cloudId = first.PlayerId;
            first.Do(first.Get<IFirebaseAuthInitializer>().Initialize);
            Assert.Equal(cloudId, first.Get<IFirebaseAuthInitializer>().FirebaseUserId);
            Assert.Equal(cloudId, first.Get<AuthenticationSignInService>().PlayerId);
        }
        // Without a connection the ID can't be fetched, so this shows that the first run left it
        // on the machine.
        using (var offline = new Run(_folder, static conditions => conditions.IsOffline = true)) Assert.Equal(cloudId, offline.PlayerId);

        // An older save belongs to the player whose ID it has at the top level. IDs in nested objects don't count.
        WriteSave("gamestate.json", new { playerProfile = new { playerId = "somebody else" }, playerId = "../x" });
        // The main save offers "somebody else" in a nested object and "../x" at the top level.
        // Neither is accepted, so the ID has to come from this backup.
        WriteSave("gamestate.json.bak", new { playerId = "offline_old-1_5" });
        using (var withOlderSave = new Run(_folder)) Assert.Equal("offline_old-1_5", withOlderSave.PlayerId);

        // Even without the saves, the player keeps this ID and finds their data in the cloud.
        foreach (var save in Directory.GetFiles(_folder, "gamestate.json*")) File.Delete(save);
        using (var withoutSaves = new Run(_folder)) Assert.Equal("offline_old-1_5", withoutSaves.PlayerId);
    }

    /// <summary>
    /// Follows one machine through three runs. The first is offline and makes up an ID, the second
    /// is online and drops that ID, and the third checks that the returning mark was kept.
    /// </summary>
    [Fact]
    public void An_offline_id_is_replaced_if_nothing_was_saved_under_it()
    {
        string offlineId;
        using (var first = new Run(_folder, static conditions => conditions.IsOffline = true))
        {
            offlineId = first.PlayerId;
            // Describes newly made IDs: 28 lowercase hex digits, an underscore and a decimal
            // number. IDs read from saves may look different, as "offline_old-1_5" in the test
            // above does.
            Assert.Matches("^offline_[0-9a-f]{28}_[0-9]+$", offlineId);
            Assert.True(first.Get<NewPlayer>().IsNewUser);
        }
        using (var second = new Run(_folder))
        {
            // Nothing was saved under the offline ID, so the cloud's ID may replace it.
            Assert.NotEqual(offlineId, second.PlayerId);
            // Having started before doesn't make the player a returning one. That takes the
            // explicit call below, which has to survive until the third run.
            Assert.True(second.Get<NewPlayer>().IsNewUser);
            second.Get<NewPlayer>().MarkUserAsReturning();
        }
        using (var third = new Run(_folder)) Assert.False(third.Get<NewPlayer>().IsNewUser);
    }

    /// <summary>
    /// Covers an offline ID that already has a local save. With a cloud save under the account, the
    /// account's ID wins, either in the same run (true, true) or at the next start (false, true).
    /// Without one (true, false), the offline ID is confirmed and kept.
    /// </summary>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, true)]
    [InlineData(true, false)]
    public void An_offline_player_adopts_the_id_saved_under_their_account(bool reconnectsInSameRun, bool hasSave)
    {
        string savedId, offlineId;
        using (var otherMachine = new Run(_folder))
        {
            otherMachine.Do(otherMachine.Get<AuthenticationSignInService>().Initialize);
            savedId = otherMachine.PlayerId;
            otherMachine.Do(otherMachine.Get<IFirestoreProvider>().Initialize);
            var save = new Dictionary<string, object?> { ["LastUpdated"] = Timestamp.From(DateTime.UtcNow) };
            // When hasSave is false, the account exists but has no document in user_saves. That
            // difference alone decides which ID survives.
            if (hasSave) Assert.True(otherMachine.Await(() => otherMachine.Get<IFirestoreProvider>().SaveDataBatchAsync("user_saves", savedId, save)));
        }
        // This machine has the player's account, but no saves or preferences.
        foreach (var prefs in Directory.GetFiles(_folder, "preferences*")) File.Delete(prefs);
        using (var run = new Run(_folder, static conditions => conditions.IsOffline = true))
        {
            offlineId = run.PlayerId;
            // This save ties the offline ID to existing data. In the test above there was no such
            // save, and the ID was replaced.
            WriteSave("gamestate.json", new { playerId = offlineId });
            // While offline it can't be known whether the account has a save, so the answer is
            // neither Confirmed nor Replaced.
            Assert.Equal(IdStatus.Unknown, run.Await(() => run.Get<PlayerIdentity>().ConfirmOrReplace(offlineId)));
            // If the run stays offline, the decision is left to the next Run, which starts with a
            // connection.
            run.Get<CloudConditions>().IsOffline = !reconnectsInSameRun;
            if (reconnectsInSameRun)
            {
                run.Do(() => run.Get<ICloud>().Account.SignInAnonymously());
                Assert.Equal(hasSave ? IdStatus.Replaced : IdStatus.Confirmed, run.Await(() => run.Get<PlayerIdentity>().ConfirmOrReplace(offlineId)));
            }
        }
        using (var next = new Run(_folder)) Assert.Equal(hasSave ? savedId : offlineId, next.PlayerId);
    }

    /// <summary>
    /// Follows one service from unregistered to failing to working. The online and offline work
    /// return different texts, so the result of Ask shows which of them was used.
    /// </summary>
    [Fact]
    public void The_gateway_tries_the_network_first_and_reconnects_on_demand()
    {
        using var run = new Run(_folder);
        var gateway = run.Get<IGatewayService>();
        var service = new FlakyService();
        string Ask(Func<Task<string>> online) => run.Await(() => gateway.ExecuteOnlineTask("Flaky", online, static () => Task.FromResult("offline")));

        // An unknown service name is an error of the caller and throws, instead of falling back to
        // the offline work.
        Assert.Throws<InvalidOperationException>(() => Ask(static () => Task.FromResult("online")));
        run.Do(() => gateway.RegisterServiceInitializer("Flaky", service));
        Assert.Equal("offline", Ask(static () => Task.FromResult("online")));
        // Registering the service and the first request have made two attempts in total, both
        // failing because Works is still false.
        Assert.Equal(2, service.Attempts);
        service.Works = true;
        Assert.Equal("online", Ask(static () => Task.FromResult("online")));
        // An exception in the online work leads to the offline result but doesn't mark the service
        // as disconnected. It stays available, and the count stays at three, so no reconnect took
        // place.
        Assert.Equal("offline", Ask(static () => throw new IOException("on purpose")));
        Assert.True(run.Await(() => gateway.ServiceIsAvailable("Flaky")));
        Assert.Equal(3, service.Attempts);
    }

    [Fact]
    public void The_game_counts_as_online_while_the_cloud_responds()
    {
        using var run = new Run(_folder);
        var gateway = run.Get<IGatewayService>();
        var changes = new List<bool>();
        // This handler fails on purpose and is added first. The second handler must still receive
        // each change.
        run.Get<TimeService>().OnConnectivityToggle += static _ => throw new InvalidOperationException("on purpose");
        run.Get<TimeService>().OnConnectivityToggle += changes.Add;
        Assert.True(gateway.IsOnline());
        foreach (var isOffline in (bool[])[true, true, false])
        {
            run.Get<CloudConditions>().IsOffline = isOffline;
            Assert.Equal(!isOffline, run.Await(gateway.IsOnlineAsync));
        }
        // The game starts out online. Going offline reports false, the second offline check
        // changes nothing and reports nothing, and the return reports true.
        Assert.Equal([false, true], changes);
    }

    [Fact]
    public void An_unavailable_cloud_is_not_logged_as_an_error()
    {
        // Created before the Run so that messages from its startup are captured as well, and
        // disposed after it.
        using var log = new ErrorLog();
        using var run = new Run(_folder, static conditions => conditions.IsOffline = true);
        run.Do(run.Get<IFirebaseInitializer>().Initialize);
        run.Do(run.Get<StagixServicesInitializer>().Initialize);
        Assert.Contains(log.Warnings, static line => line.Contains("Firebase"));
        Assert.Empty(log.Errors);
    }

    /// <summary>
    /// Walks through missing, existing, concurrently changed and unreachable documents. Failures
    /// must come back as error values or false, so an exception from the store would fail the test.
    /// </summary>
    [Fact]
    public void Document_operations_return_errors_instead_of_throwing()
    {
        using var run = new Run(_folder);
        var store = run.Get<IFirestoreProvider>();
        var id = run.PlayerId;
        run.Do(run.Get<IFirebaseAuthInitializer>().Initialize);
        run.Do(store.Initialize);
        Result<Dictionary<string, long>> Read() => run.Await(() => store.ReadDocument<Dictionary<string, long>>("user_saves", id));

        Assert.Equal(FirestoreProvider.NotFound, Read().Error);
        // With no document there yet, saving a single field fails, while the batch save below
        // creates the document. Collection names work with and without the leading slash, as Read
        // finds what was saved.
        Assert.False(run.Await(() => store.SaveDataIndividualAsync("/user_saves", id, "a", 1)));
        Assert.True(run.Await(() => store.SaveDataBatchAsync("/user_saves", id, new Dictionary<string, object?> { ["a"] = 1, ["b"] = 2 })));
        Assert.Equal(2, Read().Data!["b"]);
        // Another client writes between the check and the write.
        var checkedValues = new List<object?>();
        var change = new Dictionary<string, object?> { ["b"] = 3 };
        // The first check sees 2 and agrees, but the document becomes 9 before the write, so the
        // write is not carried out and the check runs again. It now sees 9 and declines, which
        // gives NotReplaced. The 3 is not stored, and two values have been checked.
        Assert.Equal(FirestoreProvider.NotReplaced, run.Await(() => store.TrySaveDataBatch("/user_saves", id, change, current =>
        {
            checkedValues.Add(current!["b"]);
            if (checkedValues.Count == 1) _ = run.Get<ICloud>().Documents.Merge(CloudPath.Of("user_saves", id), new Dictionary<string, object?> { ["b"] = 9 });
            // Stored integers come back as long, so the pattern needs 2L. A boxed long doesn't
            // match the int constant 2.
            return checkedValues[^1] is 2L;
        })).Error);
        Assert.Equal(9, Read().Data!["b"]);
        Assert.Equal(2, checkedValues.Count);
        run.Get<CloudConditions>().IsOffline = true;
        Assert.Equal(FirestoreProvider.Unavailable, Read().Error);
        Assert.False(run.Await(() => store.DeleteDocument<object>("user_saves", id, static _ => true)));
    }

    /// <summary>
    /// Tells three outcomes apart: a dictionary with a room code on success, an empty one when the
    /// request is refused for its empty player ID, and null when the cloud can't be reached.
    /// </summary>
    [Fact]
    public void A_new_room_gets_a_code_and_its_owner_waits_in_the_queue()
    {
        using var run = new Run(_folder);
        var id = run.PlayerId;
        run.Do(run.Get<IFirebaseAuthInitializer>().Initialize);
        // Written by the callback in OpenRoom. Starting as null, it shows that the callback really
        // ran once it is true or false.
        bool? isOpen = null;
        string? error = null;
        var code = OpenRoom(id)!["roomID"];
        Assert.True(isOpen);
        Assert.Null(error);
        var queueEntries = run.Await(() => run.Get<ICloud>().Documents.Find(new DocumentQuery(CloudPath.Of("match_queue"))
            .Where("room_code", Comparison.Equal, code)));
        // The queue entry is found by its room code, and its document ID is the player's ID.
        Assert.Equal(id, Assert.Single(queueEntries).Id);

        Assert.Empty(OpenRoom("")!);
        Assert.False(isOpen);
        Assert.Equal("room_code_could_not_be_created", error);
        run.Get<CloudConditions>().IsOffline = true;
        Assert.Null(OpenRoom(id));

        IReadOnlyDictionary<string, object?>? OpenRoom(string player) => run.Await(() => run.Get<IFirebaseFunctionsProvider>().CallFirebaseFunction(
            FirebaseFunctionConstants.CreateMatchQueueEntry,
            new Dictionary<string, object?> { ["playerID"] = player, ["playerLevel"] = 4 },
            (isDone, reportedError) =>
            {
                isOpen = isDone;
                error = reportedError;
            }));
    }

    /// <summary>
    /// The head holds the byte with version and mode, then the stratum. 1C means version 3 from a
    /// server, and 1B is a client's packet. E1B65F80 is 3786825600 seconds since 1900, the start of
    /// 2020, and the fraction 80000000 adds half a second. The seconds overflow in 2036, so a value
    /// of 1 is read as one second after the overflow. A reply of 47 bytes, stratum 0 and an empty
    /// timestamp are rejected.
    /// </summary>
    [Theory]
    [InlineData("1C01", "E1B65F8080000000", 48, "2020-01-01T00:00:00.5")]
    [InlineData("1C01", "0000000100000000", 48, "2036-02-07T06:28:17")]
    [InlineData("1C01", "E1B65F8080000000", 47, null)]
    [InlineData("1C00", "E1B65F8080000000", 48, null)]
    [InlineData("1B01", "E1B65F8080000000", 48, null)]
    [InlineData("1C01", "0000000000000000", 48, null)]
    public void Invalid_replies_from_time_servers_are_rejected(string head, string time, int length, string? expected)
    {
        var reply = new byte[48];
        Convert.FromHexString(head).CopyTo(reply, 0);
        Convert.FromHexString(time).CopyTo(reply, 40);
        if (expected == null) Assert.Throws<InvalidDataException>(() => NtpClient.ReadReply(reply.AsSpan(0, length)));
        else Assert.Equal(DateTime.Parse(expected, null, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal), NtpClient.ReadReply(reply));
    }
}
