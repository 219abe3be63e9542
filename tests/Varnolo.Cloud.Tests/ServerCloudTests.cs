/*
 * Runs the tests inherited from CloudTests, and more of their own, against real servers on this
 * machine. Each class supplies a keeper, which is a direct way into the servers' database, an Open
 * that makes a client for an account name, and a CloseKeeper that shuts everything down. Tests
 * prepare, spoil or block data through the keeper and watch what a client sees. FileServerTests
 * has one server on a SQLite file and also speaks to it below the client, through RemoteLine,
 * SignalR or a bare WebSocket. PostgresServerTests has two servers on one database and tests
 * locks, lost connections and restarts.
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

/// <summary>A server among friends, which keeps everything in one file.</summary>
public sealed class FileServerTests : CloudTests
{
    /// <summary>
    /// Opens the same file as the server, so what is done through it skips the server's checks, and
    /// a transaction held open here blocks the server's writes.
    /// </summary>
    private readonly CloudDatabase _keeper;
    private readonly CloudServer _server;

    public FileServerTests()
    {
        var file = Path.Combine(_folder, "server.db");
        _keeper = new(file);
        // Port 0 lets the system choose a free one, which is why the tests read the real address
        // from Addresses. A constructor cannot await, hence Result.
        _server = CloudServer.Start(new(["http://127.0.0.1:0"], File: file)).Result;
    }

    private protected override ICloudDatabase Keeper => _keeper;

    /// <summary>
    /// The files are named after the account, so whoever opens the same name again finds the same
    /// identity and data.
    /// </summary>
    private protected override ICloud Open(string account) =>
        new RemoteCloud([new(_server.Addresses.First())], Path.Combine(_folder, $"{account}.db"), Path.Combine(_folder, $"{account}.json"), _conditions);

    private protected override void CloseKeeper()
    {
        _server.DisposeAsync().AsTask().Wait();
        _keeper.Dispose();
    }

    /// <summary>
    /// SignalR can skip the negotiation only with WebSockets, so the two options belong together.
    /// The change is applied last and can override both.
    /// </summary>
    private HubConnection Build(Action<HttpConnectionOptions>? change = null) => new HubConnectionBuilder()
        .WithUrl(new Uri(new(_server.Addresses.First()), CloudWire.Route), options =>
        {
            options.SkipNegotiation = true;
            options.Transports = HttpTransportType.WebSockets;
            change?.Invoke(options);
        })
        .Build();

    [Fact]
    public async Task A_sign_in_for_another_address_counts_for_nothing()
    {
        using var key = AccountKey.Create();
        var signature = key.Sign("challenge", "varnolo.example");
        // The signature covers the challenge and the address together: the same key, signature and
        // challenge give null as soon as the address differs.
        Assert.NotNull(AccountKey.Verify(key.PublicKey, signature, "challenge", "varnolo.example"));
        Assert.Null(AccountKey.Verify(key.PublicKey, signature, "challenge", "elsewhere.example"));
        // This challenge carries an address of its own behind a line break, and Sign refuses it
        // instead of signing it.
        Assert.Throws<CryptographicException>(() => key.Sign("challenge\nvarnolo.example", "elsewhere.example"));
        // One zero byte is appended to the decoded key. The text is still valid Base64, but a key
        // with something left over behind it is not accepted.
        var longer = Convert.ToBase64String([.. Convert.FromBase64String(key.PublicKey), 0]);
        Assert.Null(AccountKey.Verify(longer, signature, "challenge", "varnolo.example"));

        // Whoever passes the challenge on to a game of his own also says by which address he has called.
        var address = new Uri(_server.Addresses.First());
        Assert.Null(await Refusal(SignIn(address.Authority)));
        // Host header, argument and signature agree with each other here, and even the port is
        // right. Only the name is not the server's, so that alone must lead to the refusal.
        Assert.Equal(CloudError.Unauthenticated, await Refusal(SignIn($"elsewhere.example:{address.Port}")));

        async Task SignIn(string called)
        {
            await using var line = Build(options => options.Headers["Host"] = called);
            await FileServerTests.SignIn(line, key, called);
        }
    }

    /// <summary>
    /// The order is fixed: the challenge comes from Greet on this very line, and SignIn answers it.
    /// ReadAnswer is called for the exception it throws when the answer is a refusal, and its
    /// result is dropped.
    /// </summary>
    private static async Task SignIn(HubConnection line, AccountKey key, string called)
    {
        await line.StartAsync(Stop);
        var challenge = await line.InvokeAsync<string>(CloudWire.Greet, Stop);
        CloudWire.ReadAnswer(await line.InvokeAsync<string>(CloudWire.SignIn, key.PublicKey, key.Sign(challenge, called), called, Stop));
    }

    [Fact]
    public async Task Beyond_the_own_network_no_open_line_is_taken()
    {
        using var log = new ErrorLog();
        // The address is from a range reserved for documentation, so it can belong to no network
        // of one's own.
        using var open = new RemoteLine([new("http://203.0.113.1:5170")], AccountKey.Create(), new());
        open.Begin();
        await log.WaitFor("203.0.113.1:5170/: Beyond this machine and its own network only https is safe", Stop);
        Assert.False(open.IsConnected);
    }

    [Theory]
    [InlineData(HttpTransportType.LongPolling)]
    [InlineData(HttpTransportType.WebSockets)]
    public async Task Only_lines_that_can_be_counted_are_taken(HttpTransportType kind)
    {
        await using var line = Build(options =>
        {
            // Build skips the negotiation, and this takes that back. So the WebSockets case fails
            // as well: the server takes only a line that opens its socket directly.
            options.SkipNegotiation = false;
            options.Transports = kind;
        });
        await Assert.ThrowsAnyAsync<Exception>(() => line.StartAsync(Stop));
    }

    /// <summary>Whoever has written a page that a friend looks at would be a friend, too.</summary>
    [Fact]
    public async Task No_page_in_a_browser_gets_a_line()
    {
        // Browsers add this header to a WebSocket request by themselves. Nothing else differs from
        // the lines that other tests open successfully, so the header must be the cause.
        await using var line = Build(static options => options.Headers["Origin"] = "https://elsewhere.example");
        await Assert.ThrowsAnyAsync<Exception>(() => line.StartAsync(Stop));
    }

    [Fact]
    public async Task A_call_that_lacks_something_is_an_answer_and_no_failure_of_the_server()
    {
        await using var line = Build();
        await line.StartAsync(Stop);
        // Refusal needs an error code, which only a regular answer carries. An exception inside
        // the server's method would reach the client without one.
        Assert.Equal(CloudError.InvalidArgument, await Refusal(Ask()));

        async Task Ask() => CloudWire.ReadAnswer(await line.InvokeAsync<string>(CloudWire.Ask, null, null, Stop));
    }

    /// <summary>All of it would lie in the memory until the answer is taken.</summary>
    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(1000, 0, true)]
    [InlineData(1, 1000, true)]
    [InlineData(1, 0, true, ""","streamIds":["a"]""")]
    [InlineData(1, 0, true, ""","type":77""")]
    public async Task A_call_with_much_around_it_ends_the_line(int id, int name, bool isEnd, string more = "")
    {
        // In SignalR's JSON protocol, the character 1e ends each message, type 3 completes a call
        // and type 7 closes the line.
        const string End = "\u001e", IsAnswer = "\"type\":3", IsEnd = "\"type\":7";
        using var line = new ClientWebSocket();
        await line.ConnectAsync(new($"{_server.Addresses.First().Replace("http", "ws")}{CloudWire.Route}"), Stop);
        // Pads one part at a time: id 1000 gives an invocation id of a thousand ones, name 1000
        // puts as many letters behind the method's name, and more adds a field at the end. With 1,
        // 0 and nothing more it is an ordinary call.
        var call = $$"""{"type":1,"invocationId":"{{new string('1', id)}}","target":"{{CloudWire.Greet}}{{new string('x', name)}}","arguments":[]{{more}}}""";
        // Handshake and call travel in one message. The reply to the handshake contains neither
        // marker, so the loop below reads on past it.
        await line.SendAsync(Encoding.UTF8.GetBytes("""{"protocol":"json","version":1}""" + End + call + End), WebSocketMessageType.Text, true, Stop);
        var answer = "";
        var buffer = new byte[4096];
        // Pieces are added up because a marker may be split between two of them.
        while (!answer.Contains(IsAnswer) && !answer.Contains(IsEnd))
            answer += Encoding.UTF8.GetString(buffer.AsSpan(0, (await line.ReceiveAsync(buffer, Stop)).Count));
        // The loop stops at an answer or at an end, so a harmless call must get the answer and a
        // padded one the end.
        Assert.Equal(isEnd, answer.Contains(IsEnd));
    }

    [Fact]
    public async Task A_line_on_which_much_is_said_before_anybody_signs_in_ends()
    {
        using var line = new ClientWebSocket();
        await line.ConnectAsync(new($"{_server.Addresses.First().Replace("http", "ws")}{CloudWire.Route}"), Stop);
        var greeting = $$"""{"protocol":"json","version":1,"more":"{{new string('x', 100_000)}}"}""" + "\u001e";
        // The server may hang up while the text is still on its way or only afterwards, so either
        // the sending or the receiving may throw.
        await Assert.ThrowsAnyAsync<WebSocketException>(async () =>
        {
            await line.SendAsync(Encoding.UTF8.GetBytes(greeting), WebSocketMessageType.Text, true, Stop);
            await line.ReceiveAsync(new byte[10], Stop);
        });
    }

    /// <summary>The library deals with each of them by itself, and two million a second would keep two processors busy.</summary>
    [Theory]
    [InlineData(0x89, "a ping")]
    [InlineData(0x8a, "an answer to none")]
    [InlineData(0x81, "a text without a letter")]
    public async Task Whoever_sends_empty_frames_without_end_is_cut_off_and_whoever_saves_much_is_not(byte frame, string _)
    {
        Stream? wire = null;
        // The filter hands out the stream below the WebSocket. Through it the test can send bare
        // frames that ClientWebSocket offers no way to send.
        using var web = new HttpMessageInvoker(new SocketsHttpHandler
        {
            PlaintextStreamFilter = (connection, _) => ValueTask.FromResult(wire = connection.PlaintextStream),
        });
        // SignalR has to use a socket made with this handler, else wire would stay null.
        await using var line = Build(options => options.WebSocketFactory = async (call, stop) =>
        {
            var socket = new ClientWebSocket();
            await socket.ConnectAsync(call.Uri, web, stop);
            return socket;
        });
        line.KeepAliveInterval = CloudWire.KeepAlive;
        using var key = AccountKey.Create();
        await SignIn(line, key, new Uri(_server.Addresses.First()).Authority);
        // Eight calls with 500,000 characters each make 4 million. Their answers are not read,
        // since only the line matters: InvokeAsync would throw if it had ended.
        for (var i = 0; i < 8; i++) await line.InvokeAsync<string>(CloudWire.Ask, nameof(CloudRequest.Write), new string('x', 500_000), Stop);

        // Mask bit and length 0, followed by the four mask bytes that each frame from a client
        // must have. That makes 6 bytes a frame and 300,000 for the 50,000 below, far less than
        // what was just accepted, so it is the number of frames that ends the line.
        byte[] empty = [frame, 0x80, 0, 0, 0, 0];
        // It may end before all of them are sent.
        await Record.ExceptionAsync(() => wire!.WriteAsync(Enumerable.Repeat(empty, 50_000).SelectMany(static one => one).ToArray(), Stop).AsTask());
        await Soon.Holds(() => line.State == HubConnectionState.Disconnected, Stop);
    }

    [Fact]
    public async Task Whoever_reads_does_not_wait_for_whoever_writes()
    {
        var cloud = await Connect("anna");
        await cloud.Documents.Set(Saves.Child("anna"), new { });
        using var isDone = new ManualResetEventSlim();
        // The body waits inside its transaction, after the DELETE, so the write lock on the file
        // stays taken. The sum only turns both steps into one expression.
        var writing = _keeper.Run(session => session.Execute("DELETE FROM heartbeat") + (isDone.Wait(Patience, Stop) ? 0 : 1));
        // Half of Patience is less than the writer waits, so a read that depended on the writer's
        // end would come too late.
        Assert.True((await cloud.Documents.Read(Saves.Child("anna"), Stop).WaitAsync(Patience / 2, Stop)).Exists);
        isDone.Set();
        await writing;
    }

    [Fact]
    public async Task An_account_has_a_few_players()
    {
        var anna = (await Connect("anna")).Documents;
        var refusals = new List<CloudError?>();
        for (var i = 0; i < 6; i++) refusals.Add(await Refusal(anna.Set(Saves.Child($"anna{i}"), new { })));
        // The ids anna0 to anna4 are accepted, and the sixth, anna5, is refused.
        Assert.Equal([null, null, null, null, null, CloudError.PermissionDenied], refusals);
    }

    [Fact]
    public async Task An_account_has_room_for_its_saves_and_not_for_much_more()
    {
        var anna = (await Connect("anna")).Documents;
        var save = new { x = new string('x', 150_000) };
        var refusals = new List<CloudError?>();
        // Two saves come to 300,000 characters and fit. The third would bring them to 450,000 and
        // is refused.
        for (var i = 0; i < 3; i++) refusals.Add(await Refusal(anna.Set(Saves.Child($"anna{i}"), save)));
        // Has no fields at all, only an id of 500 letters, and belongs to anna0, whom the account
        // already has. So small content alone does not get a document in.
        var session = CloudPath.Of("user_sessions", "anna0", "sessions", new string('x', 500));
        refusals.Add(await Refusal(anna.Set(session, new { })));
        Assert.Equal([null, null, CloudError.InvalidArgument, CloudError.InvalidArgument], refusals);
    }

    [Fact]
    public async Task Nobody_takes_the_id_of_who_began_without_a_server_before_he_comes()
    {
        string[] ids;
        // Uses the file anna.json that Open gives to the account anna later, so both share one
        // identity. It is disposed first, before the client opens the file.
        using (var alone = new EmbeddedCloud(null, Path.Combine(_folder, "anna.json")))
        {
            await alone.Account.SignInAnonymously(Stop);
            ids = [alone.Account.CurrentUser!.Id, $"offline_{await alone.Account.GetInstallationId()}_1"];
        }
        var eve = (await Connect("eve")).Documents;
        // Eve comes first and is still refused both ids, although anna has never been at this
        // server. Afterwards anna gets them.
        foreach (var id in ids) Assert.Equal(CloudError.PermissionDenied, await Refusal(eve.Set(Saves.Child(id), new { })));
        var anna = (await Connect("anna")).Documents;
        foreach (var id in ids) Assert.Null(await Refusal(anna.Set(Saves.Child(id), new { })));
    }

    [Fact]
    public async Task One_account_lets_one_stranger_wait_at_a_time()
    {
        var eve = (await Connect("eve")).Documents;
        var strangers = new[] { (await Connect("ada")).Documents, (await Connect("bo")).Documents };
        string[] names = ["Ada", "Bo"];
        var met = new List<bool>();
        // Both players belong to Eve's account, so two of them are waiting when the first stranger
        // comes.
        foreach (var name in (string[])["Eva", "Eve"]) await eve.Set(CloudPath.Of("match_queue", name), new { room_code = "" });
        for (var i = 0; i < 2; i++)
        {
            await strangers[i].Set(CloudPath.Of("match_queue", names[i]), new { room_code = "" });
            met.Add((await strangers[i].Read(CloudPath.Of("player_matches", names[i]), Stop)).Exists);
            // Eva queues again after each round, which must not bring her to Bo either. Ada is
            // matched in round 0, but Bo finds nobody on arrival or after this write: true, false,
            // false.
            await eve.Set(CloudPath.Of("match_queue", "Eva"), new { room_code = "" });
        }
        met.Add((await strangers[1].Read(CloudPath.Of("player_matches", "Bo"), Stop)).Exists);
        Assert.Equal([true, false, false], met);
    }

    [Fact]
    public async Task Nobody_keeps_the_queue_while_he_writes_his_save()
    {
        var anna = (await Connect("anna")).Documents;
        // The refusal is for the combination: a save and a matchmaking document may not share one
        // transaction.
        Assert.Equal(
            CloudError.InvalidArgument,
            await Refusal(anna.Write([DocumentWrite.Set(Saves.Child("anna"), new { }), DocumentWrite.Delete(CloudPath.Of("player_matches", "anna"))], Stop)));
    }

    [Fact]
    public async Task Nobody_waits_under_an_id_that_his_match_has_no_room_for()
    {
        var anna = (await Connect("anna")).Documents;
        // The limit lies exactly between the two ids: 129 letters are too many, 128 are accepted.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Set(CloudPath.Of("match_queue", new string('a', 129)), new { room_code = "" })));
        Assert.Null(await Refusal(anna.Set(CloudPath.Of("match_queue", new string('a', 128)), new { room_code = "" })));
    }

    /// <summary>Each writes the whole save anew, and a crowd would fill the disk with few words.</summary>
    [Fact]
    public async Task Small_changes_in_a_large_save_come_to_an_end()
    {
        var anna = (await Connect("anna")).Documents;
        // Large on purpose: each Merge below sends a few bytes, but the server has to store
        // 370,000 characters again.
        await anna.Set(Saves.Child("anna"), new { Text = new string('a', 370_000) });
        var changes = 0;
        while (await Refusal(anna.Merge(Saves.Child("anna"), new { Number = changes })) == null) changes++;
        // The loop ends with the first refusal, so changes is the number of accepted ones. At 10
        // they would have rewritten 3.7 million characters.
        Assert.InRange(changes, 5, 15);
    }

    /// <summary>Else moves would not be sent again, and listeners would stay deaf.</summary>
    [Fact]
    public async Task A_line_that_the_server_gives_up_is_a_broken_line()
    {
        using var line = new RemoteLine([new(_server.Addresses.First())], AccountKey.Create(), new());
        await line.Connect(Stop);
        // A path of 600,000 characters is more than the server takes on a line, so it hangs up
        // instead of answering. The client has to report that as Unavailable, like a line that
        // broke by itself.
        Assert.Equal(CloudError.Unavailable, await Refusal(line.Ask(CloudRequest.Read, new { path = new string('x', 600_000) }, Stop)));
    }

    /// <summary>Else anybody could leave any number of half messages in the server's memory.</summary>
    [Fact]
    public async Task Whoever_never_says_that_he_is_still_there_is_gone()
    {
        await using var line = Build();
        // The client now sends its sign of life only once a minute, which has to be rarer than the
        // server's limit for silence.
        line.KeepAliveInterval = TimeSpan.FromMinutes(1);
        var end = new TaskCompletionSource();
        line.Closed += _ =>
        {
            end.TrySetResult();
            return Task.CompletedTask;
        };
        // Closed is subscribed before the start, so an early end is not missed. The greeting shows
        // that the line worked before it fell silent.
        await line.StartAsync(Stop);
        await line.InvokeAsync<string>(CloudWire.Greet, Stop);
        await end.Task.WaitAsync(CloudWire.Silence * 2, Stop);
    }

    [Fact]
    public async Task Whom_the_database_has_forgotten_signs_in_again()
    {
        var anna = await Connect("anna");
        // The client stays connected and still believes in its account, so it has to notice the
        // loss and register again on its own.
        await _keeper.Run(static session => session.Execute("DELETE FROM accounts"));
        await Soon.Succeeds(async () =>
        {
            // Whatever the refusal is, it is passed on as Unavailable, so the attempt is repeated
            // until the client has signed in again.
            if (await Refusal(anna.Documents.Set(Saves.Child("anna"), new { })) != null) throw new CloudException(CloudError.Unavailable, "Not yet");
        });
    }

    [Fact]
    public async Task Whoever_looks_after_the_server_reads_what_its_database_cannot_do()
    {
        using var log = new ErrorLog();
        var anna = (await Connect("anna")).Documents;
        await _keeper.Run(static session => session.Execute("DROP TABLE cards"));
        // The profile is what makes this save touch the table cards. The client learns only that
        // something failed inside; the name of the missing table goes to the log.
        Assert.Equal(CloudError.Internal, await Refusal(anna.Set(Saves.Child("anna"), new { multiplayerProfile = new { Name = "Anna" } })));
        await log.WaitFor("no such table: cards", Stop);
    }

    /// <summary>Else a search for a match could last until the game ends.</summary>
    [Fact]
    public async Task A_server_that_does_not_answer_is_away()
    {
        var address = new Uri(_server.Addresses.First());
        // The same address is given twice, so moving on to the next server leads back to this one,
        // and its second connection can be counted.
        using var line = new RemoteLine([address, address], AccountKey.Create(), new(), patience: TimeSpan.FromMilliseconds(100));
        var lines = 0;
        line.OnConnected += () => lines++;
        await line.Connect(Stop);
        var save = CloudWire.From(DocumentWrite.Set(Saves.Child(line.Account), new { }));
        // Nobody else can write meanwhile.
        var failure = await _keeper.Run(_ => Record.ExceptionAsync(() => line.Ask(CloudRequest.Write, new { reads = (object[])[], writes = (object[])[save] }, Stop)).Result);
        Assert.Equal(CloudError.Unavailable, Assert.IsType<CloudException>(failure).Code);
        // The inner exception shows that the client stopped waiting, not that the server refused.
        Assert.IsAssignableFrom<OperationCanceledException>(failure.InnerException);
        // Another one may be better off.
        await Soon.Holds(() => lines == 2, Stop);
    }

    /// <summary>Whoever taps PLAY waits for the answer.</summary>
    [Fact]
    public async Task That_a_server_has_been_away_for_a_while_is_known_at_once()
    {
        // Port 1 is one on which nothing is expected to listen, so connecting fails without a
        // server.
        using var line = new RemoteLine([new("http://127.0.0.1:1")], AccountKey.Create(), new());
        Assert.Equal(CloudError.Unavailable, await Refusal(line.Connect(Stop)));
        await Task.Delay(500, Stop);
        var time = Stopwatch.StartNew();
        Assert.Equal(CloudError.Unavailable, await Refusal(line.Connect(Stop)));
        // The second attempt is made half a second after the first has failed. It must end with
        // the known failure within 3 seconds instead of waiting for a later try.
        Assert.InRange(time.Elapsed.TotalSeconds, 0, 3);
    }

    [Fact]
    public async Task A_question_is_short()
    {
        using var line = new RemoteLine([new(_server.Addresses.First())], AccountKey.Create(), new());
        await line.Connect(Stop);
        // The paths have 200,011 and 211 characters. Even the longer one is short enough for the
        // line to stay open, so both get a proper answer, and the shorter one is refused as well.
        Assert.Equal(
            [CloudError.InvalidArgument, CloudError.InvalidArgument],
            [
                await Refusal(line.Ask(CloudRequest.Read, new { path = "user_saves/" + string.Concat(Enumerable.Repeat("a/", 100_000)) }, Stop)),
                await Refusal(line.Ask(CloudRequest.Read, new { path = "user_saves/" + string.Concat(Enumerable.Repeat("a/", 100)) }, Stop)),
            ]);
    }

    [Fact]
    public async Task From_a_friends_server_come_duels_and_leagues_and_nothing_that_could_harm()
    {
        var player = Path.Combine(_folder, "dora");
        using var own = new EmbeddedCloud($"{player}.db", $"{player}.json", _conditions);
        // Joins the player's own storage with a friend's server. What follows checks which of the
        // two each piece of data comes from and goes to.
        using var cloud = new FriendsCloud(own, new([new(_server.Addresses.First())], own, _conditions));
        await cloud.Account.SignInAnonymously(Stop);
        Assert.Equal(CloudStatus.Available, await cloud.Check(Stop));
        var id = cloud.Account.CurrentUser!.Id;
        // Plants values on the friend's server under the player's own id, past the server's
        // checks. If one of them appeared in the reads below, the friend could change the player's
        // game.
        await _keeper.Run(session =>
        {
            session.Execute("INSERT INTO remote_values (key, text) VALUES ('features', 'locked')");
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of("player_rewards", id), new { Rewards = "poison" }));
            new DocumentTable(session).Write(DocumentWrite.Set(Saves.Child(id), new { WalletData = "empty" }));
            return true;
        });
        Assert.Empty(await cloud.FetchRemoteValues(Stop));
        Assert.False((await cloud.Documents.Read(CloudPath.Of("player_rewards", id), Stop)).Exists);
        Assert.False((await cloud.Documents.Read(Saves.Child(id), Stop)).Exists);

        await cloud.Documents.Merge(Saves.Child(id), new { WalletData = "full", multiplayerProfile = new Card { Name = "Dora" } });
        Assert.True((await cloud.Documents.Read(Saves.Child(id), Stop)).TryGet<string>("WalletData", out var wallet) && wallet == "full");
        var anna = await Connect("anna");
        var card = await anna.Documents.Read(CloudPath.Of("player_cards", id), Stop);
        Assert.True(card.TryGet<string>("multiplayerProfile.Name", out var name) && name == "Dora");
        // The wallet is full in the player's own storage while the planted value on the server is
        // unchanged, so only the card was sent there.
        Assert.Equal("empty", await _keeper.Run(session => new DocumentTable(session).Read(Saves.Child(id)).Fields!["WalletData"]));

        // Nor does it say whose the name is that the player's game has made up without a line.
        var offline = $"offline_{id}_1";
        // The server now gives the offline name to another account. The merge still succeeds for
        // the player, so the foreign owner is not revealed.
        await _keeper.Run(session => session.Execute("INSERT INTO players (id, account) VALUES ($0, 'eve')", offline));
        Assert.Null(await Refusal(cloud.Documents.Merge(Saves.Child(offline), new { multiplayerProfile = new Card { Name = "Dora" } })));
    }

    [Fact]
    public async Task Room_codes_cannot_be_tried_out()
    {
        var cloud = await Connect("anna");
        var refusals = new List<CloudError?>();
        for (var i = 0; i < 11; i++)
            refusals.Add(await Refusal(cloud.Documents.Find(
                new DocumentQuery(CloudPath.Of("match_queue")).Where("room_code", Comparison.Equal, $"CODE{i}"), Stop)));
        // Ten searches are answered, even though they find nothing, and the eleventh is refused.
        Assert.Equal([.. Enumerable.Repeat<CloudError?>(null, 10), CloudError.Unavailable], refusals);
        // Neither by another way to write the path nor by walking in.
        using var line = new RemoteLine([new(_server.Addresses.First())], AccountKey.Create(), new());
        // A new key means a new account, which starts with a fresh count.
        await line.Connect(Stop);
        // Joining with a code that nobody waits under gives NotFound and uses up a try, just like
        // a search. Ten different guesses exhaust the account.
        for (var i = 0; i < 10; i++)
            Assert.Equal(
                CloudError.NotFound,
                await Refusal(line.Ask(
                    CloudRequest.Write,
                    new { reads = (object[])[], writes = (object[])[CloudWire.From(DocumentWrite.Set(
                        CloudPath.Of("match_queue", "cy"), new { room_code = $"GUESS{MatchQueue.RoomCodeLetters[i]}" }))] },
                    Stop)));
        // The path is match_queue with a slash in front and its underscore escaped. As the
        // eleventh try it must be refused like the plain spelling, and counting must not be a way
        // round either.
        Assert.Equal(
            CloudError.Unavailable,
            await Refusal(line.Ask(CloudRequest.Count, new { path = "/match%5Fqueue", filters = (object[])[(object[])["room_code", 0, "CODE"]] }, Stop)));
        // Anna's tries are used up by now, yet a code with a zero character is still answered with
        // InvalidArgument.
        Assert.Equal(CloudError.InvalidArgument, await Refusal(cloud.Documents.Set(CloudPath.Of("match_queue", "anna"), new { room_code = "a\0" })));
    }
}

/// <summary>Two servers with one database; who plays against whom never sits at the same one.</summary>
[Collection(TestPostgres.Name)]
public sealed class PostgresServerTests : CloudTests
{
    /// <summary>
    /// Kept for tests that need a connection of their own beside the keeper's.
    /// </summary>
    private readonly string _database;
    private readonly PostgresDatabase _keeper;
    private readonly CloudServer[] _servers;

    public PostgresServerTests()
    {
        var database = TestPostgres.Create();
        // Throws before the keeper and the servers exist, so a skipped test leaves nothing to
        // close.
        Assert.SkipWhen(database == null, "PostgreSQL is not installed");
        _database = database!;
        _keeper = new(_database);
        _servers = [.. Enumerable.Range(0, 2).Select(_ => CloudServer.Start(new(["http://127.0.0.1:0"], database)).Result)];
    }

    private protected override ICloudDatabase Keeper => _keeper;

    /// <summary>
    /// Raises PostgreSQL's error for a full disk without filling one.
    /// </summary>
    private protected override int FindNoRoom(CloudSession session) => session.Execute("DO 'BEGIN RAISE disk_full; END'");

    /// <summary>
    /// The length of the name picks the first server: bo and anna have even lengths and start at
    /// server 0, eve has three letters and starts at server 1. The other server comes second, as
    /// the way out when the first is gone.
    /// </summary>
    private protected override ICloud Open(string account) => new RemoteCloud(
        [new(_servers[account.Length % 2].Addresses.First()), new(_servers[(account.Length + 1) % 2].Addresses.First())],
        Path.Combine(_folder, $"{account}.db"), Path.Combine(_folder, $"{account}.json"), _conditions);

    private protected override void CloseKeeper()
    {
        // A test may have disposed a server already, so disposing one twice has to be harmless.
        foreach (var server in _servers) server.DisposeAsync().AsTask().Wait();
        _keeper.Dispose();
    }

    [Fact]
    public void Servers_that_start_together_make_the_tables_once()
    {
        for (var i = 0; i < 3; i++)
        {
            var database = TestPostgres.Create()!;
            // There is no assertion, because Parallel.For rethrows what a constructor throws.
            // Three new databases give a collision three chances to occur.
            Parallel.For(0, 8, _ => new PostgresDatabase(database).Dispose());
        }
    }

    [Fact]
    public async Task A_database_with_room_for_few_connections_refuses_nobody()
    {
        var database = new NpgsqlConnectionStringBuilder(TestPostgres.Create()!);
        await using (var owner = new NpgsqlConnection($"{database}"))
        {
            await owner.OpenAsync(Stop);
            var name = $"few_{database.Database}";
            // PostgreSQL does not apply connection limits to superusers, so the test needs an
            // ordinary role. It owns the database so that it may create tables there. Roles are
            // shared by the whole installation, hence the database's name within the role's.
            await using var command = new NpgsqlCommand(
                $"CREATE ROLE {name} LOGIN CONNECTION LIMIT 6; ALTER DATABASE {database.Database} OWNER TO {name}", owner);
            await command.ExecuteNonQueryAsync(Stop);
            database.Username = name;
        }
        using var full = new PostgresDatabase($"{database}");
        await full.Run(static _ => true);
        // Sixty queries meet at most six connections, so the rest have to wait for a free one. A
        // refused connection would fail WhenAll.
        await Task.WhenAll(Enumerable.Range(0, 60).Select(_ => full.Run(static session => session.Query("SELECT pg_sleep(0.02)", static _ => true))));
    }

    [Fact]
    public async Task A_database_that_starts_anew_fails_few()
    {
        // Run at the same time so that many connections are open when the restart breaks them.
        await Task.WhenAll(Enumerable.Range(0, 60).Select(_ => _keeper.Run(static session => session.Query("SELECT pg_sleep(0.05)", static _ => true))));
        TestPostgres.Restart();
        var failures = 0;
        for (var i = 0; i < 60; i++)
            if (await Refusal(_keeper.Run(static _ => true)) != null) failures++;
        // If each dead connection were found out only by a call that fails on it, there would be
        // many failures. A few are allowed.
        Assert.InRange(failures, 0, 4);
    }

    [Fact]
    public async Task A_database_that_can_only_read_for_a_while_is_away_so_long()
    {
        await _keeper.Run(static _ => true);
        await Configure("SET default_transaction_read_only = on");
        try
        {
            CloudError? refusal = null;
            while (refusal == null) refusal = await Refusal(Write());
            Assert.Equal((CloudError.Unavailable, CloudError.Unavailable), (refusal, await Refusal(Write())));
        }
        finally
        {
            // The setting applies to the whole installation, so it has to be reset even if the
            // assertion fails, or other tests could not write.
            await Configure("RESET default_transaction_read_only");
        }
        await Soon.Succeeds(Write);

        Task Write() => _keeper.Run(static session => session.Execute("DELETE FROM wins"));

        async Task Configure(string setting)
        {
            await using var owner = new NpgsqlConnection(_database);
            await owner.OpenAsync(Stop);
            // Sent one by one, because ALTER SYSTEM cannot run inside a transaction, and several
            // statements in one command would form one.
            foreach (var order in (string[])[$"ALTER SYSTEM {setting}", "SELECT pg_reload_conf()"])
            {
                await using var command = new NpgsqlCommand(order, owner);
                await command.ExecuteNonQueryAsync(Stop);
            }
        }
    }

    [Fact]
    public async Task Nobody_can_keep_another_one_from_his_save_by_asking_for_it()
    {
        var anna = await Connect("anna");
        await anna.Documents.Set(Saves.Child("anna"), new { });
        var bo = await Connect("bo");
        // A stranger would wait here, too, if he were let in before it is known that he may do nothing there.
        await _keeper.Run(
            _ =>
            {
                // Result blocks while the keeper holds the lock on the save. If bo had to wait for
                // that lock, each would wait for the other, and no PermissionDenied would come.
                Assert.Equal(CloudError.PermissionDenied, Refusal(bo.Documents.Set(Saves.Child("anna"), new { })).Result);
                return true;
            },
            CloudLocks.Of([Saves.Child("anna")]));
    }

    [Fact]
    public async Task A_crowd_at_one_lock_keeps_nobody_else_from_the_database()
    {
        using var open = new ManualResetEventSlim();
        // One of the forty holds the lock and waits for open, the others queue behind it. If each
        // of them kept a connection meanwhile, the run with another lock might find none.
        var crowd = Enumerable.Range(0, 40).Select(_ => _keeper.Run(_ => open.Wait(Patience), ["one"])).ToList();
        var other = _keeper.Run(static _ => true, ["other"]);
        var first = await Task.WhenAny(other, Task.Delay(Patience / 2, Stop));
        // Opened before the assertion, so the crowd ends whether the test passes or not.
        open.Set();
        await Task.WhenAll(crowd);
        Assert.Same(other, first);
    }

    [Fact]
    public async Task A_server_that_freezes_in_the_middle_of_its_work_locks_nobody_out()
    {
        using var frozen = new PostgresDatabase(_database);
        // Without this option the test could continue on the very thread that is about to block in
        // the body.
        var isLocked = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        using var thaw = new ManualResetEventSlim();
        var lost = frozen.Run(
            _ =>
            {
                isLocked.TrySetResult();
                return thaw.Wait(TimeSpan.FromSeconds(60));
            },
            [CloudLocks.Queue]);
        await isLocked.Task;
        var other = _keeper.Run(static _ => true, [CloudLocks.Queue]);
        // The body would hold the lock for up to 60 seconds, but the other one has to get it
        // within 20, so the stalled transaction must have been ended from outside.
        Assert.Same(other, await Task.WhenAny(other, Task.Delay(TimeSpan.FromSeconds(20), Stop)));
        Assert.True(await other);
        thaw.Set();
        // The body does finish after the thaw, but its transaction is gone, so the caller must get
        // an error and not the result.
        Assert.Equal(CloudError.Unavailable, await Refusal(lost));
    }

    [Fact]
    public async Task A_match_goes_on_when_a_server_dies_and_when_the_database_starts_anew()
    {
        OnlinePlayer[] players = [await Sit("Ada", 100), await Sit("Bo", 100)];
        await Task.WhenAll(players.Select(static player => player.Enter()));
        var match = await players[0].WaitForMatch().WaitAsync(Patience, Stop);
        await Task.WhenAll(players.Select(player => player.Play(match)));
        await _servers[0].DisposeAsync();
        // Counted after the server is gone, so a higher number proves that the match went on
        // without it. Only then does the database restart, which keeps the two failures apart.
        var received = players.Sum(static player => player.Received);
        await Soon.Holds(() => players.Sum(static player => player.Received) > received || players.All(static player => player.Result.IsCompleted), Stop);
        TestPostgres.Restart();
        var results = await Task.WhenAll(players.Select(static player => player.Result)).WaitAsync(Patience, Stop);
        // Both players' boards must name the same winner as the first result, so neither has
        // missed a move.
        Assert.Equal((results[0].Winner, results[0].Winner), (players[0].Board!.Winner, players[1].Board!.Winner));
    }
}
