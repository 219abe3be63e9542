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
/// The connection to a server with one or more addresses. It signs in, and when the connection breaks, it tries each address
/// in turn. When all have failed, it tries again every second.
/// </summary>
/// <param name="responseTimeout">How long to wait for the response of a server that is still connected.</param>
internal sealed class ServerConnection(IReadOnlyList<Uri> addresses, AccountKey key, CloudConditions conditions, TimeSpan? responseTimeout = null) : IDisposable
{
    /// <summary>Measures for how long all attempts at something have failed. Can be used by several threads.</summary>
    private sealed class FailureTimer
    {
        private Stopwatch? _sinceFirstFailure;

        /// <summary>Zero after a success.</summary>
        public TimeSpan Elapsed => _sinceFirstFailure?.Elapsed ?? TimeSpan.Zero;

        public void RecordSuccess() => _sinceFirstFailure = null;

        /// <summary>Records a failure without counting the time that the attempt took.</summary>
        public void RecordFailure() => RecordFailure(Stopwatch.StartNew());

        /// <param name="sinceAttempt">Runs since the attempt began.</param>
        /// <returns>How long all attempts have failed, including this one.</returns>
        public TimeSpan RecordFailure(Stopwatch sinceAttempt)
        {
            // Only read the field once, because another thread may record a success at any time.
            var sinceFirstFailure = _sinceFirstFailure ?? sinceAttempt;
            _sinceFirstFailure = sinceFirstFailure;
            return sinceFirstFailure.Elapsed;
        }
    }

    public static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    // Signing in may take longer than connecting: a server may have thousands of players to sign in, and retries would add to the load.
    private static readonly TimeSpan ConnectTimeout = TimeSpan.FromSeconds(5), SignInTimeout = TimeSpan.FromSeconds(20);

    /// <summary>How long to wait for a connection if connecting has been failing for some time.</summary>
    private static readonly TimeSpan RetryTimeout = TimeSpan.FromSeconds(1);

    /// <summary>
    /// The fraction of the response timeout after which the game leaves a server that fails every request. Another server may
    /// still have access to the database.
    /// </summary>
    private const double SwitchServerFraction = 1 / 6d;

    /// <summary>
    /// The start of the library's error message after the server has closed the connection. All other messages concern a single call.
    /// </summary>
    private const string ServerClosedMessage = "The server closed the connection";

    /// <summary>The maximum length of a response, many times that of the largest save. Without this limit, a server could fill the player's memory.</summary>
    private const int MaxResponseLength = 8 * 1024 * 1024;

    private static readonly BoundedProtocol Protocol = new(Options.Create(CreateProtocolOptions()), MaxResponseLength);

    private readonly TimeSpan _responseTimeout = responseTimeout ?? TimeSpan.FromSeconds(30);
    private readonly CancellationTokenSource _shutdown = new();
    private readonly Lock _lock = new();
    private Task? _connectionLoop;
    private TaskCompletionSource _connected = NewSource(), _closed = NewSource();
    private volatile HubConnection? _connection;
    private readonly FailureTimer _connectFailures = new(), _requestFailures = new();
    private string? _lastError;

    /// <summary>Raised whenever a connection has been established or restored. Listeners must then be registered again.</summary>
    public event Action? OnConnected;

    /// <summary>Raised when the server sends changes for a listener.</summary>
    public event Action<long, string?>? OnChanges;

    /// <summary>The game's account id, which is the same on every server.</summary>
    public string Account { get; } = key.Account;

    public bool IsConnected => _connection != null;

    public bool HasOtherServers => addresses.Count > 1;

    /// <summary>Starts connecting, and reconnects until this object is disposed.</summary>
    public void Begin()
    {
        lock (_lock) _connectionLoop ??= Task.Run(KeepConnected);
    }

    /// <summary>Waits up to a few seconds for a connection.</summary>
    public async Task Connect(CancellationToken cancellation)
    {
        Begin();
        var hasFailedForLong = _connectFailures.Elapsed > ConnectTimeout;
        try
        {
            await _connected.Task.WaitAsync(hasFailedForLong ? RetryTimeout : ConnectTimeout, cancellation);
        }
        catch (TimeoutException exception)
        {
            throw new CloudException(CloudError.Unavailable, _lastError ?? "The server does not respond", exception);
        }
    }

    public async Task<object?> Request(CloudRequest request, object? input, CancellationToken cancellation)
    {
        await conditions.SimulateRequest(cancellation);
        if (_connection is not { } connection) throw new CloudException(CloudError.Unavailable, "Not connected to the server");
        var sinceRequest = Stopwatch.StartNew();
        try
        {
            var answer = await Request(connection, request, input, cancellation);
            _requestFailures.RecordSuccess();
            return answer;
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            var failureDuration = _requestFailures.RecordFailure(sinceRequest);
            var hasServerFailedTooLong = failureDuration > _responseTimeout * SwitchServerFraction;
            if (HasOtherServers && hasServerFailedTooLong && connection == _connection) SwitchServer();
            throw;
        }
    }

    /// <summary>Gives up the current connection. <see cref="KeepConnected"/> then tries the next address.</summary>
    private void SwitchServer() => _closed.TrySetResult();

    private async Task<object?> Request(HubConnection connection, CloudRequest request, object? input, CancellationToken cancellation)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        limit.CancelAfter(_responseTimeout);
        string? answer;
        try
        {
            // Continues on another thread, since parsing a long response would freeze the window.
            answer = await connection.InvokeCoreAsync<string?>(CloudWire.Ask, [$"{request}", CloudWire.Write(input)], limit.Token).ConfigureAwait(false);
        }
        catch (HubException exception) when (!IsServerClosed(exception))
        {
            throw new CloudException(CloudError.Internal, $"The server failed: {CloudWire.Shorten(exception.Message)}");
        }
        // Invalid input and cancelled requests keep their own exceptions.
        catch (Exception exception) when (exception is not CloudException && !cancellation.IsCancellationRequested)
        {
            throw new CloudException(CloudError.Unavailable, $"The connection was lost: {CloudWire.Shorten(exception.Message)}", exception);
        }
        return CloudWire.ReadResponse(answer);
    }

    private static bool IsServerClosed(HubException exception) => exception.Message.StartsWith(ServerClosedMessage, StringComparison.Ordinal);

    public void Dispose()
    {
        _shutdown.Cancel();
        _connectionLoop?.Wait(TimeSpan.FromSeconds(2));
        key.Dispose();
    }

    private async Task KeepConnected()
    {
        var failuresInARow = 0;
        for (var attempt = 0; !_shutdown.IsCancellationRequested; attempt++)
        {
            var address = addresses[attempt % addresses.Count];
            // If all addresses have failed, the network may just be slow. Allow more time, because https needs five round trips.
            var haveAllFailed = failuresInARow >= addresses.Count;
            var wasConnected = await TryRunConnection(address, haveAllFailed ? ConnectTimeout * 2 : ConnectTimeout);
            if (wasConnected)
            {
                failuresInARow = 0;
                continue;
            }
            failuresInARow++;
            // Only pause once all addresses have failed, because the next one may be available.
            var hasTriedAll = failuresInARow % addresses.Count == 0;
            if (hasTriedAll) await Task.Delay(RetryPause, _shutdown.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    /// <summary>Keeps a connection as long as possible. Returns false if it can't be established, or while a bad one is simulated.</summary>
    private async Task<bool> TryRunConnection(Uri address, TimeSpan connectTimeout)
    {
        if (!conditions.IsOpen) return false;
        try
        {
            await RunConnection(address, connectTimeout);
            return true;
        }
        catch (Exception exception)
        {
            var error = CloudWire.Shorten(exception.Message);
            if (_lastError != error) Log.Warning($"[ServerConnection] Could not connect to {address}: {error}");
            _connectFailures.RecordFailure();
            _lastError = error;
            return false;
        }
    }

    /// <summary>Opens one connection, signs in and keeps the connection as long as possible. Throws if it can't be established.</summary>
    private async Task RunConnection(Uri address, TimeSpan connectTimeout)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(_shutdown.Token);
        limit.CancelAfter(connectTimeout);
        if (address.Scheme != Uri.UriSchemeHttps && !await PrivateNetwork.Contains(address, limit.Token))
            throw new CloudException(CloudError.FailedPrecondition, "Servers outside this machine's network must use https");

        await using var connection = Build(address);
        var closed = NewSource();
        _closed = closed;
        connection.Closed += _ =>
        {
            closed.TrySetResult();
            return Task.CompletedTask;
        };
        connection.On<long, string?>(CloudWire.Tell, (listener, text) => OnChanges?.Invoke(listener, text));
        await connection.StartAsync(limit.Token);
        limit.CancelAfter(SignInTimeout);
        await SignIn(connection, address, limit.Token);
        await UseUntilClosed(connection, address, closed);
    }

    private async Task SignIn(HubConnection connection, Uri address, CancellationToken cancellation)
    {
        var challenge = await connection.InvokeCoreAsync<string>(CloudWire.Greet, [], cancellation);
        var signature = key.Sign(challenge, address.Authority);
        var answer = await connection.InvokeCoreAsync<string>(CloudWire.SignIn, [key.PublicKey, signature, address.Authority], cancellation);
        // Throws if the server has refused the sign-in.
        CloudWire.ReadResponse(answer);
    }

    /// <summary>Makes a connection available for requests until it closes, or until this object is disposed.</summary>
    private async Task UseUntilClosed(HubConnection connection, Uri address, TaskCompletionSource closed)
    {
        _connection = connection;
        _lastError = null;
        _connectFailures.RecordSuccess();
        _requestFailures.RecordSuccess();
        _connected.TrySetResult();
        Log.Info($"[ServerConnection] Connected to {address}");
        conditions.OnChange += CloseIfOffline;
        try
        {
            OnConnected?.Invoke();
            CloseIfOffline();
            await closed.Task.WaitAsync(_shutdown.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
        finally
        {
            conditions.OnChange -= CloseIfOffline;
            _connected = NewSource();
            _connection = null;
        }

        void CloseIfOffline()
        {
            if (!conditions.IsOpen) closed.TrySetResult();
        }
    }

    /// <summary>Creates a connection without the library's builder, whose service container would double the time that connecting takes.</summary>
    private static HubConnection Build(Uri address)
    {
        var url = new Uri(address, CloudWire.Route);
        var connections = new HttpConnectionFactory(
            Options.Create(new HttpConnectionOptions
            {
                Url = url,
                // Skip the negotiation to save a request, and so that any of several server processes can accept the connection.
                SkipNegotiation = true,
                Transports = HttpTransportType.WebSockets,
                DefaultTransferFormat = TransferFormat.Text,
                // A system-wide proxy usually can't reach the local network, where most friends' servers are.
                WebSocketConfiguration = socket =>
                {
                    if (address.Scheme != Uri.UriSchemeHttps) socket.Proxy = null;
                },
            }),
            NullLoggerFactory.Instance);
        return new(connections, Protocol, new UriEndPoint(url), NoServices.Instance, NullLoggerFactory.Instance)
        {
            ServerTimeout = CloudWire.SilenceTimeout,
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
