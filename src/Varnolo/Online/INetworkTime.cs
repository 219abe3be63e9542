using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>The time that the network tells. It is registered as null where nobody shall be asked.</summary>
internal interface INetworkTime : IService
{
    /// <summary>Whom to ask, in this order.</summary>
    IReadOnlyList<string> Servers { get; }

    Task<DateTime> Ask(string server);
}

/// <summary>Public time servers, each of another operator.</summary>
internal sealed class PublicTimeServers() : BaseService(autoInitialize: false), INetworkTime
{
    public IReadOnlyList<string> Servers { get; } = ["time.cloudflare.com", "time.google.com", "pool.ntp.org", "time.apple.com"];

    public Task<DateTime> Ask(string server) => Task.Run(new NtpClient(server).GetNetworkTime);

    protected override Task OnInitialize() => Task.CompletedTask;
}
