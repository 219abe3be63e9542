using System.Net;
using System.Net.Sockets;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// How much one player may ask of the server: far more than any game does, and far less than would disturb others. A
/// connection may carry any number of calls, so they are counted here and not where connections are.
/// </summary>
sealed class Limits : IHubFilter, IDisposable
{
    /// <param name="Count">So many at once, and again so many within each period.</param>
    private sealed record Limit(string What, int Count, TimeSpan Period)
    {
        public PartitionedRateLimiter<string> CreateLimiter() => PartitionedRateLimiter.Create<string, string>(whose => RateLimitPartition.GetTokenBucketLimiter(
            whose,
            _ => new()
            {
                TokenLimit = Count, TokensPerPeriod = Count, ReplenishmentPeriod = Period, QueueLimit = 0, AutoReplenishment = true,
            }));
    }

    private static readonly Limit
        Calls = new("calls", 200, TimeSpan.FromSeconds(10)),
        Writes = new("documents", 600, TimeSpan.FromMinutes(10)),
        Letters = new("letters", 32 * 1024 * 1024, TimeSpan.FromMinutes(10)),
        Searches = new("searches", 30, TimeSpan.FromMinutes(1)),
        RoomCodes = new("room codes", 10, TimeSpan.FromMinutes(1)),
        NewAccounts = new("new accounts", 20, TimeSpan.FromHours(1));

    /// <summary>So many writes, reads or conditions fit into one call.</summary>
    private const int MostAtOnce = 50;

    private readonly Dictionary<Limit, PartitionedRateLimiter<string>> _limiters = ((Limit[])[Calls, Writes, Letters, Searches, RoomCodes, NewAccounts])
        .ToDictionary(static limit => limit, static limit => limit.CreateLimiter());

    /// <summary>Before a call is even read.</summary>
    public ValueTask<object?> InvokeMethodAsync(HubInvocationContext context, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        try
        {
            Count(Calls, context.Context.ConnectionId);
        }
        catch (CloudException exception)
        {
            return ValueTask.FromResult<object?>(CloudWire.WriteFailure(exception));
        }
        return next(context);
    }

    /// <summary>After it is read: now whoever has many connections is known as one player.</summary>
    /// <param name="length">How long the request was as a text.</param>
    public void Count(string account, string kind, IReadOnlyDictionary<string, object?> input, int length)
    {
        Count(Calls, account);
        Count(Letters, account, length);
        if (input.Values.Any(static value => value is IReadOnlyList<object?> { Count: > MostAtOnce }))
            throw new CloudException(CloudError.InvalidArgument, "That is too much for one call");
        if (kind == nameof(CloudRequest.Call)) Count(Searches, account);
        if (kind is nameof(CloudRequest.Find) or nameof(CloudRequest.Count) && LiesIn(input, FirestoreConstants.MatchQueueCollectionName))
            Count(RoomCodes, account);
        if (kind != nameof(CloudRequest.Write) || input.GetValueOrDefault("writes") is not IReadOnlyList<object?> writes) return;
        // Moves are the referee's: he lets only so many through as a match has.
        if (!writes.All(static write => LiesIn(write, FirestoreConstants.ActiveGamesCollectionName))) Count(Writes, account, writes.Count);
        var codes = writes.Select(FindCode).OfType<string>().ToList();
        if (codes.Count > 0) Count(Searches, account, codes.Count);
        // Whoever enters a room learns whether there is one, too.
        if (codes.Count(static code => code.Length > 0) is > 0 and var rooms) Count(RoomCodes, account, rooms);
    }

    /// <summary>Friends behind one address are let in: only strangers could be one person with a thousand keys.</summary>
    public void CountNewAccount(IPAddress? caller)
    {
        if (caller is { IsIPv4MappedToIPv6: true }) caller = caller.MapToIPv4();
        if (caller != null && PrivateNetwork.Contains(caller)) return;
        // One household has countless addresses of the newer kind, which all begin alike.
        Count(
            NewAccounts, caller is { AddressFamily: AddressFamily.InterNetworkV6 } ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(0, 8)) : $"{caller}");
    }

    public void Dispose()
    {
        foreach (var limiter in _limiters.Values) limiter.Dispose();
    }

    /// <summary>However the path is written.</summary>
    private static bool LiesIn(object? request, string collection) =>
        request is IReadOnlyDictionary<string, object?> map
        && map.GetValueOrDefault("path") is string path
        && CloudPath.Parse(path).Names is [var first, ..]
        && first == collection;

    /// <summary>The code under which somebody goes into the queue; null for any other write.</summary>
    private static string? FindCode(object? write) =>
        LiesIn(write, FirestoreConstants.MatchQueueCollectionName)
                && ((IReadOnlyDictionary<string, object?>)write!).GetValueOrDefault("fields") is IReadOnlyDictionary<string, object?> { Count: > 0 } fields
            ? fields.GetValueOrDefault(MatchQueue.RoomCode) as string ?? ""
            : null;

    private void Count(Limit limit, string whose, int count = 1)
    {
        using var lease = _limiters[limit].AttemptAcquire(whose, Math.Min(count, limit.Count));
        if (!lease.IsAcquired) throw new CloudException(CloudError.Unavailable, $"Too many {limit.What} at once");
    }
}
