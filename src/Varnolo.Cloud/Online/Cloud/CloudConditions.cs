using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

/// <summary>The way to the cloud, which can be told to be out of order, whatever the cloud itself is doing.</summary>
public sealed class CloudConditions() : BaseService(autoInitialize: false)
{
    /// <summary>Nothing gets through.</summary>
    public bool IsOffline { get; set; }

    /// <summary>The cloud answers every call with a failure.</summary>
    public bool IsFailing { get; set; }

    /// <summary>How long each call takes before it arrives.</summary>
    public TimeSpan Delay { get; set; }

    protected override Task OnInitialize() => Task.CompletedTask;

    internal async Task Travel(CancellationToken cancellation)
    {
        if (Delay > TimeSpan.Zero) await Task.Delay(Delay, cancellation);
        if (IsOffline) throw new CloudException(CloudError.Unavailable, "A network error has occurred: the cloud is away");
        if (IsFailing) throw new CloudException(CloudError.Internal, "The cloud answered with an error");
    }
}
