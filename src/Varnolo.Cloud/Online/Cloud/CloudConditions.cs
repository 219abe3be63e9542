using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

/// <summary>Simulates a bad connection to the cloud, regardless of the cloud's own state.</summary>
public sealed class CloudConditions() : BaseService(autoInitialize: false)
{
    /// <summary>If true, no request reaches the cloud.</summary>
    public bool IsOffline { get; set => Set(ref field, value); }

    /// <summary>If true, the cloud returns an error for every request.</summary>
    public bool IsFailing { get; set => Set(ref field, value); }

    internal event Action? OnChange;

    internal bool IsOpen => !IsOffline && !IsFailing;

    /// <summary>How long each request takes to reach the cloud.</summary>
    public TimeSpan Delay { get; set; }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void Set(ref bool condition, bool value)
    {
        condition = value;
        OnChange?.Invoke();
    }

    internal async Task SimulateRequest(CancellationToken cancellation)
    {
        if (Delay > TimeSpan.Zero) await Task.Delay(Delay, cancellation);
        if (IsOffline) throw new CloudException(CloudError.Unavailable, "A network error has occurred: the cloud is unavailable");
        if (IsFailing) throw new CloudException(CloudError.Internal, "The cloud returned an error");
    }
}
