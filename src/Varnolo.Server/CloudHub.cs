using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Security.Cryptography;
using Microsoft.AspNetCore.SignalR;
using Npgsql;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>The methods that games can call. A connection signs in once and stays with that user.</summary>
sealed class CloudHub(
    ICloudDatabase database,
    ChangeNotifier changeNotifier,
    Limits playerLimits,
    RequestMemory memory,
    RequestQueues queues,
    ConnectionLimits connectionLimits,
    Reachability reachability,
    Presence presence,
    OwnAddresses addresses,
    RemoteValues values) : Hub
{
    /// <summary>The user who has signed in on a connection.</summary>
    /// <param name="ConnectedSince">When the user's uninterrupted presence began, as a timestamp.</param>
    private sealed record User(string Account, long ConnectedSince)
    {
        /// <summary>The locks that are known to belong to the user.</summary>
        public ConcurrentDictionary<string, bool> OwnLocks { get; } = [];
    }

    /// <summary>A request that has been parsed and may use the database now.</summary>
    /// <param name="Length">The length of the request as text.</param>
    /// <param name="Cancellation">Cancelled if too many requests are waiting.</param>
    private sealed record Request(User User, IReadOnlyDictionary<string, object?> Input, int Length, CancellationToken Cancellation)
    {
        public string Account => User.Account;
        public CloudPath Path => CloudPath.Parse(Input.Get<string>("path"));
    }

    /// <summary>A response that has already been serialised.</summary>
    private sealed record ResponseText(string Text);

    /// <summary>How many of a user's own locks are remembered, and the maximum length of their names.</summary>
    private const int MaxCachedLocks = 10, MaxCachedLockLength = 200;

    /// <summary>The keys under which a connection's <see cref="User"/>, and before that the challenge, are stored in its items.</summary>
    private const string UserItem = "user", ChallengeItem = "challenge";

    private static readonly Dictionary<string, CloudRequest> RequestKinds = Enum.GetValues<CloudRequest>().ToDictionary(static kind => $"{kind}");

    // The library creates a hub for each call, and disposes of it when the game has received the response. So these two fields belong to a single call, while
    // Context.Items belongs to the connection.

    /// <summary>The call's share of the space for long responses, or null if its response is short.</summary>
    private PrioritySemaphore.Lease? _responseSpace;

    /// <summary>Counts the response towards what the player may leave unreceived.</summary>
    private IDisposable? _unreceivedResponse;

    /// <summary>The user who has signed in on this connection, or null.</summary>
    private User? SignedInUser
    {
        get => Context.Items.TryGetValue(UserItem, out var user) ? (User?)user : null;
        set => Context.Items[UserItem] = value;
    }

    /// <summary>Returns a random string that the game must sign to prove which account it has.</summary>
    public string Greet()
    {
        var challenge = RandomNumberGenerator.GetHexString(64, lowercase: true);
        Context.Items[ChallengeItem] = challenge;
        return challenge;
    }

    /// <param name="address">The server address that the game connected to. Signatures for other addresses are refused.</param>
    public Task<string> SignIn(string publicKey, string signature, string address) => Respond(async () =>
    {
        var http = Context.GetHttpContext()!;
        // A challenge can only be used once, whether or not the player can sign in with it.
        Context.Items.Remove(ChallengeItem, out var challenge);
        if (!addresses.Contains(address, http)) throw addresses.Refuse(address, http);
        if (challenge == null || SignedInUser != null) throw InvalidSignIn();
        if (AccountKey.Verify(publicKey, signature, (string)challenge, address) is not { } account) throw InvalidSignIn();

        await Register(account, publicKey, http.Connection.RemoteIpAddress);
        Context.ConnectionAborted.Register(connectionLimits.ReserveConnection(account).Dispose);
        var user = new User(account, ConnectedSince: presence.Arrive(account));
        http.Items[StrictProtocol.AccountItem] = account;
        SignedInUser = user;
        ConnectionLimits.RecordSignIn(http);
        return CloudWire.WriteResponse(account);

        static CloudException InvalidSignIn() => new(CloudError.Unauthenticated, "Invalid sign-in");
    });

    /// <param name="kindName">The name of a <see cref="CloudRequest"/>.</param>
    public async Task<string> Ask(string kindName, string text)
    {
        var user = SignedInUser;
        var response = await Respond(() =>
        {
            if (user == null) throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
            if (!RequestKinds.TryGetValue(kindName, out var kind)) throw new CloudException(CloudError.InvalidArgument, "Unknown request");
            return WaitAndHandle(user, kind, text);
        });
        // The longest possible response was reserved, so release what isn't needed.
        _responseSpace?.KeepOnly(response.Length);
        if (user != null)
        {
            var isFromOperator = kindName is nameof(CloudRequest.Values) or nameof(CloudRequest.File);
            _unreceivedResponse = playerLimits.CountSent(user.Account, response.Length, GetDisconnectAction(), isFromOperator);
        }
        return response;
    }

    public override Task OnDisconnectedAsync(Exception? exception)
    {
        changeNotifier.EndAll(Context.ConnectionId);
        return Task.CompletedTask;
    }

    /// <summary>Called when the game has received the response.</summary>
    protected override void Dispose(bool disposing)
    {
        _unreceivedResponse?.Dispose();
        _responseSpace?.Dispose();
        base.Dispose(disposing);
    }

    private Action GetDisconnectAction() => ConnectionLimits.GetDisconnectAction(Context.GetHttpContext()!);

    /// <summary>Creates the account if it signs in for the first time.</summary>
    private async Task Register(string account, string publicKey, IPAddress? caller)
    {
        var isKnown = await database.Query(session => session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, account).Count > 0);
        if (isKnown) return;
        connectionLimits.CountNewAccount(caller);
        await database.Run(session => session.Execute(
            "INSERT INTO accounts (id, secret) VALUES ($0, $1) ON CONFLICT (id) DO NOTHING", account, Convert.FromBase64String(publicKey)));
    }

    /// <summary>
    /// Handles a request as soon as that doesn't keep other players waiting. It passes several queues, and keeps its place in each until it has been handled.
    /// </summary>
    private async Task<string> WaitAndHandle(User user, CloudRequest kind, string text)
    {
        var account = user.Account;
        playerLimits.CountCall(account, kind, text.Length);
        var cancellation = new CancellationTokenSource();
        using var queuedRequest = memory.CountQueued(account, text.Length, cancellation.Cancel);
        var isWriting = kind is CloudRequest.Write or CloudRequest.Call;
        var isLongWrite = isWriting && RequestQueues.IsLong(text.Length);

        // Every request waits for the player's own earlier ones.
        using var turn = await queues.WaitForTurn(account, isWriting, cancellation.Token);
        // Long writes wait for those of other players, before they take up memory that others need.
        using var longWriteTurn = isLongWrite ? await queues.WaitIfBusy(account, DatabaseWork.LongWrite, cancellation.Token) : null;
        // Long requests wait to be parsed, because they take up far less memory as text.
        using var parsingSpace = await memory.WaitToParse(account, text.Length, cancellation.Token);
        var input = text == "null" ? new Dictionary<string, object?>() : CloudWire.ReadMap(text);
        playerLimits.CountContent(account, kind, input);
        // Requests with long responses wait for space for them. They keep it until the game has received the response, but not for long, see Dispose.
        _responseSpace = await memory.WaitToRespond(account, kind, input, cancellation.Token);
        // Reads wait for the database last, so that players only occupy it while they use it. So do short writes; see WaitForShortWrite.
        using var readTurn = isWriting ? null : await queues.WaitIfBusy(account, DatabaseWork.Read, cancellation.Token);
        return await Handle(kind, new Request(user, input, text.Length, cancellation.Token));
    }

    private async Task<string> Handle(CloudRequest kind, Request request)
    {
        try
        {
            var result = await Execute(kind, request);
            return result is ResponseText response ? response.Text : CloudWire.WriteResponse(result);
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unauthenticated)
        {
            // The database has been restored to a time before this account existed. The game reconnects and signs in again.
            Context.Abort();
            throw;
        }
    }

    /// <returns>The result, or a <see cref="ResponseText"/>.</returns>
    private async Task<object?> Execute(CloudRequest kind, Request request)
    {
        switch (kind)
        {
            case CloudRequest.Read:
                return await Query(request, access => Serialise(access.ReadTexts(request.Path, isCollection: false)[0]));
            case CloudRequest.Find:
                return await Query(request, access => Serialise(access.Find(CloudWire.ToQuery(request.Input), CloudWire.ToChange)));
            case CloudRequest.Count:
                return await Query(request, access => access.Count(CloudWire.ToQuery(request.Input)));
            case CloudRequest.Players:
                return await Query(request, static access => access.Players.FindAll());
            case CloudRequest.Write:
                return await Write(request);
            case CloudRequest.Call:
                return await Call(request);
            case CloudRequest.Values:
                return new ResponseText(await values.GetResponse());
            case CloudRequest.File:
                return await ReadFile(request);
            case CloudRequest.Listen:
                return await Listen(request, isCollection: false);
            case CloudRequest.ListenAll:
                return await Listen(request, isCollection: true);
            case CloudRequest.End:
                changeNotifier.End(Context.ConnectionId, request.Input.Get<long>("number"));
                return true;
            default:
                throw new CloudException(CloudError.InvalidArgument, "Unknown request");
        }
    }

    private static ResponseText Serialise(DocumentChange document) => new(CloudWire.WriteChangeResponse(document));

    private static ResponseText Serialise(IEnumerable<DocumentChange> documents) => new(CloudWire.WriteChangesResponse(documents));

    /// <summary>Returns the response to a call: the result of its work or, if that fails, a description of the failure.</summary>
    private static async Task<string> Respond(Func<Task<string>> work)
    {
        try
        {
            return await work();
        }
        catch (CloudException exception)
        {
            // Players can't fix a damaged database, a missing permission or a full disk, so the operator has to know.
            if (exception.Code == CloudError.Internal || IsDiskFull(exception)) Log.Warning($"[CloudHub] A request failed: {exception.Message}");
            return CloudWire.WriteFailure(exception);
        }
        catch (OperationCanceledException)
        {
            // Waiting requests are cancelled when they take up too much memory.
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

    private Task<object?> Query(Request request, Func<Access, object?> query) =>
        database.Query(session => playerLimits.Measure(request.Account, () => query(new(session, request.Account))));

    private async Task<object?> RunTransaction(Request request, Func<CloudSession, Access, object?> work, IReadOnlyCollection<string> locks)
    {
        await RefuseForeignLocks(request, locks);
        using var shortWriteTurn = await WaitForShortWrite(request, locks);
        try
        {
            return await database.Run(session => RunMeasured(session, request, work), locks);
        }
        catch (CloudException exception) when (IsDiskFull(exception) && locks.Any(CloudLocks.IsShared))
        {
            // No turn may run out until there is space again. Saves don't count: they are longer, so moves may still succeed when they fail.
            reachability.RecordFullDisk();
            throw;
        }
    }

    private static bool IsDiskFull(CloudException exception) => exception.InnerException is PostgresException { SqlState: PostgresErrorCodes.DiskFull };

    /// <summary>Waits if other players' short writes go first. Long writes have already waited, before they were parsed.</summary>
    private async Task<IDisposable?> WaitForShortWrite(Request request, IReadOnlyCollection<string> locks)
    {
        if (RequestQueues.IsLong(request.Length)) return null;
        // Moves and searches have separate queues, and the locks show which of them this is.
        var kind = locks.Contains(CloudLocks.Queue) ? DatabaseWork.Search : DatabaseWork.Move;
        return await queues.WaitIfBusy(request.Account, kind, request.Cancellation);
    }

    /// <summary>Does a transaction's work, and counts the time that it takes and the data that it writes.</summary>
    private object? RunMeasured(CloudSession session, Request request, Func<CloudSession, Access, object?> work)
    {
        session.CallerConnectedSince = session.Now.ToDateTime() - Stopwatch.GetElapsedTime(request.User.ConnectedSince);
        try
        {
            return playerLimits.Measure(request.Account, () => work(session, new(session, request.Account)));
        }
        finally
        {
            // Also count data that is rolled back, because the database keeps it for a while.
            playerLimits.CountWritten(request.Account, session.WrittenLength);
        }
    }

    /// <summary>Refuses locks on other players' data and matches. Otherwise players could block others by locking data that they may not even change.</summary>
    private async Task RefuseForeignLocks(Request request, IReadOnlyCollection<string> locks)
    {
        var ownLocks = request.User.OwnLocks;
        var unknownLocks = locks.Where(name => name != CloudLocks.Queue && !ownLocks.ContainsKey(name)).ToList();
        if (unknownLocks.Count == 0) return;
        if (ownLocks.Count >= MaxCachedLocks) ownLocks.Clear();
        await Query(request, access =>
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

    private async Task<object?> Write(Request request)
    {
        var reads = request.Input.Get<IReadOnlyList<object?>>("reads").Select(ParseRead).ToList();
        var writes = request.Input.Get<IReadOnlyList<object?>>("writes").Select(CloudWire.ToWrite).ToList();
        // Data that is only read isn't locked. Otherwise players could block somebody's save by reading it in every call.
        var locks = CloudLocks.Of(writes.Select(static write => write.Path));
        // Don't let a save lock shared data. A large save takes a while, and until then no other player could search for a match or play.
        if (locks.Count > 1 && locks.Any(CloudLocks.IsShared))
            throw new CloudException(CloudError.InvalidArgument, "These documents cannot be changed together");
        return await RunTransaction(request, (_, access) => access.TryWrite(reads, writes), locks);
    }

    private static (CloudPath Path, long Version) ParseRead(object? read)
    {
        if (CloudWire.Get<IReadOnlyList<object?>>(read) is not [string path, long version])
            throw new CloudException(CloudError.InvalidArgument, "Invalid read request");
        return (CloudPath.Parse(path), version);
    }

    private async Task<object?> Call(Request request)
    {
        var region = request.Input.Get<string>("region");
        var name = request.Input.Get<string>("name");
        var arguments = request.Input.Get<IReadOnlyDictionary<string, object?>>("request");
        var locks = ServerFunctions.FindLocks(region, name, arguments);
        return await RunTransaction(request, (session, access) => ServerFunctions.Call(session, access, region, name, arguments), locks);
    }

    private async Task<object?> ReadFile(Request request)
    {
        var files = await database.Query(session => playerLimits.Measure(request.Account, () => FindFile(session, request.Input.Get<string>("path"))));
        if (files.Count == 0) throw new CloudException(CloudError.NotFound, "File not found in the cloud");
        return Convert.ToBase64String(files[0]);
    }

    private static List<byte[]> FindFile(CloudSession session, string path) =>
        session.Query("SELECT content FROM files WHERE path = $0", static row => (byte[])row.GetValue(0), path);

    private async Task<object?> Listen(Request request, bool isCollection)
    {
        try
        {
            var number = request.Input.Get<long>("number");
            return Serialise(await changeNotifier.Listen(Context.ConnectionId, number, request.Account, request.Path, isCollection, GetDisconnectAction()));
        }
        finally
        {
            // If the game has disconnected in the meantime, its listeners were removed before this one was added.
            if (Context.ConnectionAborted.IsCancellationRequested) changeNotifier.EndAll(Context.ConnectionId);
        }
    }
}
