/*
 * Runs the tests inherited from CloudTests against a real server on this machine that stores
 * everything in one file, and adds cases for signing in, transport rules, limits, failures and
 * servers run by friends. The constructor starts the server and opens a second handle to its file,
 * so tests can check, spoil or lock data behind the server's back. Open gives a client as the game
 * uses it, ServerConnection sends single requests, and CreateConnection or a bare WebSocket sends
 * what the game itself wouldn't. Most cases pass a call to Refusal, which gives the error code, or
 * null if the call succeeded.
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

/// <summary>A server for friends, which keeps everything in one file.</summary>
public sealed class FileServerTests : CloudTests
{
    /// <summary>
    /// A handle of the test's own to the server's file. What a test does inside Run can therefore
    /// block the server's writes.
    /// </summary>
    private readonly CloudDatabase _database;
    private readonly CloudServer _server;

    public FileServerTests()
    {
        var file = Path.Combine(_folder, "server.db");
        _database = new(file);
        // Port 0 lets the system choose a free port, so servers of several tests don't collide.
        // The real address is in Addresses. A constructor can't await, hence Result.
        _server = CloudServer.Start(new(["http://127.0.0.1:0"], File: file)).Result;
    }

    private protected override ICloudDatabase Database => _database;

    /// <summary>
    /// The files are named after the account, so different names are different players, and opening
    /// the same name again continues the same account.
    /// </summary>
    private protected override ICloud Open(string account) =>
        new RemoteCloud([new(_server.Addresses.First())], Path.Combine(_folder, $"{account}.db"), Path.Combine(_folder, $"{account}.json"), _conditions);

    private protected override void CloseDatabase()
    {
        // The method can't be awaited, so it blocks until the server has stopped. Only then is the
        // test's own handle closed.
        _server.DisposeAsync().AsTask().Wait();
        _database.Dispose();
    }

    /// <summary>
    /// Builds a plain SignalR client that isn't signed in. The caller's settings are applied last
    /// and can therefore override the two defaults, which are what the server demands.
    /// </summary>
    private HubConnection CreateConnection(Action<HttpConnectionOptions>? configure = null) => new HubConnectionBuilder()
        .WithUrl(new Uri(new(_server.Addresses.First()), CloudWire.Route), options =>
        {
            options.SkipNegotiation = true;
            options.Transports = HttpTransportType.WebSockets;
            configure?.Invoke(options);
        })
        .Build();

    [Fact]
    public async Task A_sign_in_signature_for_another_server_address_is_rejected()
    {
        using var key = AccountKey.Create();
        var signature = key.Sign("challenge", "varnolo.example");
        Assert.NotNull(AccountKey.Verify(key.PublicKey, signature, "challenge", "varnolo.example"));
        Assert.Null(AccountKey.Verify(key.PublicKey, signature, "challenge", "elsewhere.example"));
        // A challenge with a line break, here one that carries an address of its own, is refused
        // before anything is signed.
        Assert.Throws<CryptographicException>(() => key.Sign("challenge\nvarnolo.example", "elsewhere.example"));
        // The same key with one more byte at its end must not be accepted, or one key could appear
        // under several public texts.
        var paddedKey = Convert.ToBase64String([.. Convert.FromBase64String(key.PublicKey), 0]);
        Assert.Null(AccountKey.Verify(paddedKey, signature, "challenge", "varnolo.example"));

        // An attacker who relays the challenge to a player's game can also fake the Host header, so the header proves nothing.
        var address = new Uri(_server.Addresses.First());
        Assert.Null(await Refusal(SignIn(address.Authority)));
        // The header and the signed address agree here, and even the port is right, but the server
        // doesn't know the name.
        Assert.Equal(CloudError.Unauthenticated, await Refusal(SignIn($"elsewhere.example:{address.Port}")));

        async Task SignIn(string address)
        {
            await using var connection = CreateConnection(options => options.Headers["Host"] = address);
            // The class name is needed because this local function hides the method of the same
            // name.
            await FileServerTests.SignIn(connection, key, address);
        }
    }

    /// <summary>
    /// Signs in by hand. The server issues a challenge, the client signs it together with the
    /// address it believes it is talking to, and then sends the public key, signature and address.
    /// ReadResponse throws a CloudException if the server refuses, so callers can pass the task to
    /// Refusal. The connection must not have been started yet.
    /// </summary>
    private static async Task SignIn(HubConnection connection, AccountKey key, string address)
    {
        await connection.StartAsync(Stop);
        var challenge = await connection.InvokeAsync<string>(CloudWire.Greet, Stop);
        CloudWire.ReadResponse(await connection.InvokeAsync<string>(CloudWire.SignIn, key.PublicKey, key.Sign(challenge, address), address, Stop));
    }

    /// <summary>Behind a reverse proxy, operators often forget --name, and players are only told that the server can't be reached.</summary>
    [Fact]
    public async Task The_operator_learns_that_players_from_the_internet_use_an_unknown_address()
    {
        using var log = new ErrorLog();
        using var key = AccountKey.Create();
        await using var connection = CreateConnection(static options =>
        {
            // These headers are what a reverse proxy adds. They make the local connection look
            // like one that came from the internet by https.
            options.Headers["X-Forwarded-For"] = "203.0.113.1";
            options.Headers["X-Forwarded-Proto"] = "https";
        });
        Assert.Equal(CloudError.Unauthenticated, await Refusal(SignIn(connection, key, "club.example")));
        await log.WaitFor("check --name", Stop);
    }

    [Fact]
    public async Task Only_https_is_accepted_outside_the_local_network()
    {
        using var log = new ErrorLog();
        using var connection = new ServerConnection([new("http://203.0.113.1:5170")], AccountKey.Create(), new());
        // Begin doesn't report a failure to its caller, so the test has to look for the reason in
        // the log.
        connection.Begin();
        await log.WaitFor("203.0.113.1:5170/: Servers outside this machine's network must use https", Stop);
        Assert.False(connection.IsConnected);
    }

    [Theory]
    [InlineData(HttpTransportType.LongPolling)]
    [InlineData(HttpTransportType.WebSockets)]
    public async Task Clients_must_connect_by_websocket_without_negotiation(HttpTransportType transport)
    {
        await using var connection = CreateConnection(options =>
        {
            // CreateConnection skips negotiation, and this turns it on again. In the WebSocket
            // case the transport is allowed, so only the negotiation can be what fails.
            options.SkipNegotiation = false;
            options.Transports = transport;
        });
        await Assert.ThrowsAnyAsync<Exception>(() => connection.StartAsync(Stop));
    }

    /// <summary>If web pages could connect, any page that a friend opens could pose as a player.</summary>
    [Fact]
    public async Task Web_pages_cannot_connect_to_the_server()
    {
        // Browsers add this header to WebSocket requests, and a page can't remove it. The other
        // tests connect without it.
        await using var connection = CreateConnection(static options => options.Headers["Origin"] = "https://elsewhere.example");
        await Assert.ThrowsAnyAsync<Exception>(() => connection.StartAsync(Stop));
    }

    [Fact]
    public async Task A_call_with_missing_arguments_gets_an_error_code()
    {
        await using var connection = CreateConnection();
        await connection.StartAsync(Stop);
        Assert.Equal(CloudError.InvalidArgument, await Refusal(Ask()));

        // The missing arguments must produce an ordinary response with a code in it, which
        // ReadResponse turns into an exception. A SignalR error would have no such code.
        async Task Ask() => CloudWire.ReadResponse(await connection.InvokeAsync<string>(CloudWire.Ask, null, null, Stop));
    }

    /// <summary>The server keeps parts of each call in memory until the client has received the response, so calls must be small.</summary>
    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(1000, 0, true)]
    [InlineData(1, 1000, true)]
    [InlineData(1, 0, true, ""","streamIds":["a"]""")]
    [InlineData(1, 0, true, ""","type":77""")]
    public async Task An_oversized_or_unusual_call_ends_the_connection(int idLength, int extraNameLength, bool endsConnection, string extraJson = "")
    {
        // In SignalR's JSON protocol, each message ends with the character 0x1E. Type 1 is a call,
        // 3 the response to a call and 7 the end of the connection.
        const string Separator = "\u001e", ResponseType = "\"type\":3", CloseType = "\"type\":7";
        using var socket = new ClientWebSocket();
        await socket.ConnectAsync(new($"{_server.Addresses.First().Replace("http", "ws")}{CloudWire.Route}"), Stop);
        var callId = new string('1', idLength);
        var method = CloudWire.Greet + new string('x', extraNameLength);
        // The message is written by hand because the client library wouldn't produce these ids and
        // fields. Only the first case is an ordinary call. The others have a long id, a long
        // method name, a list of streams or a second type.
        var call = $$"""{"type":1,"invocationId":"{{callId}}","target":"{{method}}","arguments":[]{{extraJson}}}""";
        // The handshake has to come before the call, but both may travel in one frame.
        var messages = """{"protocol":"json","version":1}""" + Separator + call + Separator;
        await socket.SendAsync(Encoding.UTF8.GetBytes(messages), WebSocketMessageType.Text, true, Stop);
        var received = "";
        var buffer = new byte[4096];
        // A message can arrive in pieces, and others can come first, so the text is collected
        // until it contains a response or a close message.
        while (!received.Contains(ResponseType) && !received.Contains(CloseType))
            received += Encoding.UTF8.GetString(buffer.AsSpan(0, (await socket.ReceiveAsync(buffer, Stop)).Count));
        Assert.Equal(endsConnection, received.Contains(CloseType));
    }

    [Fact]
    public async Task A_long_message_before_signing_in_ends_the_connection()
    {
        using var socket = new ClientWebSocket();
        await socket.ConnectAsync(new($"{_server.Addresses.First().Replace("http", "ws")}{CloudWire.Route}"), Stop);
        // The handshake is the first thing the server reads, before any method can check the size
        // of its arguments. So the limit must already apply to it.
        var handshake = $$"""{"protocol":"json","version":1,"more":"{{new string('x', 100_000)}}"}""" + "\u001e";
        // Depending on when the server closes the connection, either the sending or the receiving
        // fails, so both belong inside.
        await Assert.ThrowsAnyAsync<WebSocketException>(async () =>
        {
            await socket.SendAsync(Encoding.UTF8.GetBytes(handshake), WebSocketMessageType.Text, true, Stop);
            await socket.ReceiveAsync(new byte[10], Stop);
        });
    }

    /// <summary>The library handles each WebSocket frame individually. Two million a second would keep two processors busy.</summary>
    [Theory]
    [InlineData(0x89, "a ping")]
    [InlineData(0x8a, "a pong without a ping")]
    [InlineData(0x81, "an empty text")]
    public async Task A_flood_of_empty_frames_closes_the_connection_but_large_saves_do_not(byte frame, string _)
    {
        // Will hold the raw stream beneath the WebSocket. ClientWebSocket offers no way to send
        // such frames, so the test writes their bytes there itself.
        Stream? stream = null;
        using var http = new HttpMessageInvoker(new SocketsHttpHandler
        {
            PlaintextStreamFilter = (context, _) => ValueTask.FromResult(stream = context.PlaintextStream),
        });
        await using var connection = CreateConnection(options => options.WebSocketFactory = async (context, stop) =>
        {
            var socket = new ClientWebSocket();
            await socket.ConnectAsync(context.Uri, http, stop);
            return socket;
        });
        // With regular keep-alive messages, the connection can't end because of the client's
        // silence, only because of the flood.
        connection.KeepAliveInterval = CloudWire.KeepAlive;
        using var key = AccountKey.Create();
        await SignIn(connection, key, new Uri(_server.Addresses.First()).Authority);
        // These are 4 million characters in a few large messages. If they ended the connection,
        // InvokeAsync would throw. The responses aren't examined, as the text isn't a valid
        // request.
        for (var i = 0; i < 8; i++) await connection.InvokeAsync<string>(CloudWire.Ask, nameof(CloudRequest.Write), new string('x', 500_000), Stop);

        // The first byte holds the final-frame bit and the kind of frame, 0x80 means masked with a
        // length of zero, and four bytes of mask follow. The 50,000 frames are only 300,000 bytes,
        // far less than the saves above, so the server has to count frames, not bytes.
        byte[] emptyFrame = [frame, 0x80, 0, 0, 0, 0];
        // The connection may end before all frames are sent.
        await Record.ExceptionAsync(() => stream!.WriteAsync(Enumerable.Repeat(emptyFrame, 50_000).SelectMany(static bytes => bytes).ToArray(), Stop).AsTask());
        await Wait.Until(() => connection.State == HubConnectionState.Disconnected, Stop);
    }

    [Fact]
    public async Task Reads_do_not_wait_for_writes()
    {
        var cloud = await Connect("anna");
        await cloud.Documents.Set(Saves.Child("anna"), new { });
        using var mayFinish = new ManualResetEventSlim();
        var writing = _database.Run(session =>
        {
            // A change takes SQLite's write lock, which is held until this function returns.
            session.Execute("DELETE FROM heartbeat");
            return mayFinish.Wait(Timeout, Stop);
        });
        // The writer gives up after Timeout. The read gets only half of that, so a read that had
        // to wait for the writer can't pass.
        Assert.True((await cloud.Documents.Read(Saves.Child("anna"), Stop).WaitAsync(Timeout / 2, Stop)).Exists);
        mayFinish.Set();
        await writing;
    }

    [Fact]
    public async Task An_account_can_have_at_most_five_players()
    {
        var anna = (await Connect("anna")).Documents;
        var refusals = new List<CloudError?>();
        // The players anna0 to anna4 are accepted, and the sixth, anna5, is refused.
        for (var i = 0; i < 6; i++) refusals.Add(await Refusal(anna.Set(Saves.Child($"anna{i}"), new { })));
        Assert.Equal([null, null, null, null, null, CloudError.PermissionDenied], refusals);
    }

    [Fact]
    public async Task An_accounts_storage_is_limited()
    {
        var anna = (await Connect("anna")).Documents;
        // Two saves make 300,000 characters and fit, but a third would make 450,000.
        var save = new { x = new string('x', 150_000) };
        var refusals = new List<CloudError?>();
        for (var i = 0; i < 3; i++) refusals.Add(await Refusal(anna.Set(Saves.Child($"anna{i}"), save)));
        // This document is empty, so only its long path can count against the account.
        var session = CloudPath.Of("user_sessions", "anna0", "sessions", new string('x', 500));
        refusals.Add(await Refusal(anna.Set(session, new { })));
        Assert.Equal([null, null, CloudError.InvalidArgument, CloudError.InvalidArgument], refusals);
    }

    [Fact]
    public async Task Ids_created_offline_are_reserved_for_their_player()
    {
        string[] ids;
        // Has no database, but uses the same JSON file as Open("anna"). Connecting as anna later
        // therefore continues this account. It is disposed first, so that only one cloud uses the
        // file at a time.
        using (var offlineCloud = new EmbeddedCloud(null, Path.Combine(_folder, "anna.json")))
        {
            await offlineCloud.Account.SignInAnonymously(Stop);
            // A player created offline can have either the account's id or one derived from the
            // installation.
            ids = [offlineCloud.Account.CurrentUser!.Id, $"offline_{await offlineCloud.Account.GetInstallationId()}_1"];
        }
        var eve = (await Connect("eve")).Documents;
        // Eve tries first, while the server has not yet seen anna. The ids alone must show that
        // they aren't hers.
        foreach (var id in ids) Assert.Equal(CloudError.PermissionDenied, await Refusal(eve.Set(Saves.Child(id), new { })));
        var anna = (await Connect("anna")).Documents;
        foreach (var id in ids) Assert.Null(await Refusal(anna.Set(Saves.Child(id), new { })));
    }

    [Fact]
    public async Task An_account_is_matched_with_only_one_stranger_at_a_time()
    {
        var eve = (await Connect("eve")).Documents;
        var ada = (await Connect("ada")).Documents;
        var bo = (await Connect("bo")).Documents;
        // Eve has two players, who both search.
        await Search(eve, "Eva");
        // Her two players must not be matched with each other, or Ada would find nobody.
        await Search(eve, "Eve");
        await Search(ada, "Ada");
        Assert.True(await IsMatched(ada, "Ada"));

        // Neither her other player nor a new search gives her a second match.
        await Search(eve, "Eva");
        await Search(bo, "Bo");
        Assert.False(await IsMatched(bo, "Bo"));
        // Bo is already waiting now, so both orders are covered: Eva searching before him and
        // after him.
        await Search(eve, "Eva");
        Assert.False(await IsMatched(bo, "Bo"));

        // An empty room code means a search for a stranger. Entering the queue triggers the
        // matching, and the result appears under the player's own name in player_matches.
        static Task Search(IDocumentStore documents, string player) => documents.Set(CloudPath.Of("match_queue", player), new { room_code = "" });
        static async Task<bool> IsMatched(IDocumentStore documents, string player) =>
            (await documents.Read(CloudPath.Of("player_matches", player), Stop)).Exists;
    }

    [Fact]
    public async Task One_request_cannot_change_both_a_save_and_matchmaking_data()
    {
        var anna = (await Connect("anna")).Documents;
        Assert.Equal(
            CloudError.InvalidArgument,
            await Refusal(anna.Write([DocumentWrite.Set(Saves.Child("anna"), new { }), DocumentWrite.Delete(CloudPath.Of("player_matches", "anna"))], Stop)));
    }

    [Fact]
    public async Task Players_with_overlong_ids_cannot_enter_the_queue()
    {
        var anna = (await Connect("anna")).Documents;
        // The longest id allowed has 128 characters, so both sides of the limit are tested.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Set(CloudPath.Of("match_queue", new string('a', 129)), new { room_code = "" })));
        Assert.Null(await Refusal(anna.Set(CloudPath.Of("match_queue", new string('a', 128)), new { room_code = "" })));
    }

    /// <summary>Each change rewrites the whole save, so a crowd could fill the disk with very short requests.</summary>
    [Fact]
    public async Task Frequent_small_changes_to_a_large_save_are_rejected()
    {
        var anna = (await Connect("anna")).Documents;
        await anna.Set(Saves.Child("anna"), new { Text = new string('a', 370_000) });
        // Each merge writes a different number, so it is a real change. The loop runs until the
        // first refusal. Between 5 and 15 merges amount to about 1.9 to 5.6 million characters
        // rewritten.
        var changes = 0;
        while (await Refusal(anna.Merge(Saves.Child("anna"), new { Number = changes })) == null) changes++;
        Assert.InRange(changes, 5, 15);
    }

    /// <summary>Games only resend moves and renew their listeners if the cloud is unavailable, not after other errors.</summary>
    [Fact]
    public async Task Requests_fail_as_unavailable_when_the_server_disconnects()
    {
        using var connection = new ServerConnection([new(_server.Addresses.First())], AccountKey.Create(), new());
        await connection.Connect(Stop);
        // The server ends the connection because of this message, while the 500,000 characters in
        // the flood test are still accepted. The request then waits for a response that can't come
        // and must fail with this code.
        Assert.Equal(CloudError.Unavailable, await Refusal(connection.Request(CloudRequest.Read, new { path = new string('x', 600_000) }, Stop)));
    }

    /// <summary>If these clients stayed connected, they could leave any number of unfinished messages in the server's memory.</summary>
    [Fact]
    public async Task Clients_that_send_no_keep_alive_messages_are_disconnected()
    {
        await using var connection = CreateConnection();
        // This has to be longer than the silence that the server tolerates, or the client would
        // keep itself connected.
        connection.KeepAliveInterval = TimeSpan.FromMinutes(1);
        var closed = new TaskCompletionSource();
        // Registered before the start, so that an early end isn't missed.
        connection.Closed += _ =>
        {
            closed.TrySetResult();
            return Task.CompletedTask;
        };
        await connection.StartAsync(Stop);
        // Shows that the connection works, so the later end is due to silence and not to a failed
        // start.
        await connection.InvokeAsync<string>(CloudWire.Greet, Stop);
        await closed.Task.WaitAsync(CloudWire.SilenceTimeout * 2, Stop);
    }

    [Fact]
    public async Task Players_missing_from_the_database_are_automatically_signed_in_again()
    {
        var anna = await Connect("anna");
        // The connection stays open, but the server no longer finds the account that belongs to
        // it.
        await _database.Run(static session => session.Execute("DELETE FROM accounts"));
        await Wait.UntilSuccessful(async () =>
        {
            // Requests may be refused until the client has signed in again. Throwing makes
            // UntilSuccessful try once more.
            if (await Refusal(anna.Documents.Set(Saves.Child("anna"), new { })) != null) throw new CloudException(CloudError.Unavailable, "Not yet");
        });
    }

    [Fact]
    public async Task Database_problems_are_logged_for_the_operator()
    {
        using var log = new ErrorLog();
        var anna = (await Connect("anna")).Documents;
        // Saves with a multiplayerProfile also store a card, so the next write fails inside the
        // database. The player only gets a general code, and the cause goes to the log.
        await _database.Run(static session => session.Execute("DROP TABLE cards"));
        Assert.Equal(CloudError.Internal, await Refusal(anna.Set(Saves.Child("anna"), new { multiplayerProfile = new { Name = "Anna" } })));
        await log.WaitFor("no such table: cards", Stop);
    }

    [Fact]
    public async Task A_server_waits_until_its_damaged_file_has_been_replaced()
    {
        // A file and server of its own, as the server from the constructor already has a good file
        // open.
        var file = Path.Combine(_folder, "damaged.db");
        await File.WriteAllTextAsync(file, "This is not a database", Stop);
        using var log = new ErrorLog();
        // Not awaited yet, because the start can't finish while the file is damaged.
        var start = CloudServer.Start(new(["http://127.0.0.1:0"], File: file));
        await log.WaitFor("file is not a database", Stop);
        // An embedded cloud moves a damaged file aside and creates a new one. A server must leave
        // that decision to the operator.
        Assert.Equal("This is not a database", await File.ReadAllTextAsync(file, Stop));
        // Plays the part of the operator. The waiting start must notice this without being called
        // again.
        File.Delete(file);
        await (await start.WaitAsync(Timeout, Stop)).DisposeAsync();
    }

    /// <summary>Operators who have closed the window back up the file without its journal.</summary>
    [Fact]
    public async Task The_file_is_complete_when_the_servers_window_has_been_closed()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Needs Linux commands");
        var file = Path.Combine(_folder, "window.db");
        var program = Path.Combine(AppContext.BaseDirectory, "Varnolo.Server");
        // The signal may be ignored in this process, and the server would inherit that.
        string[] arguments = ["--default-signal=HUP", program, "--at", "http://127.0.0.1:0", "--file", file];
        using var server = Process.Start(new ProcessStartInfo("env", arguments) { RedirectStandardOutput = true })!;
        // The line that mentions Control+C shows that the server is running. The loop also ends if
        // the output does, so a server that fails to start doesn't block it.
        while (await server.StandardOutput.ReadLineAsync(Stop) is { } line && !line.Contains("Control+C")) { }
        // While this journal exists, the main file alone may lack the latest changes.
        await Wait.Until(() => File.Exists(file + "-wal"), Stop);
        // With a long journal, the server takes a while to stop.
        using (var admin = new CloudAdmin(file)) await admin.PutFile("long", new byte[3_000_000]);
        // A closing terminal can send the signal again while the server is stopping.
        Process.Start("sh", ["-c", $"for i in $(seq 100000); do kill -HUP {server.Id} 2>/dev/null || break; done"]).Dispose();
        await server.WaitForExitAsync(Stop).WaitAsync(Timeout, Stop);
        // A process killed by the signal would return a different code. SQLite deletes the journal
        // when the last connection is closed and its content is in the main file, so its absence
        // shows that the file is complete.
        Assert.Equal(0, server.ExitCode);
        Assert.False(File.Exists(file + "-wal"));
    }

    /// <summary>Without a timeout, a search for a match could last until the game is closed.</summary>
    [Fact]
    public async Task A_server_that_does_not_respond_counts_as_unavailable()
    {
        var address = new Uri(_server.Addresses.First());
        // The address is listed twice, so that moving on to the next server leads back to this
        // one. The short timeout keeps the database lock below brief.
        using var connection = new ServerConnection([address, address], AccountKey.Create(), new(), responseTimeout: TimeSpan.FromMilliseconds(100));
        var connectionCount = 0;
        // Registered before the first connection, which therefore counts as 1. The reconnection
        // makes it 2.
        connection.OnConnected += () => connectionCount++;
        await connection.Connect(Stop);
        var save = CloudWire.From(DocumentWrite.Set(Saves.Child(connection.Account), new { }));
        var request = new { reads = (object[])[], writes = (object[])[save] };
        // This call keeps the database locked, so the server can't write the document and doesn't respond.
        var failure = await _database.Run(_ => Record.ExceptionAsync(() => connection.Request(CloudRequest.Write, request, Stop)).Result);
        Assert.Equal(CloudError.Unavailable, Assert.IsType<CloudException>(failure).Code);
        // Distinguishes a timeout from a lost connection, which would have the same code.
        Assert.IsAssignableFrom<OperationCanceledException>(failure.InnerException);
        // Another server may be available, so the game reconnects.
        await Wait.Until(() => connectionCount == 2, Stop);
    }

    /// <summary>Players who tap PLAY have to wait until the connection attempt has failed.</summary>
    [Fact]
    public async Task Connecting_to_a_server_known_to_be_offline_fails_quickly()
    {
        // Nothing listens on this port, so the first attempt fails and the server is known to be
        // offline.
        using var connection = new ServerConnection([new("http://127.0.0.1:1")], AccountKey.Create(), new());
        Assert.Equal(CloudError.Unavailable, await Refusal(connection.Connect(Stop)));
        await Task.Delay(500, Stop);
        var stopwatch = Stopwatch.StartNew();
        Assert.Equal(CloudError.Unavailable, await Refusal(connection.Connect(Stop)));
        // The second attempt must not sit through a long pause between retries before it reports
        // the failure.
        Assert.InRange(stopwatch.Elapsed.TotalSeconds, 0, 3);
    }

    [Fact]
    public async Task Overlong_read_requests_are_rejected()
    {
        using var connection = new ServerConnection([new(_server.Addresses.First())], AccountKey.Create(), new());
        await connection.Connect(Stop);
        // The first path is long, with 200,011 characters. The second has only 211 but about a
        // hundred parts, so the depth has to be limited as well as the length.
        Assert.Equal(
            [CloudError.InvalidArgument, CloudError.InvalidArgument],
            [
                await Refusal(connection.Request(CloudRequest.Read, new { path = "user_saves/" + string.Concat(Enumerable.Repeat("a/", 100_000)) }, Stop)),
                await Refusal(connection.Request(CloudRequest.Read, new { path = "user_saves/" + string.Concat(Enumerable.Repeat("a/", 100)) }, Stop)),
            ]);
    }

    [Fact]
    public async Task A_server_run_by_a_friend_cannot_change_saves_rewards_or_settings()
    {
        var basePath = Path.Combine(_folder, "dora");
        using var ownCloud = new EmbeddedCloud($"{basePath}.db", $"{basePath}.json", _conditions);
        // Combines the player's own cloud, which holds what only they may change, with a friend's
        // server, which is used to meet others.
        using var cloud = new FriendsCloud(ownCloud, new([new(_server.Addresses.First())], ownCloud, _conditions));
        await cloud.Account.SignInAnonymously(Stop);
        Assert.Equal(CloudStatus.Available, await cloud.Check(Stop));
        var id = cloud.Account.CurrentUser!.Id;
        // Plants a setting, a reward and a save for this player on the friend's server. None of
        // them may show up in the reads below.
        await _database.Run(session =>
        {
            session.Execute("INSERT INTO remote_values (key, text) VALUES ('features', 'locked')");
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of("player_rewards", id), new { Rewards = "poison" }));
            new DocumentTable(session).Write(DocumentWrite.Set(Saves.Child(id), new { WalletData = "empty" }));
            return true;
        });
        Assert.Empty(await cloud.FetchRemoteValues(Stop));
        Assert.False((await cloud.Documents.Read(CloudPath.Of("player_rewards", id), Stop)).Exists);
        Assert.False((await cloud.Documents.Read(Saves.Child(id), Stop)).Exists);

        // The save must go to the player's own cloud, and only the card to the friend's server.
        // Anna can see the name there, while the wallet on the server remains "empty".
        await cloud.Documents.Merge(Saves.Child(id), new { WalletData = "full", multiplayerProfile = new Card { Name = "Dora" } });
        Assert.True((await cloud.Documents.Read(Saves.Child(id), Stop)).TryGet<string>("WalletData", out var wallet) && wallet == "full");
        var anna = await Connect("anna");
        var card = await anna.Documents.Read(CloudPath.Of("player_cards", id), Stop);
        Assert.True(card.TryGet<string>("multiplayerProfile.Name", out var name) && name == "Dora");
        Assert.Equal("empty", await _database.Run(session => new DocumentTable(session).Read(Saves.Child(id)).Fields!["WalletData"]));

        // The game created this ID offline. Even if a friend's server says that it belongs to somebody else, the player can still save under it.
        var offlineId = $"offline_{id}_1";
        // Makes the server claim that the id belongs to eve, so that it refuses the player's card.
        await _database.Run(session => session.Execute("INSERT INTO players (id, account) VALUES ($0, 'eve')", offlineId));
        Assert.Null(await Refusal(cloud.Documents.Merge(Saves.Child(offlineId), new { multiplayerProfile = new Card { Name = "Dora" } })));
    }

    [Fact]
    public async Task Attempts_to_guess_room_codes_are_limited()
    {
        const int Limit = 10;
        var cloud = await Connect("anna");
        // A search that finds no room still succeeds, so Refusal gives null. It counts as an
        // attempt all the same, and the eleventh is refused.
        for (var i = 0; i < Limit; i++) Assert.Null(await Refusal(FindRoom($"CODE{i}")));
        Assert.Equal(CloudError.Unavailable, await Refusal(FindRoom("CODE")));

        // Neither entering rooms nor writing the path differently gets around the limit.
        using var connection = new ServerConnection([new(_server.Addresses.First())], AccountKey.Create(), new());
        // This is a different account, which has ten attempts of its own although anna's are used
        // up.
        await connection.Connect(Stop);
        // Trying to enter a room that doesn't exist also reveals whether a code is right, so it
        // uses up attempts too. Each code ends in a different letter from the permitted ones.
        for (var i = 0; i < Limit; i++) Assert.Equal(CloudError.NotFound, await Refusal(EnterRoom($"GUESS{MatchQueue.RoomCodeLetters[i]}")));
        // %5F is an encoded underscore, so this path leads to match_queue as well. Counting the
        // results would tell as much as reading them.
        var query = new { path = "/match%5Fqueue", filters = (object[])[(object[])["room_code", 0, "CODE"]] };
        Assert.Equal(CloudError.Unavailable, await Refusal(connection.Request(CloudRequest.Count, query, Stop)));
        // Anna has no attempts left, yet the code is InvalidArgument, so the invalid character is
        // noticed before the limit applies.
        Assert.Equal(CloudError.InvalidArgument, await Refusal(cloud.Documents.Set(CloudPath.Of("match_queue", "anna"), new { room_code = "a\0" })));

        Task FindRoom(string code) =>
            cloud.Documents.Find(new DocumentQuery(CloudPath.Of("match_queue")).Where("room_code", Comparison.Equal, code), Stop);

        Task EnterRoom(string code)
        {
            var entry = DocumentWrite.Set(CloudPath.Of("match_queue", "cy"), new { room_code = code });
            return connection.Request(CloudRequest.Write, new { reads = (object[])[], writes = (object[])[CloudWire.From(entry)] }, Stop);
        }
    }
}
