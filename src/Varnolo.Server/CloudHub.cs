using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>The methods that games can call. A connection signs in once and stays with that user.</summary>
sealed class CloudHub(ICloudDatabase database, ChangeNotifier changeNotifier, Limits limits, ConnectionLimits connectionLimits, Presence presence, OwnAddresses addresses, RemoteValues values) : Hub
{
    private const string Challenge = "challenge", Account = "account", OwnLocks = "own locks", Since = "since";

    /// <summary>How many locks are remembered for each connection, and the longest name that is remembered.</summary>
    private const int MaxOwnLocks = 10, LongestOwnLock = 200;

    /// <returns>The answer. Text that is already in the form of <see cref="CloudWire"/> is returned as <see cref="Written"/>.</returns>
    private delegate Task<object?> Work(CloudHub hub, string account, IReadOnlyDictionary<string, object?> input);

    private sealed record Written(string Answer);

    private static readonly Dictionary<string, Work> Requests = new()
    {
        [nameof(CloudRequest.Read)] = static (hub, account, input) => hub.Look(
            account, access => new Written(CloudWire.WriteResponse(access.ReadTexts(GetPath(input), isCollection: false)[0]))),
        [nameof(CloudRequest.Find)] = static (hub, account, input) => hub.Look(
            account, access => new Written(CloudWire.WriteResponse(access.Find(CloudWire.ToQuery(input), CloudWire.ToChange)))),
        [nameof(CloudRequest.Count)] = static (hub, account, input) => hub.Look(account, access => access.Count(CloudWire.ToQuery(input))),
        [nameof(CloudRequest.Players)] = static (hub, account, _) => hub.Look(account, static access => access.FindPlayers()),
        [nameof(CloudRequest.Write)] = static (hub, account, input) => hub.Write(account, input),
        [nameof(CloudRequest.Call)] = static (hub, account, input) => hub.Call(account, input),
        [nameof(CloudRequest.Values)] = static async (hub, _, _) => new Written(await hub.Values.GetAnswer()),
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

    private int _length;
    private CancellationToken _patience;
    private IDisposable? _sent;
    private PrioritySemaphore.Lease? _roomToSend;

    private ICloudDatabase Database => database;
    private ChangeNotifier ChangeNotifier => changeNotifier;
    private Limits Limits => limits;
    private RemoteValues Values => values;

    public string Greet()
    {
        var challenge = RandomNumberGenerator.GetHexString(64, lowercase: true);
        Context.Items[Challenge] = challenge;
        return challenge;
    }

    /// <param name="address">The address that the game has called. A signature that was made for another server isn't valid here.</param>
    public Task<string> SignIn(string publicKey, string signature, string address) => Answer(async () =>
    {
        var http = Context.GetHttpContext()!;
        var isAskedFor = Context.Items.Remove(Challenge, out var challenge) && !Context.Items.ContainsKey(Account);
        if (!addresses.Contains(address, http)) throw addresses.Refuse(address, http);
        if (!isAskedFor || AccountKey.Verify(publicKey, signature, (string)challenge!, address) is not { } account)
            throw new CloudException(CloudError.Unauthenticated, "Invalid sign-in");
        var isKnown = await database.Query(session => session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, account).Count > 0);
        if (!isKnown)
        {
            connectionLimits.CountNewAccount(http.Connection.RemoteIpAddress);
            await database.Run(session => session.Execute(
                "INSERT INTO accounts (id, secret) VALUES ($0, $1) ON CONFLICT (id) DO NOTHING", account, Convert.FromBase64String(publicKey)));
        }
        Context.ConnectionAborted.Register(connectionLimits.Take(account).Dispose);
        Context.Items[OwnLocks] = new ConcurrentDictionary<string, bool>();
        Context.Items[Since] = presence.Arrive(account);
        http.Items[StrictProtocol.Player] = account;
        Context.Items[Account] = account;
        ConnectionLimits.Welcome(http);
        return CloudWire.WriteResponse(account);
    });

    public async Task<string> Ask(string kind, string request)
    {
        var account = Context.Items.TryGetValue(Account, out var known) ? (string?)known : null;
        var answer = await Answer(async () =>
        {
            if (account == null) throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
            if (!Requests.TryGetValue(kind, out var work)) throw new CloudException(CloudError.InvalidArgument, "Unknown request");
            limits.Count(account, kind, request.Length);
            // While a request waits for its turn, it stays text, which takes far less memory than the parsed objects.
            var patience = new CancellationTokenSource();
            using var asked = limits.CountAsked(account, request.Length, patience.Cancel);
            var isWriting = kind is nameof(CloudRequest.Write) or nameof(CloudRequest.Call);
            using var turn = await limits.WaitForTurn(account, isWriting, patience.Token);
            // Players who wait here don't occupy memory that others need.
            using var lateWriter = isWriting && Limits.IsLong(request.Length)
                ? await limits.LetOthersPass(account, isWriting, request.Length, patience.Token)
                : null;
            using var room = await limits.WaitForMemory(account, request.Length, patience.Token);
            var input = request == "null" ? new Dictionary<string, object?>() : CloudWire.ReadMap(request);
            limits.Count(account, kind, input);
            _roomToSend = await limits.WaitToSend(account, kind, input, patience.Token);
            // Requested last, so that players who have a place among the readers only wait for the database.
            using var lateReader = isWriting ? null : await limits.LetOthersPass(account, isWriting, request.Length, patience.Token);
            _length = request.Length;
            _patience = patience.Token;
            try
            {
                return await work(this, account, input) is var result && result is Written written ? written.Answer : CloudWire.WriteResponse(result);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unauthenticated)
            {
                // The database has been restored to a time before this account existed. The game reconnects and signs in again.
                Context.Abort();
                throw;
            }
        });
        _roomToSend?.KeepOnly(answer.Length);
        if (account != null) _sent = limits.CountSent(account, answer.Length, FindEnd(), isGift: kind is nameof(CloudRequest.Values) or nameof(CloudRequest.File));
        return answer;
    }

    public override Task OnDisconnectedAsync(Exception? exception)
    {
        changeNotifier.EndAll(Context.ConnectionId);
        return Task.CompletedTask;
    }

    /// <summary>Each call has a hub of its own, which is disposed when the game has received the answer.</summary>
    protected override void Dispose(bool disposing)
    {
        _sent?.Dispose();
        _roomToSend?.Dispose();
        base.Dispose(disposing);
    }

    private Action FindEnd() => ConnectionLimits.FindEnd(Context.GetHttpContext()!);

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
            if (exception.Code == CloudError.Internal) Log.Warning($"[CloudHub] {exception.Message}");
            return CloudWire.WriteFailure(exception);
        }
        catch (OperationCanceledException)
        {
            return CloudWire.WriteFailure(new(CloudError.Unavailable, "Too many wait for an answer"));
        }
        catch (ObjectDisposedException)
        {
            // Otherwise the log would get a long entry for every player who disconnects while signing in.
            return CloudWire.WriteFailure(new(CloudError.Unavailable, "The connection is closed"));
        }
        catch (Exception exception)
        {
            // The library would log a whole page each time, and anybody who can provoke the error could fill the disk.
            Log.Warning($"[CloudHub] {exception}");
            return CloudWire.WriteFailure(new(CloudError.Internal, "The server failed"));
        }
    }

    private Task<object?> Look(string account, Func<Access, object?> question) =>
        database.Query(session => limits.Measure(account, () => question(new(session, account))));

    private async Task<object?> Change(string account, Func<CloudSession, Access, object?> work, IReadOnlyCollection<string> locks)
    {
        await CheckLocks(account, locks);
        // Only now is it known whether a short request is a move.
        using var late = Limits.IsLong(_length)
            ? null
            : await limits.LetOthersPass(account, isWriting: true, _length, _patience, isSearching: locks.Contains(CloudLocks.Queue));
        return await database.Run(
            session =>
            {
                session.CallerSince = session.Now.ToDateTime() - Stopwatch.GetElapsedTime((long)Context.Items[Since]!);
                try
                {
                    return limits.Measure(account, () => work(session, new(session, account)));
                }
                finally
                {
                    // The database also keeps data that was rolled back for a while.
                    limits.CountWritten(account, session.Written);
                }
            },
            locks);
    }

    /// <summary>
    /// Only locks that belong to the player are allowed. Otherwise players could block others by locking data
    /// that they may not even change.
    /// </summary>
    private async Task CheckLocks(string account, IReadOnlyCollection<string> locks)
    {
        var own = (ConcurrentDictionary<string, bool>)Context.Items[OwnLocks]!;
        var others = locks.Where(name => name != CloudLocks.Queue && !own.ContainsKey(name)).ToList();
        if (others.Count == 0) return;
        if (own.Count >= MaxOwnLocks) own.Clear();
        await Look(account, access =>
        {
            foreach (var name in others)
            {
                var isOwn = access.Holds(name);
                if (isOwn == false) throw new CloudException(CloudError.PermissionDenied, $"This account has no permission to do that with {name}");
                // This never changes.
                if (isOwn == true && name.Length <= LongestOwnLock) own[name] = true;
            }
            return null;
        });
    }

    private async Task<object?> Write(string account, IReadOnlyDictionary<string, object?> input)
    {
        var reads = input.Get<IReadOnlyList<object?>>("reads").Select(static read =>
            CloudWire.Get<IReadOnlyList<object?>>(read) is [string path, long version]
                ? (CloudPath.Parse(path), version)
                : throw new CloudException(CloudError.InvalidArgument, "The document was not read first")).ToList();
        var writes = input.Get<IReadOnlyList<object?>>("writes").Select(CloudWire.ToWrite).ToList();
        // Data that is only read isn't locked. Otherwise players could block somebody's save by reading it in every call.
        var locks = CloudLocks.Of(writes.Select(static write => write.Path));
        // A large save takes long, and in the meantime no other player could search for a match or play.
        if (locks.Count > 1 && locks.Any(CloudLocks.IsShared)) throw new CloudException(CloudError.InvalidArgument, "These changes cannot be combined");
        return await Change(account, (_, access) => access.TryWrite(reads, writes), locks);
    }

    private async Task<object?> Call(string account, IReadOnlyDictionary<string, object?> input)
    {
        var region = input.Get<string>("region");
        var name = input.Get<string>("name");
        var request = input.Get<IReadOnlyDictionary<string, object?>>("request");
        return await Change(
            account, (session, access) => ServerFunctions.Call(session, access, region, name, request), ServerFunctions.FindLocks(region, name, request));
    }

    private async Task<object?> Listen(string account, IReadOnlyDictionary<string, object?> input, bool isCollection)
    {
        try
        {
            return new Written(CloudWire.WriteResponse(
                await changeNotifier.Listen(Context.ConnectionId, input.Get<long>("number"), account, GetPath(input), isCollection, FindEnd())));
        }
        finally
        {
            // If the game has disconnected in the meantime, it was removed from the list before it was added.
            if (Context.ConnectionAborted.IsCancellationRequested) changeNotifier.EndAll(Context.ConnectionId);
        }
    }
}
