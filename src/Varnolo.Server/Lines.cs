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

/// <summary>How many lines players may have to the server, and how many strangers may be behind one address.</summary>
/// <param name="timeToSignIn">How long a connection may do without a player.</param>
sealed class Lines(TimeSpan? timeToSignIn = null)
{
    /// <summary>A connection on which nobody has signed in yet. Disposed when somebody has, or when it ends.</summary>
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

    /// <summary>As long as games try it.</summary>
    private static readonly TimeSpan TimeToSignIn = TimeSpan.FromSeconds(25);

    /// <summary>By then each game has said again that it is there.</summary>
    private static readonly TimeSpan LongestSilence = 2 * CloudWire.KeepAlive;

    /// <summary>After so long they have gone, as machines do that fall asleep.</summary>
    private static readonly TimeSpan LongestOutage = TimeSpan.FromMinutes(5);

    private long _heardAt = Stopwatch.GetTimestamp() - (long)(LongestSilence.TotalSeconds * Stopwatch.Frequency);
    private int _open;
    private volatile bool _areLost;

    /// <summary>Friends behind one address sign in at once, and those for whom there was no room call again a second later.</summary>
    private readonly Shares<string> _fromOneAddress = new(100), _guestsFromOneAddress = new(20);

    /// <summary>With https, to answer one costs ten times as much as to knock. Games without a line call once a second.</summary>
    private readonly Allowance _connections = new("connections", 1000, TimeSpan.FromMinutes(1));

    /// <summary>On one line. A game needs one for whatever it says, but a web server in front may make one of each kilobyte of a large save.</summary>
    private readonly Allowance _frames = new("frames", 5000, TimeSpan.FromSeconds(10));

    /// <summary>A game has one, and for a moment another one when it calls again. What comes by each lies in the memory before anybody counts it.</summary>
    private readonly Shares<string> _ofOnePlayer = new(10);

    /// <summary>Two classes of a school may begin in the same lesson. Whoever wants to fill leaderboards gets no more than twenty an hour.</summary>
    private readonly Allowance _newAccounts = new("new accounts", 60, TimeSpan.FromHours(3));

    /// <summary>Whether games can reach the server. Where all of them fall silent, and none has hung up, its own way out is gone.</summary>
    public bool AreAlive => IsHeard || Volatile.Read(ref _open) == 0 && (!_areLost || Silence > LongestOutage);

    private bool IsHeard => Silence < LongestSilence;

    private TimeSpan Silence => Stopwatch.GetElapsedTime(Interlocked.Read(ref _heardAt));

    /// <summary>A game has said something.</summary>
    public void Hear() => Interlocked.Exchange(ref _heardAt, Stopwatch.GetTimestamp());

    /// <summary>
    /// Serves a connection until it ends, whether it asks for anything or not, unless nobody signs in on it, too many others from
    /// its address have not done so yet, or one after the other comes from there.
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

    /// <summary>Answers a line until it ends, unless its address has too many already.</summary>
    public async Task CountLine(HttpContext context, RequestDelegate next)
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
            context.Features.Set<IHttpUpgradeFeature>(new LineStream.Upgrade(web, () => !guest.IsGone, frames => _frames.TryUse(name, frames)));
        }
        await next(context);
    }

    /// <summary>Friends behind one address are let in: only strangers could be one person with a thousand keys.</summary>
    public void CountNewAccount(IPAddress? caller)
    {
        if (FindStranger(caller) is { } stranger) _newAccounts.Count(stranger);
    }

    /// <summary>The player's right to one more line, until the answer is disposed.</summary>
    public IDisposable Take(string account)
    {
        var line = _ofOnePlayer.TryTake(account) ?? throw new CloudException(CloudError.Unavailable, "Too many lines at once");
        Interlocked.Increment(ref _open);
        return new Subscription(() =>
        {
            line.Dispose();
            if (Interlocked.Decrement(ref _open) == 0) _areLost = !IsHeard;
        });
    }

    /// <summary>Somebody has signed in, and the connection may last.</summary>
    public static void Welcome(HttpContext line) => FindGuest(line).Dispose();

    /// <summary>What ends the line at once. The library would wait for long for a game that takes nothing, with all that it has not taken.</summary>
    public static Action FindEnd(HttpContext line) => () =>
    {
        try
        {
            line.Abort();
        }
        catch (ObjectDisposedException)
        {
            // It has ended by itself.
        }
    };

    private static Guest FindGuest(HttpContext line) => (Guest)line.Features.GetRequiredFeature<IConnectionItemsFeature>().Items[typeof(Guest)]!;

    /// <summary>Who calls from the internet; null for friends in the same network.</summary>
    private static string? FindStranger(IPAddress? caller)
    {
        if (caller is { IsIPv4MappedToIPv6: true }) caller = caller.MapToIPv4();
        if (caller != null && PrivateNetwork.Contains(caller)) return null;
        // With the newer kind, anybody can have 65,536 networks of countless addresses for nothing. They all begin alike.
        return caller is { AddressFamily: AddressFamily.InterNetworkV6 } ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(0, 6)) : $"{caller}";
    }
}
