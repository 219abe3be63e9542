using System.Net;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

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
        public PartitionedRateLimiter<string> CreateLimiter() => PartitionedRateLimiter.Create<string, string>(whose => RateLimitPartition.GetTokenBucketLimiter(whose, _ => new()
        {
            TokenLimit = Count, TokensPerPeriod = Count, ReplenishmentPeriod = Period, QueueLimit = 0, AutoReplenishment = true,
        }));
    }

    private static readonly Limit
        Calls = new("calls", 200, TimeSpan.FromSeconds(10)),
        Writes = new("documents", 600, TimeSpan.FromMinutes(10)),
        RoomCodes = new("room codes", 10, TimeSpan.FromMinutes(1)),
        NewAccounts = new("new accounts", 20, TimeSpan.FromHours(1));

    private readonly Dictionary<Limit, PartitionedRateLimiter<string>> _limiters = ((Limit[])[Calls, Writes, RoomCodes, NewAccounts]).ToDictionary(static limit => limit, static limit => limit.CreateLimiter());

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

    public void Count(string account, string kind, IReadOnlyDictionary<string, object?> input)
    {
        // Moves are the referee's: he lets only so many through as a match has.
        if (kind == nameof(CloudRequest.Write) && input.GetValueOrDefault("writes") is IReadOnlyList<object?> writes && !writes.All(IsMove)) Count(Writes, account, writes.Count);
        if (kind is nameof(CloudRequest.Find) or nameof(CloudRequest.Count) && input.GetValueOrDefault("path") is Varnolo.Online.FirestoreConstants.MatchQueueCollectionName) Count(RoomCodes, account);
    }

    /// <summary>Friends behind one address are let in: only strangers could be one person with a thousand keys.</summary>
    public void CountNewAccount(IPAddress? caller)
    {
        if (caller == null || !PrivateNetwork.Contains(caller)) Count(NewAccounts, $"{caller}");
    }

    public void Dispose()
    {
        foreach (var limiter in _limiters.Values) limiter.Dispose();
    }

    private static bool IsMove(object? write) =>
        write is IReadOnlyDictionary<string, object?> map && map.GetValueOrDefault("path") is string path && path.StartsWith(Varnolo.Online.FirestoreConstants.ActiveGamesCollectionName + '/', StringComparison.Ordinal);

    private void Count(Limit limit, string whose, int count = 1)
    {
        using var lease = _limiters[limit].AttemptAcquire(whose, Math.Min(count, limit.Count));
        if (!lease.IsAcquired) throw new CloudException(CloudError.Unavailable, $"Too many {limit.What} at once");
    }
}
