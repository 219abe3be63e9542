using System.Runtime.InteropServices;
using System.Security.Authentication;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Logging.Console;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>The cloud for players on many machines. Its access rules, functions and referee are those of the game's own cloud.</summary>
sealed class CloudServer : IAsyncDisposable
{
    public const int MaxMessageLength = 512 * 1024;

    /// <summary>
    /// The maximum number of open connections that aren't WebSockets yet. Without a limit, silent clients could use up all of the
    /// system's resources.
    /// </summary>
    private const int MaxPendingConnections = 10_000;

    /// <summary>
    /// How many bytes of a connection are buffered before anything reads them. With the library's default of a megabyte, a few
    /// connections would fill the memory.
    /// </summary>
    private const int MaxUnreadBytes = 64 * 1024;

    /// <summary>How long a client may take for each step of connecting. Games don't wait much longer either.</summary>
    private static readonly TimeSpan HandshakeTimeout = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan SendTimeout = TimeSpan.FromSeconds(30);

    /// <summary>
    /// How long a stopping server waits for its connections to end. They may never all end, because games reconnect immediately, some of them to this server.
    /// </summary>
    private static readonly TimeSpan ShutdownTimeout = TimeSpan.FromSeconds(2);

    private readonly WebApplication _application;

    /// <summary>Works even when the application has been disposed, because the window may be closed while the server is already stopping.</summary>
    private readonly IHostApplicationLifetime _lifetime;

    private readonly CancellationTokenSource _shutdown = new();
    private readonly Task _backgroundTasks;

    /// <summary>Isn't disposed, because Windows would wait until <see cref="OnWindowClosing"/> returns.</summary>
    private PosixSignalRegistration? _windowClosing;

    private CloudServer(WebApplication application)
    {
        _application = application;
        _lifetime = application.Lifetime;
        var database = application.Services.GetRequiredService<ICloudDatabase>();
        var reachability = application.Services.GetRequiredService<Reachability>();
        var presence = application.Services.GetRequiredService<Presence>();
        _backgroundTasks = Task.WhenAll(
            Repeat(Heartbeat.Period, () => Beat(database, reachability)),
            Repeat(Heartbeat.Period, () => database.Run(MatchQueue.PairWaiting, [CloudLocks.Queue])),
            Repeat(Housekeeping.Period, () => Housekeeping.Sweep(database)),
            Repeat(Housekeeping.Period, () => Task.Run(presence.RemoveExpired)),
            Repeat(ChangeNotifier.Period, application.Services.GetRequiredService<ChangeNotifier>().FindMissedChanges));
    }

    public ICollection<string> Addresses => _application.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses;

    public static async Task<CloudServer> Start(ServerOptions options)
    {
        if (options.File != null) Directory.CreateDirectory(Path.GetDirectoryName(options.File)!);
        var certificate = options.Certificate == null ? null : ServerCertificate.Read(options.Certificate);
        // By default, the library watches the current folder and everything below it for changed settings. That could be the whole disk.
        var builder = WebApplication.CreateSlimBuilder(
            new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory, Args = ["--hostBuilder:reloadConfigOnChange=false"] });
        AddLogging(builder);
        AddConnections(builder, options.Addresses, certificate);
        AddServices(builder.Services, options, certificate);
        AddMessages(builder.Services);
        var application = builder.Build();
        HandleRequests(application);
        await application.StartAsync();
        return new(application);
    }

    private static void AddLogging(WebApplicationBuilder builder)
    {
        // The caller reports why the server can't start, so the library doesn't have to.
        builder.Logging.SetMinimumLevel(LogLevel.Warning).AddFilter("Microsoft.Extensions.Hosting", LogLevel.None)
            // Suppresses the warning for each connection above the limit.
            .AddFilter("Microsoft.AspNetCore.Server.Kestrel.Connections", LogLevel.Error);
        // Drop log lines while the console window is blocked. Otherwise players would have to wait.
        builder.Services.Configure<ConsoleLoggerOptions>(static console => console.QueueFullMode = ConsoleLoggerQueueFullMode.DropWrite);
    }

    private static void AddConnections(WebApplicationBuilder builder, string[] addresses, ServerCertificate? certificate)
    {
        // When another server fails, all its games connect here at once. Games that don't fit into the backlog would have to wait for several seconds.
        builder.Services.AddSingleton<IConnectionListenerFactory>(static services =>
            new SocketListenerFactory(backlog: MaxPendingConnections, MaxUnreadBytes, services.GetRequiredService<ILogger<SocketListenerFactory>>()));
        builder.WebHost.UseUrls(addresses).UseKestrelHttpsConfiguration().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxConcurrentConnections = MaxPendingConnections;
            kestrel.Limits.MaxRequestBufferSize = MaxUnreadBytes;
            kestrel.Limits.KeepAliveTimeout = HandshakeTimeout;
            kestrel.Limits.RequestHeadersTimeout = HandshakeTimeout;
            var connectionLimits = kestrel.ApplicationServices.GetRequiredService<ConnectionLimits>();
            kestrel.ConfigureEndpointDefaults(endpoint =>
            {
                // An HTTP/2 connection can carry a hundred streams, but games need only one.
                endpoint.Protocols = HttpProtocols.Http1;
                endpoint.Use(next => connection => connectionLimits.ServeConnection(connection, next));
            });
            kestrel.ConfigureHttpsDefaults(https =>
            {
                https.HandshakeTimeout = HandshakeTimeout;
                // With TLS 1.3, a client could change its key endlessly. That is expensive, and the server couldn't detect it.
                https.SslProtocols = SslProtocols.Tls12;
                https.ServerCertificate = certificate?.Certificate;
                https.ServerCertificateChain = certificate?.Chain;
            });
        });
    }

    private static void AddServices(IServiceCollection services, ServerOptions options, ServerCertificate? certificate)
    {
        services.AddSingleton<ICloudDatabase>(_ => options.File != null
            ? new CloudDatabase(options.File, isShared: true)
            : new PostgresDatabase(options.Database!));
        services.AddHostedService<DatabaseOpener>();
        var limits = new Limits();
        services.AddSingleton(limits).AddSingleton(new RequestMemory(limits)).AddSingleton(new RequestQueues(limits, hasOneWriter: options.File != null));
        var reachability = new Reachability();
        services.AddSingleton(reachability).AddSingleton(new ConnectionLimits(reachability)).AddSingleton(new Presence());
        services.AddSingleton(new OwnAddresses(options.PublicAddresses, certificate?.Certificate));
        services.AddSingleton<RemoteValues>().AddSingleton<ChangeNotifier>();
        services.Configure<HostOptions>(static host => host.ShutdownTimeout = ShutdownTimeout);
    }

    private static void AddMessages(IServiceCollection services)
    {
        services.AddSignalR(signalR =>
        {
            signalR.MaximumReceiveMessageSize = MaxMessageLength;
            // Run only one call at a time. The library also reads the next one and keeps it in memory, even if it has the maximum length, until
            // the game has received earlier responses.
            signalR.MaximumParallelInvocationsPerClient = 1;
            signalR.HandshakeTimeout = HandshakeTimeout;
            signalR.ClientTimeoutInterval = CloudWire.SilenceTimeout;
            signalR.KeepAliveInterval = CloudWire.KeepAlive;
            signalR.AddFilter<Limits>();
        }).AddJsonProtocol(static json =>
        {
            json.PayloadSerializerOptions.TypeInfoResolverChain.Insert(0, CloudWireTypes.Default);
            json.PayloadSerializerOptions.Converters.Add(new ChunkedText());
        });
        // Replaces the library's protocol: if two have the same name, the one added later is used.
        services.AddHttpContextAccessor().AddSingleton<IHubProtocol, StrictProtocol>();
    }

    /// <summary>Defines which requests are refused, and hands the others over to the <see cref="CloudHub"/>.</summary>
    private static void HandleRequests(WebApplication application)
    {
        // A reverse proxy reports the client's address and whether it uses https. If this server runs in a container, the proxy has a private address.
        var forwardedHeaders = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto };
        foreach (var network in PrivateNetwork.Networks) forwardedHeaders.KnownIPNetworks.Add(network);
        application.UseForwardedHeaders(forwardedHeaders);
        application.Use(CloseAfterRequest);
        application.Use(RequireHttps);
        application.Use(RefuseNegotiation);
        application.Use(RefuseWebPages);
        application.Use(application.Services.GetRequiredService<ConnectionLimits>().ServeRequest);
        // Only allow WebSockets. With other transports, a connection outlasts its requests, so ConnectionLimits couldn't count it.
        application.MapHub<CloudHub>(CloudWire.Route, static connectionOptions =>
        {
            connectionOptions.Transports = HttpTransportType.WebSockets;
            // On a slow connection, sending the operator's tables takes a while.
            connectionOptions.TransportSendTimeout = SendTimeout;
        });
    }

    /// <summary>Waits until the operator presses Control+C or closes the server's window.</summary>
    public Task WaitForEnd()
    {
        // By default, closing the window kills the server. A backup of its file would then lack the latest changes, which are still in the journal next to it.
        _windowClosing = PosixSignalRegistration.Create(PosixSignal.SIGHUP, OnWindowClosing);
        return _application.WaitForShutdownAsync();
    }

    public async ValueTask DisposeAsync()
    {
        await _shutdown.CancelAsync();
        await _backgroundTasks;
        await _application.StopAsync();
        await _application.DisposeAsync();
    }

    /// <summary>
    /// Closes the connection after each request, because a game only sends one per connection. Otherwise a client could send a thousand requests at once,
    /// and refusing them takes ten times as long as sending them.
    /// </summary>
    private static Task CloseAfterRequest(HttpContext context, RequestDelegate next)
    {
        context.Response.Headers.Connection = "close";
        return next(context);
    }

    /// <summary>Refuses unencrypted requests from the internet, because others could read and change what players send.</summary>
    private static Task RequireHttps(HttpContext context, RequestDelegate next)
    {
        var isFromPrivateNetwork = context.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller);
        if (context.Request.IsHttps || isFromPrivateNetwork) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return context.Response.WriteAsync("From the internet, this server only accepts https. A reverse proxy must set X-Forwarded-Proto.");
    }

    /// <summary>
    /// Refuses negotiation, which games don't need. The library keeps a negotiated connection for a while, and a
    /// client could request millions.
    /// </summary>
    private static Task RefuseNegotiation(HttpContext context, RequestDelegate next)
    {
        if (!HttpMethods.IsPost(context.Request.Method)) return next(context);
        context.Response.StatusCode = StatusCodes.Status405MethodNotAllowed;
        return Task.CompletedTask;
    }

    /// <summary>
    /// Refuses requests from web pages. Otherwise a stranger's page in a player's browser could connect from that player's machine. Only browsers send an
    /// Origin header.
    /// </summary>
    private static Task RefuseWebPages(HttpContext context, RequestDelegate next)
    {
        if (context.Request.Headers.Origin.Count == 0) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    }

    private static Task Beat(ICloudDatabase database, Reachability reachability)
    {
        // Without heartbeats, the server counts as offline. So it only sends them while games can reach it.
        if (!reachability.IsReachable) return Task.CompletedTask;
        // Heartbeats need no additional space, so they work even if the disk is full.
        return reachability.TakeFullDisk() ? database.Run(Heartbeat.BeatDuringOutage) : database.Run(Heartbeat.Beat);
    }

    private void OnWindowClosing(PosixSignalContext signal)
    {
        signal.Cancel = true;
        _lifetime.StopApplication();
        // Windows kills the server when this method returns.
        if (OperatingSystem.IsWindows()) Thread.Sleep(Timeout.Infinite);
    }

    private async Task Repeat(TimeSpan period, Func<Task> work)
    {
        while (!_shutdown.IsCancellationRequested)
        {
            try
            {
                await work();
            }
            catch (Exception exception)
            {
                // Keep trying, because the database may be unavailable for a while.
                Log.Warning($"[CloudServer] A background task failed and will run again in {period.TotalSeconds} seconds: {exception.Message}");
            }
            await Task.Delay(period, _shutdown.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }
}
