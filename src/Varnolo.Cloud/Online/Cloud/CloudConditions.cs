using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

/// <summary>The way to the cloud, which can be told to be out of order, whatever the cloud itself is doing.</summary>
public sealed class CloudConditions() : BaseService(autoInitialize: false)
{
    /// <summary>Nothing gets through.</summary>
    public bool IsOffline { get; set => Set(ref field, value); }

    /// <summary>The cloud answers every call with a failure.</summary>
    public bool IsFailing { get; set => Set(ref field, value); }

    internal event Action? OnChange;

    internal bool IsOpen => !IsOffline && !IsFailing;

    /// <summary>How long each call takes before it arrives.</summary>
    public TimeSpan Delay { get; set; }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void Set(ref bool condition, bool value)
    {
        condition = value;
        OnChange?.Invoke();
    }

    internal async Task Travel(CancellationToken cancellation)
    {
        if (Delay > TimeSpan.Zero) await Task.Delay(Delay, cancellation);
        if (IsOffline) throw new CloudException(CloudError.Unavailable, "A network error has occurred: the cloud is away");
        if (IsFailing) throw new CloudException(CloudError.Internal, "The cloud answered with an error");
    }
}
