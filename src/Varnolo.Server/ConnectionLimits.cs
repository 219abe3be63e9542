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
/// <param name="signInTimeout">How long a connection may stay open before a player signs in.</param>
sealed class ConnectionLimits(Reachability reachability, TimeSpan? signInTimeout = null)
{
    /// <summary>The restrictions of a connection on which no player has signed in yet.</summary>
    /// <param name="reservation">The connection's place among those from the same address.</param>
    private sealed class GuestRestrictions(ConnectionContext connection, TimeSpan timeout, IDisposable reservation) : IDisposable
    {
        private readonly Timer _timer = new(_ => connection.Abort(), null, timeout, Timeout.InfiniteTimeSpan);

        public bool HaveEnded { get; private set; }

        /// <summary>Lets the connection stay open, and frees its place for another guest. Called when a player signs in or the connection ends.</summary>
        public void Dispose()
        {
            HaveEnded = true;
            _timer.Dispose();
            reservation.Dispose();
        }
    }

    /// <summary>Covers the game's own timeouts for connecting and signing in.</summary>
    private static readonly TimeSpan DefaultSignInTimeout = TimeSpan.FromSeconds(25);

    /// <summary>The reservation of players in the same network, who have no limits.</summary>
    private static readonly IDisposable Unlimited = new Subscription(static () => { });

    /// <summary>
    /// The open requests from each address, and the connections on which nobody has signed in yet. Several players behind one address may sign in at the same
    /// time. Those above the limit try again a second later.
    /// </summary>
    private readonly ConcurrencyLimit<string> _requestsPerAddress = new(100), _guestsPerAddress = new(20);

    /// <summary>
    /// New connections from each address. With https, it takes ten times as long to accept a connection as to open one. A game that isn't connected tries
    /// once per second.
    /// </summary>
    private readonly RateLimit _connections = new("connections", 1000, TimeSpan.FromMinutes(1));

    /// <summary>The frames on each connection. A game sends one per message, but a reverse proxy may split a large save into frames of one kilobyte.</summary>
    private readonly RateLimit _frames = new("frames", 5000, TimeSpan.FromSeconds(10));

    /// <summary>
    /// The open connections of each player. A game has one, and briefly a second one when it reconnects. The limit also protects the memory, because received
    /// data takes up space before it is counted.
    /// </summary>
    private readonly ConcurrencyLimit<string> _connectionsPerPlayer = new(10);

    /// <summary>
    /// New accounts from each address. Two school classes can start to play in the same lesson, but somebody who wants to fill the leaderboards only gets
    /// twenty accounts per hour.
    /// </summary>
    private readonly RateLimit _newAccounts = new("new accounts", 60, TimeSpan.FromHours(3));

    /// <summary>
    /// Serves a connection until it ends. The connection is closed early if nobody signs in, or if its address has opened too many connections or has too many
    /// on which nobody has signed in yet.
    /// </summary>
    public async Task ServeConnection(ConnectionContext connection, ConnectionDelegate next)
    {
        if (ReserveGuest((connection.RemoteEndPoint as IPEndPoint)?.Address) is not { } reservation)
        {
            connection.Abort();
            return;
        }
        using var restrictions = new GuestRestrictions(connection, signInTimeout ?? DefaultSignInTimeout, reservation);
        connection.Items[typeof(GuestRestrictions)] = restrictions;
        await next(connection);
    }

    /// <summary>Serves a game's request until it ends, or refuses it if its address already has too many.</summary>
    public async Task ServeRequest(HttpContext context, RequestDelegate next)
    {
        using var reservation = ReserveRequest(context.Connection.RemoteIpAddress);
        if (reservation == null)
        {
            context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
            return;
        }
        if (context.Features.Get<IHttpUpgradeFeature>() is { } upgrade) LimitWebSocket(context, upgrade);
        await next(context);
    }

    /// <summary>Counts a new account towards its address's limit, unless the caller is in the same network. A stranger could create thousands.</summary>
    public void CountNewAccount(IPAddress? caller)
    {
        if (GetPublicAddressKey(caller) is { } publicAddress) _newAccounts.UseOrThrow(publicAddress);
    }

    /// <summary>Reserves one more connection for the player until the returned object is disposed.</summary>
    public IDisposable ReserveConnection(string account)
    {
        var reservation = _connectionsPerPlayer.TryTake(account) ?? throw new CloudException(CloudError.Unavailable, "Too many connections at once");
        reachability.RecordConnection();
        return new Subscription(() =>
        {
            reservation.Dispose();
            reachability.RecordDisconnection();
        });
    }

    /// <summary>Called when a player has signed in. The connection may stay open then, and no longer counts towards the limit for guests.</summary>
    public static void RecordSignIn(HttpContext context) => FindRestrictions(context).Dispose();

    /// <summary>
    /// Returns an action that closes the connection immediately. The library would wait a long time for a game that receives
    /// nothing, and keep all its unsent data.
    /// </summary>
    public static Action GetDisconnectAction(HttpContext context) => () =>
    {
        try
        {
            context.Abort();
        }
        catch (ObjectDisposedException)
        {
            // The connection has already ended.
        }
    };

    /// <summary>
    /// Limits what the game sends once its request has become a WebSocket: only a little before a player has signed in, and only so many frames at any time.
    /// </summary>
    private void LimitWebSocket(HttpContext context, IHttpUpgradeFeature upgrade)
    {
        var restrictions = FindRestrictions(context);
        var requestId = context.TraceIdentifier;
        context.Features.Set<IHttpUpgradeFeature>(new LimitedStream.Upgrade(upgrade, IsGuest, TryCountFrames));

        bool IsGuest() => !restrictions.HaveEnded;
        bool TryCountFrames(int count) => _frames.TryUse(requestId, count);
    }

    /// <summary>Reserves one more connection that hasn't signed in yet.</summary>
    /// <returns>Null if the caller's address has too many, or has opened too many connections recently.</returns>
    private IDisposable? ReserveGuest(IPAddress? caller)
    {
        if (GetPublicAddressKey(caller) is not { } publicAddress) return Unlimited;
        return _connections.TryUse(publicAddress, 1) ? _guestsPerAddress.TryTake(publicAddress) : null;
    }

    /// <summary>Reserves one more open request.</summary>
    /// <returns>Null if the caller's address has too many.</returns>
    private IDisposable? ReserveRequest(IPAddress? caller) =>
        GetPublicAddressKey(caller) is { } publicAddress ? _requestsPerAddress.TryTake(publicAddress) : Unlimited;

    private static GuestRestrictions FindRestrictions(HttpContext context) =>
        (GuestRestrictions)context.Features.GetRequiredFeature<IConnectionItemsFeature>().Items[typeof(GuestRestrictions)]!;

    /// <summary>Returns a key for a caller from the internet, or null for players in the same network.</summary>
    private static string? GetPublicAddressKey(IPAddress? caller)
    {
        if (caller is { IsIPv4MappedToIPv6: true }) caller = caller.MapToIPv4();
        if (caller != null && PrivateNetwork.Contains(caller)) return null;
        // With IPv6, anybody can get 65,536 networks with countless addresses for free. They all begin with the same six bytes.
        return caller is { AddressFamily: AddressFamily.InterNetworkV6 } ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(0, 6)) : $"{caller}";
    }
}
