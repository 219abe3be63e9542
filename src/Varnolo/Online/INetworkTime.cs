using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Gets the time from the network. Registered as null if no server should be asked.</summary>
internal interface INetworkTime : IService
{
    /// <summary>The servers to ask, in this order.</summary>
    IReadOnlyList<string> Servers { get; }

    Task<DateTime> Ask(string server);
}

/// <summary>Public time servers, each run by a different operator.</summary>
internal sealed class PublicTimeServers() : BaseService(autoInitialize: false), INetworkTime
{
    public IReadOnlyList<string> Servers { get; } = ["time.cloudflare.com", "time.google.com", "pool.ntp.org", "time.apple.com"];

    public Task<DateTime> Ask(string server) => Task.Run(new NtpClient(server).GetNetworkTime);

    protected override Task OnInitialize() => Task.CompletedTask;
}
