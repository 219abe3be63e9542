using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http.Features;
using Stagix;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>Limits how many connections each player may have, and how many may come from the same address on the internet.</summary>
/// <param name="timeToSignIn">How long a connection may stay open before a player signs in.</param>
sealed class ConnectionLimits(TimeSpan? timeToSignIn = null)
{
    /// <summary>A connection on which no player has signed in yet. Disposed when one does, or when the connection ends.</summary>
    private sealed class Guest(ConnectionContext connection, TimeSpan time, IDisposable? right) : IDisposable
    {
        private readonly Timer _timer = new(_ => connection.Abort(), null, time, Timeout.InfiniteTimeSpan);
        private IDisposable? _right = right;

        public bool IsGone { get; private set; }

        public void Dispose()
        {
            IsGone = true;
            _timer.Dispose();
            Interlocked.Exchange(ref _right, null)?.Dispose();
        }
    }

    /// <summary>How long games try to sign in.</summary>
    private static readonly TimeSpan TimeToSignIn = TimeSpan.FromSeconds(25);

    /// <summary>Every connected game sends something within this time.</summary>
    private static readonly TimeSpan LongestSilence = 2 * CloudWire.KeepAlive;

    /// <summary>After this long, the games are considered gone, for example because their machines have gone to sleep.</summary>
    private static readonly TimeSpan LongestOutage = TimeSpan.FromMinutes(5);

    private long _heardAt = Stopwatch.GetTimestamp() - (long)(LongestSilence.TotalSeconds * Stopwatch.Frequency);
    private int _open;
    private volatile bool _areLost;

    /// <summary>Several players behind one address may sign in at the same time. Those above the limit try again a second later.</summary>
    private readonly ConcurrencyLimit<string> _fromOneAddress = new(100), _guestsFromOneAddress = new(20);

    /// <summary>
    /// With https, accepting a connection costs ten times as much as opening one. Games that aren't connected try once per second.
    /// </summary>
    private readonly RateLimit _connections = new("connections", 1000, TimeSpan.FromMinutes(1));

    /// <summary>
    /// For each connection. A game sends one frame per message, but a reverse proxy may split a large save into frames of a kilobyte.
    /// </summary>
    private readonly RateLimit _frames = new("frames", 5000, TimeSpan.FromSeconds(10));

    /// <summary>
    /// A game has one connection, and briefly a second one when it reconnects. What arrives on each of them is
    /// in memory before it is counted.
    /// </summary>
    private readonly ConcurrencyLimit<string> _ofOnePlayer = new(10);

    /// <summary>
    /// Two school classes may start to play in the same lesson. Somebody who wants to fill the leaderboards gets no more
    /// than twenty accounts per hour.
    /// </summary>
    private readonly RateLimit _newAccounts = new("new accounts", 60, TimeSpan.FromHours(3));

    /// <summary>
    /// Whether games can reach the server. If all of them fall silent and none has disconnected, the
    /// server itself has lost its network.
    /// </summary>
    public bool AreAlive => IsHeard || Volatile.Read(ref _open) == 0 && (!_areLost || Silence > LongestOutage);

    private bool IsHeard => Silence < LongestSilence;

    private TimeSpan Silence => Stopwatch.GetElapsedTime(Interlocked.Read(ref _heardAt));

    /// <summary>Called when a game has sent something.</summary>
    public void RecordActivity() => Interlocked.Exchange(ref _heardAt, Stopwatch.GetTimestamp());

    /// <summary>
    /// Serves a connection until it ends, whether it requests anything or not. It is closed if nobody signs in on it, if too
    /// many others from its address haven't signed in yet, or if too many are opened from there.
    /// </summary>
    public async Task CountConnection(ConnectionContext connection, ConnectionDelegate next)
    {
        var stranger = FindStranger((connection.RemoteEndPoint as IPEndPoint)?.Address);
        var right = stranger != null && _connections.TryUse(stranger, 1) ? _guestsFromOneAddress.TryTake(stranger) : null;
        using var guest = new Guest(connection, timeToSignIn ?? TimeToSignIn, right);
        connection.Items[typeof(Guest)] = guest;
        if (stranger != null && right == null) connection.Abort();
        else await next(connection);
    }

    /// <summary>Serves a game's request until it ends, unless its address has too many already.</summary>
    public async Task CountRequest(HttpContext context, RequestDelegate next)
    {
        var stranger = FindStranger(context.Connection.RemoteIpAddress);
        using var line = stranger == null ? null : _fromOneAddress.TryTake(stranger);
        if (stranger != null && line == null)
        {
            context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
            return;
        }
        if (context.Features.Get<IHttpUpgradeFeature>() is { } web)
        {
            var guest = FindGuest(context);
            var name = context.TraceIdentifier;
            context.Features.Set<IHttpUpgradeFeature>(new LimitedStream.Upgrade(web, () => !guest.IsGone, frames => _frames.TryUse(name, frames)));
        }
        await next(context);
    }

    /// <summary>
    /// Players in the same network aren't limited. Only callers from the internet could be one person with a thousand keys.
    /// </summary>
    public void CountNewAccount(IPAddress? caller)
    {
        if (FindStranger(caller) is { } stranger) _newAccounts.Count(stranger);
    }

    /// <summary>Reserves one more connection for the player until the returned object is disposed.</summary>
    public IDisposable Take(string account)
    {
        var line = _ofOnePlayer.TryTake(account) ?? throw new CloudException(CloudError.Unavailable, "Too many connections at once");
        Interlocked.Increment(ref _open);
        return new Subscription(() =>
        {
            line.Dispose();
            if (Interlocked.Decrement(ref _open) == 0) _areLost = !IsHeard;
        });
    }

    /// <summary>Called when a player has signed in, so that the connection may stay open.</summary>
    public static void Welcome(HttpContext line) => FindGuest(line).Dispose();

    /// <summary>
    /// Returns an action that closes the connection immediately. The library would wait long for a game that receives
    /// nothing, and keep all its unsent data.
    /// </summary>
    public static Action FindEnd(HttpContext line) => () =>
    {
        try
        {
            line.Abort();
        }
        catch (ObjectDisposedException)
        {
            // The connection has already ended.
        }
    };

    private static Guest FindGuest(HttpContext line) => (Guest)line.Features.GetRequiredFeature<IConnectionItemsFeature>().Items[typeof(Guest)]!;

    /// <summary>Returns a key for a caller from the internet, or null for players in the same network.</summary>
    private static string? FindStranger(IPAddress? caller)
    {
        if (caller is { IsIPv4MappedToIPv6: true }) caller = caller.MapToIPv4();
        if (caller != null && PrivateNetwork.Contains(caller)) return null;
        // With IPv6, anybody can get 65,536 networks with countless addresses for free. They all begin with the same six bytes.
        return caller is { AddressFamily: AddressFamily.InterNetworkV6 } ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(0, 6)) : $"{caller}";
    }
}
