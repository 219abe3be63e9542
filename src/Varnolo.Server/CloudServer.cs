using System.Security.Authentication;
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

/// <summary>The cloud for players on many machines. Access, functions and referee are those of the game's own cloud.</summary>
sealed class CloudServer : IAsyncDisposable
{
    public const int LargestMessage = 512 * 1024;

    /// <summary>So many may be about to say what they want. Without an end to them, whoever says nothing could take all that the system has.</summary>
    private const int MostSilent = 10_000;

    /// <summary>So many bytes are taken from a line before anybody wants them. With the library's megabyte, few lines would fill the memory.</summary>
    private const int MostUnread = 64 * 1024;

    /// <summary>No game waits longer until its line stands.</summary>
    private static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan LongestSend = TimeSpan.FromSeconds(30);

    /// <summary>Games call again at once, and some still get a line from a server that is ending. It does not wait for them.</summary>
    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(2);

    private readonly WebApplication _application;
    private readonly CancellationTokenSource _end = new();
    private readonly Task _chores;

    private CloudServer(WebApplication application)
    {
        _application = application;
        var database = application.Services.GetRequiredService<ICloudDatabase>();
        var lines = application.Services.GetRequiredService<Lines>();
        var presence = application.Services.GetRequiredService<Presence>();
        _chores = Task.WhenAll(
            // While nobody can reach the server, it is as good as away.
            Repeat(Heartbeat.Period, () => lines.AreAlive ? database.Run(Heartbeat.Beat) : Task.CompletedTask),
            Repeat(Heartbeat.Period, () => database.Run(MatchQueue.PairPatient, [CloudLocks.Queue])),
            Repeat(Housekeeping.Period, () => Housekeeping.Sweep(database)),
            Repeat(Housekeeping.Period, () => Task.Run(presence.ForgetGone)),
            Repeat(Switchboard.Period, application.Services.GetRequiredService<Switchboard>().Compare));
    }

    public ICollection<string> Addresses => _application.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses;

    public static async Task<CloudServer> Start(ServerOptions options)
    {
        if (options.File != null) Directory.CreateDirectory(Path.GetDirectoryName(options.File)!);
        // Else it watches all folders below this one for settings that change. That could be the whole disk.
        var builder = WebApplication.CreateSlimBuilder(
            new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory, Args = ["--hostBuilder:reloadConfigOnChange=false"] });
        // Why it cannot start is said by whoever wanted it to.
        builder.Logging.SetMinimumLevel(LogLevel.Warning).AddFilter("Microsoft.Extensions.Hosting", LogLevel.None)
            // One line for each connection that is one too many.
            .AddFilter("Microsoft.AspNetCore.Server.Kestrel.Connections", LogLevel.Error);
        // Else players would wait for a window that takes nothing for a while.
        builder.Services.Configure<ConsoleLoggerOptions>(static console => console.QueueFullMode = ConsoleLoggerQueueFullMode.DropWrite);
        var certificate = options.Certificate == null ? null : ServerCertificate.Read(options.Certificate);
        // When another server has gone, all its games call here at once, and the system lets those wait for seconds who find no place to knock.
        builder.WebHost.UseSockets(static sockets => (sockets.Backlog, sockets.MaxReadBufferSize) = (MostSilent, MostUnread));
        builder.WebHost.UseUrls(options.Addresses).UseKestrelHttpsConfiguration().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxConcurrentConnections = MostSilent;
            kestrel.Limits.MaxRequestBufferSize = MostUnread;
            kestrel.Limits.KeepAliveTimeout = LongestSilence;
            kestrel.Limits.RequestHeadersTimeout = LongestSilence;
            var lines = kestrel.ApplicationServices.GetRequiredService<Lines>();
            kestrel.ConfigureEndpointDefaults(endpoint =>
            {
                // One connection of the newer kind carries a hundred lines, and games need but one.
                endpoint.Protocols = HttpProtocols.Http1;
                endpoint.Use(next => connection => lines.CountConnection(connection, next));
            });
            kestrel.ConfigureHttpsDefaults(https =>
            {
                https.HandshakeTimeout = LongestSilence;
                // With the next one, anybody may change his key without end, which is dear, and nobody here would ever hear of it.
                https.SslProtocols = SslProtocols.Tls12;
                https.ServerCertificate = certificate?.Own;
                https.ServerCertificateChain = certificate?.Chain;
            });
        });
        builder.Services.AddSingleton<ICloudDatabase>(_ => options.File != null
            ? new CloudDatabase(options.File, isShared: true)
            : new PostgresDatabase(options.Database!));
        builder.Services.AddSingleton<RemoteValues>().AddSingleton<Switchboard>().AddSingleton(new OwnAddresses(options.Names, certificate?.Own))
            .AddSingleton(new Limits(hasOneWriter: options.File != null)).AddSingleton(new Lines())
            .AddSingleton(new Presence());
        builder.Services.Configure<HostOptions>(static host => host.ShutdownTimeout = LongestFarewell);
        builder.Services.AddSignalR(signalR =>
        {
            signalR.MaximumReceiveMessageSize = LargestMessage;
            // The library reads one more call than it may begin, however long that is, and keeps it until a game takes its answers.
            signalR.MaximumParallelInvocationsPerClient = 1;
            signalR.HandshakeTimeout = LongestSilence;
            signalR.ClientTimeoutInterval = CloudWire.Silence;
            signalR.KeepAliveInterval = CloudWire.KeepAlive;
            signalR.AddFilter<Limits>();
        }).AddJsonProtocol(static json =>
        {
            json.PayloadSerializerOptions.TypeInfoResolverChain.Insert(0, CloudWireTypes.Default);
            json.PayloadSerializerOptions.Converters.Add(new TextInPieces());
        });
        // Of two protocols with one name, the later one counts.
        builder.Services.AddHttpContextAccessor().AddSingleton<IHubProtocol, PlainCalls>();

        var application = builder.Build();
        // A web server in front may say who has called it, and how. In a container it has an address of its own near by.
        var web = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto };
        foreach (var network in PrivateNetwork.Networks) web.KnownIPNetworks.Add(network);
        application.UseForwardedHeaders(web);
        application.Use(HangUp);
        application.Use(RefuseOpenLines);
        application.Use(RefuseAgreements);
        application.Use(RefusePages);
        application.Use(application.Services.GetRequiredService<Lines>().CountLine);
        // Other lines last from one call to the next, and nobody could count them.
        application.MapHub<CloudHub>(CloudWire.Route, static line =>
        {
            line.Transports = HttpTransportType.WebSockets;
            // Tables that the operator gives to everybody take a while on a thin line.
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
    /// A game asks for its line and for nothing else. Whoever asks for a thousand pages in one breath would have each refused, which
    /// takes the server ten times as long as him.
    /// </summary>
    private static Task HangUp(HttpContext context, RequestDelegate next)
    {
        context.Response.Headers.Connection = "close";
        return next(context);
    }

    /// <summary>Without https, anybody on the way could read and change what players send.</summary>
    private static Task RefuseOpenLines(HttpContext context, RequestDelegate next)
    {
        if (context.Request.IsHttps || context.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller)) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return context.Response.WriteAsync("Only https is safe here.");
    }

    /// <summary>Games begin without agreeing on how. A line that is only agreed on is kept for a while, and anybody could ask for millions.</summary>
    private static Task RefuseAgreements(HttpContext context, RequestDelegate next)
    {
        if (!HttpMethods.IsPost(context.Request.Method)) return next(context);
        context.Response.StatusCode = StatusCodes.Status405MethodNotAllowed;
        return Task.CompletedTask;
    }

    /// <summary>A page in a friend's browser calls from his machine, whoever has written it. Only browsers say where a call began.</summary>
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
                // It has its next chance soon: the database may be away for a while.
                Log.Warning($"[CloudServer] {exception.Message}");
            }
            await Task.Delay(period, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }
}
