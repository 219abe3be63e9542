using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Sends events of the types that it has subscribed to.</summary>
public interface ITrackingService : IService
{
    void TrackEvent(AnalyticEvent analyticEvent);
    void Subscribe<T>() where T : AnalyticEvent;
    void Unsubscribe<T>() where T : AnalyticEvent;
    void SendEvent(AnalyticEvent analyticEvent);
}

internal abstract class BaseTrackingService() : BaseService(autoInitialize: false), ITrackingService
{
    private readonly HashSet<Type> _subscribedEvents = [];

    /// <summary>Sends the event if its exact type has been subscribed to. Base types don't count.</summary>
    public virtual void TrackEvent(AnalyticEvent analyticEvent)
    {
        if (_subscribedEvents.Contains(analyticEvent.GetType())) SendEvent(analyticEvent);
    }

    public virtual void Subscribe<T>() where T : AnalyticEvent => Subscribe(typeof(T));

    public virtual void Unsubscribe<T>() where T : AnalyticEvent => _subscribedEvents.Remove(typeof(T));

    public abstract void SendEvent(AnalyticEvent analyticEvent);

    internal void Subscribe(Type eventType) => _subscribedEvents.Add(eventType);

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>Writes every event that it receives to the log.</summary>
internal sealed class DebugLoggerTrackingService : BaseTrackingService
{
    public override void SendEvent(AnalyticEvent analyticEvent) => Log.Info($"[Debug Tracking] {analyticEvent.ToSingleString()}");
}
