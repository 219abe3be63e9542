/*
 * Checks the server's limits on requests, connections and new accounts per address, the time
 * allowed for signing in, and the records of who is reachable or present. xUnit builds a new
 * instance for each case, so the counts start afresh, and _connectionLimits reports to the same
 * _reachability that the tests read. The limit tests push a fixed number of attempts through one
 * address and count how often the handler runs. A private address gets a higher limit than a
 * public one.
 */
using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

public sealed class ConnectionLimitsTests
{
    private readonly Reachability _reachability = new();
    private readonly ConnectionLimits _connectionLimits;

    public ConnectionLimitsTests() => _connectionLimits = new(_reachability);

    [Theory]
    [InlineData("203.0.113.7", 100)]
    [InlineData("2001:db8:7:{0:x}::1", 100)]
    [InlineData("192.168.0.7", 150)]
    public async Task Concurrent_requests_from_one_public_address_are_limited(string address, int limit)
    {
        // Accepted requests share this task and so stay open until SetResult.
        var end = new TaskCompletionSource();
        var openCount = 0;
        // ToList starts all 150 calls on this thread before the count is read. Call 149 turns the
        // IPv6 pattern into 2001:db8:7:95::1, so the networks differ only after the first 48 bits
        // and must share one limit.
        var calls = Enumerable.Range(0, 150).Select(Call).ToList();
        Assert.Equal(limit, openCount);
        end.SetResult();
        await Task.WhenAll(calls);
        // Finished requests must give their places back, so one more gets in: 101 for a public
        // address.
        await Call(0);
        Assert.Equal(limit + 1, openCount);

        // A single household has many IPv6 networks.
        Task Call(int network) => _connectionLimits.ServeRequest(
            new DefaultHttpContext { Connection = { RemoteIpAddress = IPAddress.Parse(string.Format(address, network)) } },
            _ =>
            {
                openCount++;
                return end.Task;
            });
    }

    [Theory]
    [InlineData("203.0.113.7", 20)]
    [InlineData("192.168.0.7", 50)]
    public async Task Connections_without_a_signed_in_player_are_limited(string address, int limit)
    {
        var end = new TaskCompletionSource();
        var accepted = new List<ConnectionContext>();
        var connections = Enumerable.Range(0, 50).Select(_ => Connect()).ToList();
        Assert.Equal(limit, accepted.Count);
        // Signing in frees the places of the accepted connections. For the public address, 20 of
        // 50 get in, and then one more.
        foreach (var connection in accepted.ToList()) SignIn(connection);
        connections.Add(Connect());
        Assert.Equal(limit + 1, accepted.Count);
        end.SetResult();
        await Task.WhenAll(connections);

        Task Connect() => _connectionLimits.ServeConnection(
            new DefaultConnectionContext { RemoteEndPoint = new IPEndPoint(IPAddress.Parse(address), 1) },
            connection =>
            {
                accepted.Add(connection);
                return end.Task;
            });
    }

    [Theory]
    [InlineData("203.0.113.7", 1000)]
    [InlineData("192.168.0.7", 2000)]
    public async Task Repeated_connections_from_one_public_address_are_limited(string address, int limit)
    {
        var accepted = 0;
        for (var i = 0; i < 2000; i++)
            await _connectionLimits.ServeConnection(new DefaultConnectionContext { RemoteEndPoint = new IPEndPoint(IPAddress.Parse(address), 1) }, _ =>
            {
                accepted++;
                return Task.CompletedTask;
            });
        // Each connection ends at once, so this limit concerns their number over time. The private
        // address must get all 2000 through, as accepted can't exceed that.
        Assert.InRange(accepted, limit, limit + 200);
    }

    /// <summary>
    /// A refusal is an exception, and TakeWhile stops at the first one, so Count gives the accounts
    /// created before it.
    /// </summary>
    [Theory]
    [InlineData("203.0.113.7", 60)]
    [InlineData("192.168.0.7", 100)]
    public void New_accounts_from_one_public_address_are_limited(string address, int limit) =>
        Assert.Equal(limit,
            Enumerable.Range(0, 100).TakeWhile(_ => Record.Exception(() => _connectionLimits.CountNewAccount(IPAddress.Parse(address))) == null).Count());

    [Fact]
    public async Task Connections_that_do_not_sign_in_promptly_are_closed()
    {
        var connectionLimits = new ConnectionLimits(_reachability, TimeSpan.FromSeconds(2));
        var signedIn = new DefaultConnectionContext();
        var anonymous = new DefaultConnectionContext();
        var tasks = new[] { signedIn, anonymous }.Select(connection => connectionLimits.ServeConnection(connection, async connection =>
        {
            if (connection == signedIn) SignIn(connection);
            // Both handlers wait until their connection is closed. SuppressThrowing lets the
            // cancelled wait end normally.
            await Task.Delay(Timeout.Infinite, connection.ConnectionClosed).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        })).ToList();
        await tasks[1].WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);
        Assert.False(tasks[0].IsCompleted);
        signedIn.Abort();
    }

    private static void SignIn(ConnectionContext connection)
    {
        // RecordSignIn only gets an HTTP context, so the connection's items are attached to it as
        // a feature.
        var context = new DefaultHttpContext();
        context.Features.Set<IConnectionItemsFeature>((DefaultConnectionContext)connection);
        ConnectionLimits.RecordSignIn(context);
    }

    [Fact]
    public void A_server_counts_as_offline_if_connected_games_send_nothing()
    {
        Assert.True(_reachability.IsReachable);
        // A reservation without activity makes the server unreachable, even after it is released,
        // until activity is recorded.
        using (_connectionLimits.ReserveConnection("ada")) Assert.False(_reachability.IsReachable);
        Assert.False(_reachability.IsReachable);
        using (_connectionLimits.ReserveConnection("ada")) _reachability.RecordActivity();
        Assert.True(_reachability.IsReachable);
    }

    /// <summary>
    /// Players who were away themselves can't report a silent opponent. If short breaks counted, a player whose connection drops
    /// twice a minute could never report one.
    /// </summary>
    [Theory]
    [InlineData(5, true)]
    [InlineData(20, false)]
    public void Players_who_reconnect_quickly_count_as_continuously_online(int seconds, bool hasStayed)
    {
        // The last activity is at 60 seconds. A check at 65 keeps the player's first arrival time,
        // while one at 80 has dropped it.
        var clock = new ManualClock();
        var presence = new Presence(clock);
        var since = presence.Arrive("ada");
        clock.Seconds += 60;
        presence.RecordActivity("ada");
        clock.Seconds += seconds;
        presence.RemoveExpired();
        Assert.Equal(hasStayed, presence.Arrive("ada") == since);
    }

    private sealed class ManualClock : TimeProvider
    {
        public long Seconds { get; set; }
        /// <summary>
        /// One timestamp unit is one second, so tests can move time by whole seconds.
        /// </summary>
        public override long TimestampFrequency => 1;

        public override long GetTimestamp() => Seconds;
    }
}
