using System.Diagnostics;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.Http.Connections.Client;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Client;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// The line to a server that has one or more addresses. It signs in, and when it breaks it is tried again at each address in
/// turn, and every second once all have failed.
/// </summary>
/// <param name="patience">After so long a server that says it is there will not answer a question any more.</param>
internal sealed class RemoteLine(IReadOnlyList<Uri> addresses, AccountKey key, CloudConditions conditions, TimeSpan? patience = null) : IDisposable
{
    public static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    // A server that has answered may have thousands to sign in at once; whoever gives up then only makes it worse.
    private static readonly TimeSpan LongestAttempt = TimeSpan.FromSeconds(5), LongestSignIn = TimeSpan.FromSeconds(20);

    /// <summary>So the library's message begins when the server has given up the line, as after a silence; any other one is about a single call.</summary>
    private const string Farewell = "The server closed the connection";

    /// <summary>Several times what the largest save has. A server could fill the player's machine with more.</summary>
    private const int LongestAnswer = 8 * 1024 * 1024;

    private static readonly BoundedProtocol Protocol = new(Options.Create(CreateProtocolOptions()), LongestAnswer);

    /// <summary>Of its patience. After that, a server that can do nothing is left for the next one, which may still reach what this one has lost.</summary>
    private const double MostTrouble = 1 / 6d;

    private readonly TimeSpan _patience = patience ?? TimeSpan.FromSeconds(30);
    private readonly CancellationTokenSource _end = new();
    private readonly Lock _lock = new();
    private Task? _work;
    private TaskCompletionSource _connected = NewSource(), _closed = NewSource();
    private volatile HubConnection? _connection;
    private string? _trouble;

    /// <summary>For how long it has been tried in vain; null while all is well.</summary>
    private Stopwatch? _inVain;

    /// <summary>For how long the server at the other end could do nothing; null while it does what it is asked for.</summary>
    private Stopwatch? _helpless;

    /// <summary>The line stands, for the first time or again: what was asked to be told must be asked for anew.</summary>
    public event Action? OnConnected;

    /// <summary>The server tells a listener something.</summary>
    public event Action<long, string?>? OnTell;

    /// <summary>Who this game is to any server. None of them has a say in it.</summary>
    public string Account { get; } = key.Account;

    public bool IsConnected => _connection != null;

    public bool HasOtherServers => addresses.Count > 1;

    /// <summary>Begins to connect, and goes on for ever.</summary>
    public void Begin()
    {
        lock (_lock) _work ??= Task.Run(KeepConnected);
    }

    /// <summary>Waits until the line stands, but not for long; where it has been tried in vain for a while, only for the next attempt.</summary>
    public async Task Connect(CancellationToken cancellation)
    {
        Begin();
        try
        {
            await _connected.Task.WaitAsync(_inVain?.Elapsed > LongestAttempt ? Pause : LongestAttempt, cancellation);
        }
        catch (TimeoutException exception)
        {
            throw new CloudException(CloudError.Unavailable, _trouble ?? "The server does not answer", exception);
        }
    }

    public async Task<object?> Ask(CloudRequest request, object? input, CancellationToken cancellation)
    {
        await conditions.Travel(cancellation);
        if (_connection is not { } connection) throw new CloudException(CloudError.Unavailable, "There is no line to the server");
        var time = Stopwatch.StartNew();
        try
        {
            var answer = await Ask(connection, request, input, cancellation);
            _helpless = null;
            return answer;
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            var trouble = _helpless ??= time;
            if (HasOtherServers && trouble.Elapsed > _patience * MostTrouble && connection == _connection) _closed.TrySetResult();
            throw;
        }
    }

    private async Task<object?> Ask(HubConnection connection, CloudRequest request, object? input, CancellationToken cancellation)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        limit.CancelAfter(_patience);
        string? answer;
        try
        {
            // A long one takes a while to be taken apart, and the window would stand still meanwhile.
            answer = await connection.InvokeCoreAsync<string?>(CloudWire.Ask, [$"{request}", CloudWire.Write(input)], limit.Token).ConfigureAwait(false);
        }
        catch (HubException exception) when (!exception.Message.StartsWith(Farewell, StringComparison.Ordinal))
        {
            throw new CloudException(CloudError.Internal, $"The server failed: {CloudWire.Shorten(exception.Message)}");
        }
        catch (Exception exception) when (exception is not CloudException && !cancellation.IsCancellationRequested)
        {
            throw new CloudException(CloudError.Unavailable, $"The line broke: {CloudWire.Shorten(exception.Message)}", exception);
        }
        return CloudWire.ReadAnswer(answer);
    }

    public void Dispose()
    {
        _end.Cancel();
        _work?.Wait(TimeSpan.FromSeconds(2));
        key.Dispose();
    }

    private async Task KeepConnected()
    {
        var failures = 0;
        for (var next = 0; !_end.IsCancellationRequested; next++)
        {
            var address = addresses[next % addresses.Count];
            var hasStood = false;
            try
            {
                // Where nobody has answered, the line may only be slow: https goes there and back five times.
                if (conditions.IsOpen) hasStood = await Hold(address, failures < addresses.Count ? LongestAttempt : LongestAttempt * 2);
            }
            catch (Exception exception)
            {
                var trouble = CloudWire.Shorten(exception.Message);
                if (_trouble != trouble) Log.Warning($"[RemoteLine] No line to {address}: {trouble}");
                _inVain ??= Stopwatch.StartNew();
                _trouble = trouble;
            }
            failures = hasStood ? 0 : failures + 1;
            // The next address may be there at once when one has gone.
            if (failures > 0 && failures % addresses.Count == 0) await Task.Delay(Pause, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    /// <summary>Keeps one connection as long as it lasts.</summary>
    /// <returns>Whether it ever stood.</returns>
    private async Task<bool> Hold(Uri address, TimeSpan longestAttempt)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
        limit.CancelAfter(longestAttempt);
        if (address.Scheme != Uri.UriSchemeHttps && !await PrivateNetwork.Contains(address, limit.Token))
            throw new CloudException(CloudError.FailedPrecondition, "Beyond this machine and its own network only https is safe");

        await using var connection = Build(address);
        var closed = _closed = NewSource();
        connection.Closed += _ =>
        {
            closed.TrySetResult();
            return Task.CompletedTask;
        };
        connection.On<long, string?>(CloudWire.Tell, (listener, text) => OnTell?.Invoke(listener, text));
        await connection.StartAsync(limit.Token);
        limit.CancelAfter(LongestSignIn);
        var challenge = await connection.InvokeCoreAsync<string>(CloudWire.Greet, [], limit.Token);
        CloudWire.ReadAnswer(await connection.InvokeCoreAsync<string>(
            CloudWire.SignIn, [key.PublicKey, key.Sign(challenge, address.Authority), address.Authority], limit.Token));

        _connection = connection;
        _trouble = null;
        _inVain = null;
        _helpless = null;
        _connected.TrySetResult();
        Log.Info($"[RemoteLine] Connected to {address}");
        conditions.OnChange += Check;
        try
        {
            OnConnected?.Invoke();
            Check();
            await closed.Task.WaitAsync(_end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
        finally
        {
            conditions.OnChange -= Check;
            _connected = NewSource();
            _connection = null;
        }
        return true;

        void Check()
        {
            if (!conditions.IsOpen) closed.TrySetResult();
        }
    }

    /// <summary>A builder would make a container of services for each connection, and take as long as all the rest.</summary>
    private static HubConnection Build(Uri address)
    {
        var url = new Uri(address, CloudWire.Route);
        var connections = new HttpConnectionFactory(
            Options.Create(new HttpConnectionOptions
            {
                Url = url,
                // One request less, and no need to come back to the same process of several.
                SkipNegotiation = true,
                Transports = HttpTransportType.WebSockets,
                DefaultTransferFormat = TransferFormat.Text,
                // The proxy of a whole system leads out of the own network, where most friends' servers are.
                WebSocketConfiguration = socket =>
                {
                    if (address.Scheme != Uri.UriSchemeHttps) socket.Proxy = null;
                },
            }),
            NullLoggerFactory.Instance);
        return new(connections, Protocol, new UriEndPoint(url), NoServices.Instance, NullLoggerFactory.Instance)
        {
            ServerTimeout = CloudWire.Silence,
            KeepAliveInterval = CloudWire.KeepAlive,
        };
    }

    private static JsonHubProtocolOptions CreateProtocolOptions()
    {
        var options = new JsonHubProtocolOptions();
        options.PayloadSerializerOptions.TypeInfoResolverChain.Insert(0, CloudWireTypes.Default);
        return options;
    }

    private static TaskCompletionSource NewSource() => new(TaskCreationOptions.RunContinuationsAsynchronously);

    private sealed class NoServices : IServiceProvider
    {
        public static readonly NoServices Instance = new();

        public object? GetService(Type serviceType) => null;
    }
}
