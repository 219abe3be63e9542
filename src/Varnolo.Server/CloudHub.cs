using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>The methods that games can call. A connection signs in once and stays with that user.</summary>
sealed class CloudHub(
    ICloudDatabase database,
    ChangeNotifier changeNotifier,
    Limits limits,
    ConnectionLimits connectionLimits,
    Presence presence,
    OwnAddresses addresses,
    RemoteValues values) : Hub
{
    private const string Challenge = "challenge", Account = "account", OwnLocks = "own locks", ConnectedSince = "since";

    /// <summary>How many of a player's own locks are remembered for each connection, and the maximum length of their names.</summary>
    private const int MaxCachedLocks = 10, MaxCachedLockLength = 200;

    /// <summary>Handles a request of one kind.</summary>
    /// <returns>The response, or a <see cref="ResponseText"/> if it has already been serialised.</returns>
    private delegate Task<object?> RequestHandler(CloudHub hub, string account, IReadOnlyDictionary<string, object?> input);

    private sealed record ResponseText(string Text);

    private static readonly Dictionary<string, RequestHandler> RequestHandlers = new()
    {
        [nameof(CloudRequest.Read)] = static (hub, account, input) => hub.Query(
            account, access => new ResponseText(CloudWire.WriteResponse(access.ReadTexts(GetPath(input), isCollection: false)[0]))),
        [nameof(CloudRequest.Find)] = static (hub, account, input) => hub.Query(
            account, access => new ResponseText(CloudWire.WriteResponse(access.Find(CloudWire.ToQuery(input), CloudWire.ToChange)))),
        [nameof(CloudRequest.Count)] = static (hub, account, input) => hub.Query(account, access => access.Count(CloudWire.ToQuery(input))),
        [nameof(CloudRequest.Players)] = static (hub, account, _) => hub.Query(account, static access => access.Players.FindAll()),
        [nameof(CloudRequest.Write)] = static (hub, account, input) => hub.Write(account, input),
        [nameof(CloudRequest.Call)] = static (hub, account, input) => hub.Call(account, input),
        [nameof(CloudRequest.Values)] = static async (hub, _, _) => new ResponseText(await hub.Values.GetAnswer()),
        [nameof(CloudRequest.File)] = static async (hub, account, input) =>
            await hub.Database.Query(session => hub.Limits.Measure(account, () => session.Query(
                    "SELECT content FROM files WHERE path = $0", static row => (byte[])row.GetValue(0), input.Get<string>("path")))) is [var content]
                ? Convert.ToBase64String(content)
                : throw new CloudException(CloudError.NotFound, "File not found in the cloud"),
        [nameof(CloudRequest.Listen)] = static (hub, account, input) => hub.Listen(account, input, isCollection: false),
        [nameof(CloudRequest.ListenAll)] = static (hub, account, input) => hub.Listen(account, input, isCollection: true),
        [nameof(CloudRequest.End)] = static (hub, _, input) =>
        {
            hub.ChangeNotifier.End(hub.Context.ConnectionId, input.Get<long>("number"));
            return Task.FromResult<object?>(true);
        },
    };

    private int _requestLength;
    private CancellationToken _cancellation;
    private IDisposable? _unreceivedAnswer;
    private PrioritySemaphore.Lease? _answerSpace;

    // The request handlers are static, so they can't use the constructor's parameters.
    private ICloudDatabase Database => database;
    private ChangeNotifier ChangeNotifier => changeNotifier;
    private Limits Limits => limits;
    private RemoteValues Values => values;

    /// <summary>Returns a random string that the game must sign to prove which account it has.</summary>
    public string Greet()
    {
        var challenge = RandomNumberGenerator.GetHexString(64, lowercase: true);
        Context.Items[Challenge] = challenge;
        return challenge;
    }

    /// <param name="address">The server address that the game connected to. Signatures for other addresses are refused.</param>
    public Task<string> SignIn(string publicKey, string signature, string address) => Answer(async () =>
    {
        var http = Context.GetHttpContext()!;
        var maySignIn = Context.Items.Remove(Challenge, out var challenge) && !Context.Items.ContainsKey(Account);
        if (!addresses.Contains(address, http)) throw addresses.Refuse(address, http);
        if (!maySignIn || AccountKey.Verify(publicKey, signature, (string)challenge!, address) is not { } account)
            throw new CloudException(CloudError.Unauthenticated, "Invalid sign-in");
        var isRegistered = await database.Query(session => session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, account).Count > 0);
        if (!isRegistered)
        {
            connectionLimits.CountNewAccount(http.Connection.RemoteIpAddress);
            await database.Run(session => session.Execute(
                "INSERT INTO accounts (id, secret) VALUES ($0, $1) ON CONFLICT (id) DO NOTHING", account, Convert.FromBase64String(publicKey)));
        }
        Context.ConnectionAborted.Register(connectionLimits.ReserveConnection(account).Dispose);
        Context.Items[OwnLocks] = new ConcurrentDictionary<string, bool>();
        Context.Items[ConnectedSince] = presence.Arrive(account);
        http.Items[StrictProtocol.AccountItem] = account;
        Context.Items[Account] = account;
        ConnectionLimits.RecordSignIn(http);
        return CloudWire.WriteResponse(account);
    });

    public async Task<string> Ask(string kind, string request)
    {
        var account = Context.Items.TryGetValue(Account, out var item) ? (string?)item : null;
        var answer = await Answer(async () =>
        {
            if (account == null) throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
            if (!RequestHandlers.TryGetValue(kind, out var handle)) throw new CloudException(CloudError.InvalidArgument, "Unknown request");
            limits.Count(account, kind, request.Length);
            // Don't parse the request before its turn: as text, it takes up far less memory than the parsed objects.
            var cancellation = new CancellationTokenSource();
            using var queuedRequest = limits.CountQueued(account, request.Length, cancellation.Cancel);
            var isWriting = kind is nameof(CloudRequest.Write) or nameof(CloudRequest.Call);
            using var turn = await limits.WaitForTurn(account, isWriting, cancellation.Token);
            // Long writes may have to wait here, before they take up memory that others need.
            using var writerLease = isWriting && Limits.IsLong(request.Length)
                ? await limits.WaitIfBusy(account, isWriting, request.Length, cancellation.Token)
                : null;
            using var parsingSpace = await limits.WaitForMemory(account, request.Length, cancellation.Token);
            var input = request == "null" ? new Dictionary<string, object?>() : CloudWire.ReadMap(request);
            limits.Count(account, kind, input);
            _answerSpace = await limits.WaitToSend(account, kind, input, cancellation.Token);
            // Acquire this lease last, so that players only occupy one while they use the database.
            using var readerLease = isWriting ? null : await limits.WaitIfBusy(account, isWriting, request.Length, cancellation.Token);
            _requestLength = request.Length;
            _cancellation = cancellation.Token;
            try
            {
                var result = await handle(this, account, input);
                return result is ResponseText response ? response.Text : CloudWire.WriteResponse(result);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unauthenticated)
            {
                // The database has been restored to a time before this account existed. The game reconnects and signs in again.
                Context.Abort();
                throw;
            }
        });
        _answerSpace?.KeepOnly(answer.Length);
        if (account != null)
        {
            var isFromOperator = kind is nameof(CloudRequest.Values) or nameof(CloudRequest.File);
            _unreceivedAnswer = limits.CountSent(account, answer.Length, GetDisconnectAction(), isFromOperator);
        }
        return answer;
    }

    public override Task OnDisconnectedAsync(Exception? exception)
    {
        changeNotifier.EndAll(Context.ConnectionId);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Releases the memory that was reserved for the call's response. The library creates a hub for each call, and disposes it when the game has received the
    /// response.
    /// </summary>
    protected override void Dispose(bool disposing)
    {
        _unreceivedAnswer?.Dispose();
        _answerSpace?.Dispose();
        base.Dispose(disposing);
    }

    private Action GetDisconnectAction() => ConnectionLimits.GetDisconnectAction(Context.GetHttpContext()!);

    private static CloudPath GetPath(IReadOnlyDictionary<string, object?> input) => CloudPath.Parse(input.Get<string>("path"));

    private static async Task<string> Answer(Func<Task<string>> work)
    {
        try
        {
            return await work();
        }
        catch (CloudException exception)
        {
            // Players can't fix a damaged database or a missing permission, so the operator has to know.
            if (exception.Code == CloudError.Internal) Log.Warning($"[CloudHub] A request failed: {exception.Message}");
            return CloudWire.WriteFailure(exception);
        }
        catch (OperationCanceledException)
        {
            return CloudWire.WriteFailure(new(CloudError.Unavailable, "The server has too many requests to answer"));
        }
        catch (ObjectDisposedException)
        {
            // Don't log this, or there would be a long entry for every player who disconnects while signing in.
            return CloudWire.WriteFailure(new(CloudError.Unavailable, "The connection is closed"));
        }
        catch (Exception exception)
        {
            // Handle the exception here. The library would log a whole page each time, so anybody who can provoke the error could fill the disk.
            Log.Warning($"[CloudHub] A request failed unexpectedly: {exception}");
            return CloudWire.WriteFailure(new(CloudError.Internal, "Internal server error"));
        }
    }

    private Task<object?> Query(string account, Func<Access, object?> query) =>
        database.Query(session => limits.Measure(account, () => query(new(session, account))));

    private async Task<object?> RunTransaction(string account, Func<CloudSession, Access, object?> work, IReadOnlyCollection<string> locks)
    {
        await CheckLocks(account, locks);
        // Short writes haven't waited yet, because it's only known now whether they are moves or searches.
        using var writerLease = Limits.IsLong(_requestLength)
            ? null
            : await limits.WaitIfBusy(account, isWriting: true, _requestLength, _cancellation, isSearching: locks.Contains(CloudLocks.Queue));
        return await database.Run(
            session =>
            {
                session.CallerConnectedSince = session.Now.ToDateTime() - Stopwatch.GetElapsedTime((long)Context.Items[ConnectedSince]!);
                try
                {
                    return limits.Measure(account, () => work(session, new(session, account)));
                }
                finally
                {
                    // Also count data that is rolled back, because the database keeps it for a while.
                    limits.CountWritten(account, session.Written);
                }
            },
            locks);
    }

    /// <summary>Refuses locks on other players' data and matches. Otherwise players could block others by locking data that they may not even change.</summary>
    private async Task CheckLocks(string account, IReadOnlyCollection<string> locks)
    {
        var ownLocks = (ConcurrentDictionary<string, bool>)Context.Items[OwnLocks]!;
        var unknownLocks = locks.Where(name => name != CloudLocks.Queue && !ownLocks.ContainsKey(name)).ToList();
        if (unknownLocks.Count == 0) return;
        if (ownLocks.Count >= MaxCachedLocks) ownLocks.Clear();
        await Query(account, access =>
        {
            foreach (var name in unknownLocks)
            {
                var ownership = access.Players.FindLockOwnership(name);
                if (ownership == Ownership.Foreign) throw new CloudException(CloudError.PermissionDenied, $"This account may not change {name}");
                // The owner of a lock never changes, so the result can be cached.
                if (ownership == Ownership.Own && name.Length <= MaxCachedLockLength) ownLocks[name] = true;
            }
            return null;
        });
    }

    private async Task<object?> Write(string account, IReadOnlyDictionary<string, object?> input)
    {
        var reads = input.Get<IReadOnlyList<object?>>("reads").Select(static read =>
            CloudWire.Get<IReadOnlyList<object?>>(read) is [string path, long version]
                ? (CloudPath.Parse(path), version)
                : throw new CloudException(CloudError.InvalidArgument, "Invalid read request")).ToList();
        var writes = input.Get<IReadOnlyList<object?>>("writes").Select(CloudWire.ToWrite).ToList();
        // Data that is only read isn't locked. Otherwise players could block somebody's save by reading it in every call.
        var locks = CloudLocks.Of(writes.Select(static write => write.Path));
        // Don't let a save lock shared data. A large save takes a while, and until then no other player could search for a match or play.
        if (locks.Count > 1 && locks.Any(CloudLocks.IsShared))
            throw new CloudException(CloudError.InvalidArgument, "These documents cannot be changed together");
        return await RunTransaction(account, (_, access) => access.TryWrite(reads, writes), locks);
    }

    private async Task<object?> Call(string account, IReadOnlyDictionary<string, object?> input)
    {
        var region = input.Get<string>("region");
        var name = input.Get<string>("name");
        var request = input.Get<IReadOnlyDictionary<string, object?>>("request");
        return await RunTransaction(
            account, (session, access) => ServerFunctions.Call(session, access, region, name, request), ServerFunctions.FindLocks(region, name, request));
    }

    private async Task<object?> Listen(string account, IReadOnlyDictionary<string, object?> input, bool isCollection)
    {
        try
        {
            return new ResponseText(CloudWire.WriteResponse(
                await changeNotifier.Listen(Context.ConnectionId, input.Get<long>("number"), account, GetPath(input), isCollection, GetDisconnectAction())));
        }
        finally
        {
            // If the game has disconnected in the meantime, its listeners were removed before this one was added.
            if (Context.ConnectionAborted.IsCancellationRequested) changeNotifier.EndAll(Context.ConnectionId);
        }
    }
}
