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
    /// How many connections may be open before they have requested anything. Without a limit, silent clients could use up
    /// all of the system's resources.
    /// </summary>
    private const int MaxSilent = 10_000;

    /// <summary>
    /// How many bytes of a connection are buffered before anything reads them. With the library's default of a megabyte, a few
    /// connections would fill the memory.
    /// </summary>
    private const int MaxUnread = 64 * 1024;

    /// <summary>No game waits longer than this for its connection.</summary>
    private static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan LongestSend = TimeSpan.FromSeconds(30);

    /// <summary>
    /// Games reconnect immediately, and some still reach a server that is stopping. It waits no longer than this for them.
    /// </summary>
    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(2);

    private readonly WebApplication _application;
    private readonly CancellationTokenSource _end = new();
    private readonly Task _chores;

    private CloudServer(WebApplication application)
    {
        _application = application;
        var database = application.Services.GetRequiredService<ICloudDatabase>();
        var connectionLimits = application.Services.GetRequiredService<ConnectionLimits>();
        var presence = application.Services.GetRequiredService<Presence>();
        _chores = Task.WhenAll(
            // While no game can reach the server, it counts as offline.
            Repeat(Heartbeat.Period, () => connectionLimits.AreAlive ? database.Run(Heartbeat.Beat) : Task.CompletedTask),
            Repeat(Heartbeat.Period, () => database.Run(MatchQueue.PairPatient, [CloudLocks.Queue])),
            Repeat(Housekeeping.Period, () => Housekeeping.Sweep(database)),
            Repeat(Housekeeping.Period, () => Task.Run(presence.RemoveExpired)),
            Repeat(ChangeNotifier.Period, application.Services.GetRequiredService<ChangeNotifier>().Compare));
    }

    public ICollection<string> Addresses => _application.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses;

    public static async Task<CloudServer> Start(ServerOptions options)
    {
        if (options.File != null) Directory.CreateDirectory(Path.GetDirectoryName(options.File)!);
        // Otherwise it watches all folders below this one for changed settings. That could be the whole disk.
        var builder = WebApplication.CreateSlimBuilder(
            new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory, Args = ["--hostBuilder:reloadConfigOnChange=false"] });
        // The caller reports why the server can't start.
        builder.Logging.SetMinimumLevel(LogLevel.Warning).AddFilter("Microsoft.Extensions.Hosting", LogLevel.None)
            // Otherwise there would be a line for each connection above the limit.
            .AddFilter("Microsoft.AspNetCore.Server.Kestrel.Connections", LogLevel.Error);
        // Otherwise players would have to wait while the console window is blocked.
        builder.Services.Configure<ConsoleLoggerOptions>(static console => console.QueueFullMode = ConsoleLoggerQueueFullMode.DropWrite);
        var certificate = options.Certificate == null ? null : ServerCertificate.Read(options.Certificate);
        // When another server fails, all its games connect here at once. Those that find no place in the backlog
        // would have to wait for seconds.
        builder.Services.AddSingleton<IConnectionListenerFactory>(static services =>
            new SocketListenerFactory(backlog: MaxSilent, MaxUnread, services.GetRequiredService<ILogger<SocketListenerFactory>>()));
        builder.WebHost.UseUrls(options.Addresses).UseKestrelHttpsConfiguration().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxConcurrentConnections = MaxSilent;
            kestrel.Limits.MaxRequestBufferSize = MaxUnread;
            kestrel.Limits.KeepAliveTimeout = LongestSilence;
            kestrel.Limits.RequestHeadersTimeout = LongestSilence;
            var connectionLimits = kestrel.ApplicationServices.GetRequiredService<ConnectionLimits>();
            kestrel.ConfigureEndpointDefaults(endpoint =>
            {
                // An HTTP/2 connection can carry a hundred streams, but games need only one.
                endpoint.Protocols = HttpProtocols.Http1;
                endpoint.Use(next => connection => connectionLimits.CountConnection(connection, next));
            });
            kestrel.ConfigureHttpsDefaults(https =>
            {
                https.HandshakeTimeout = LongestSilence;
                // With TLS 1.3, a client could change its key endlessly. That is expensive, and the server would never notice it.
                https.SslProtocols = SslProtocols.Tls12;
                https.ServerCertificate = certificate?.Own;
                https.ServerCertificateChain = certificate?.Chain;
            });
        });
        builder.Services.AddSingleton<ICloudDatabase>(_ => options.File != null
            ? new CloudDatabase(options.File, isShared: true)
            : new PostgresDatabase(options.Database!)).AddHostedService<DatabaseOpener>();
        builder.Services.AddSingleton<RemoteValues>().AddSingleton<ChangeNotifier>().AddSingleton(new OwnAddresses(options.Names, certificate?.Own))
            .AddSingleton(new Limits(hasOneWriter: options.File != null)).AddSingleton(new ConnectionLimits())
            .AddSingleton(new Presence());
        builder.Services.Configure<HostOptions>(static host => host.ShutdownTimeout = LongestFarewell);
        builder.Services.AddSignalR(signalR =>
        {
            signalR.MaximumReceiveMessageSize = MaxMessageLength;
            // The library reads one more call than it may start, however long it is, and keeps it until the
            // game has received earlier answers.
            signalR.MaximumParallelInvocationsPerClient = 1;
            signalR.HandshakeTimeout = LongestSilence;
            signalR.ClientTimeoutInterval = CloudWire.Silence;
            signalR.KeepAliveInterval = CloudWire.KeepAlive;
            signalR.AddFilter<Limits>();
        }).AddJsonProtocol(static json =>
        {
            json.PayloadSerializerOptions.TypeInfoResolverChain.Insert(0, CloudWireTypes.Default);
            json.PayloadSerializerOptions.Converters.Add(new ChunkedText());
        });
        // If two protocols have the same name, the one added later is used.
        builder.Services.AddHttpContextAccessor().AddSingleton<IHubProtocol, StrictProtocol>();

        var application = builder.Build();
        // A reverse proxy may report who has called it, and how. In a container, its address is a private one.
        var web = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto };
        foreach (var network in PrivateNetwork.Networks) web.KnownIPNetworks.Add(network);
        application.UseForwardedHeaders(web);
        application.Use(HangUp);
        application.Use(RefuseOpenLines);
        application.Use(RefuseAgreements);
        application.Use(RefusePages);
        application.Use(application.Services.GetRequiredService<ConnectionLimits>().CountRequest);
        // Other transports outlast a single request, so nothing could count their connections.
        application.MapHub<CloudHub>(CloudWire.Route, static line =>
        {
            line.Transports = HttpTransportType.WebSockets;
            // The operator's tables for all players take a while on a slow connection.
            line.TransportSendTimeout = LongestSend;
        });
        await application.StartAsync();
        return new(application);
    }

    public Task WaitForEnd() => _application.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await _end.CancelAsync();
        await _chores;
        await _application.StopAsync();
        await _application.DisposeAsync();
    }

    /// <summary>
    /// Closes the connection after each request, because a game only needs one. Otherwise a client could send a thousand
    /// requests at once, and refusing them takes the server ten times as long as sending them.
    /// </summary>
    private static Task HangUp(HttpContext context, RequestDelegate next)
    {
        context.Response.Headers.Connection = "close";
        return next(context);
    }

    /// <summary>Only accepts https from the internet. Otherwise others could read and change what players send.</summary>
    private static Task RefuseOpenLines(HttpContext context, RequestDelegate next)
    {
        if (context.Request.IsHttps || context.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller)) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return context.Response.WriteAsync("Only https is safe here.");
    }

    /// <summary>
    /// Refuses negotiation, which games don't need. The library keeps a negotiated connection for a while, and a
    /// client could request millions.
    /// </summary>
    private static Task RefuseAgreements(HttpContext context, RequestDelegate next)
    {
        if (!HttpMethods.IsPost(context.Request.Method)) return next(context);
        context.Response.StatusCode = StatusCodes.Status405MethodNotAllowed;
        return Task.CompletedTask;
    }

    /// <summary>
    /// Refuses requests from web pages. A page in a friend's browser calls from the friend's machine, no matter who has written
    /// it. Only browsers send an origin.
    /// </summary>
    private static Task RefusePages(HttpContext context, RequestDelegate next)
    {
        if (context.Request.Headers.Origin.Count == 0) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    }

    private async Task Repeat(TimeSpan period, Func<Task> work)
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                await work();
            }
            catch (Exception exception)
            {
                // The next attempt follows soon. The database may be unavailable for a while.
                Log.Warning($"[CloudServer] {exception.Message}");
            }
            await Task.Delay(period, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }
}
