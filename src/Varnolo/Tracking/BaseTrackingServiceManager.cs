using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Accepts events from any thread, and passes them to the tracking services once per frame.</summary>
public abstract partial class BaseTrackingServiceManager() : BaseService(autoInitialize: true)
{
    /// <summary>The maximum number of events that are queued before the services can send them.</summary>
    internal const int MaxWaiting = 500;

    private readonly List<ITrackingService> _trackingServices = [];
    private readonly Lock _lock = new();
    private readonly Queue<AnalyticEvent> _unsentEvents = [];

    [Injected] private partial IStagixHooksProvider Hooks { get; }

    /// <summary>
    /// Reports an event: <c>Tracking.Track(() => new OfflineTriggerEvent(true, "Map"))</c>. Exceptions never reach the
    /// caller. The player's data is added here, or as soon as it's loaded.
    /// </summary>
    public void Track(Func<AnalyticEvent> createEvent)
    {
        try
        {
            var analyticEvent = createEvent();
            if (EventTypes.ContainsPlayerData(analyticEvent))
            {
                if (AnalyticEventFactory.IsInitialized) AnalyticEventFactory.InjectDefaultParameters(analyticEvent);
                else analyticEvent.LacksPlayerData = true;
            }
            ConsumeAnalyticEvent(analyticEvent);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[{GetType().Name}] Could not report an event");
        }
    }

    /// <summary>Queues an event without adding the player's data.</summary>
    public void ConsumeAnalyticEvent(AnalyticEvent analyticEvent)
    {
        lock (_lock)
            if (Initialized || _unsentEvents.Count < MaxWaiting) _unsentEvents.Enqueue(analyticEvent);
    }

    public void AddTrackingService(ITrackingService trackingService)
    {
        Log.Info($"[basetracking] Adding service: {trackingService.GetType().Name}");
        _trackingServices.Add(trackingService);
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        // If the game fails to start, the log shows how far the tracking has got.
        Log.Info("[basetracking] resolve");
        Log.Info($"[basetracking]{Hooks.GetType().Name}");
        Hooks.OnUpdate += SendQueuedEvents;
        Own(new Subscription(() => Hooks.OnUpdate -= SendQueuedEvents));
    }

    protected override async Task OnInitialize()
    {
        Log.Info("[basetracking] OnInitialize");
        await Hooks.Initialize();
        await Task.WhenAll(_trackingServices.Select(static service => service.Initialize()).ToArray());
    }

    private void SendQueuedEvents(float _)
    {
        if (!Initialized) return;
        while (TryDequeue() is { } analyticEvent)
        {
            foreach (var service in _trackingServices)
            {
                try
                {
                    service.TrackEvent(analyticEvent);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, $"[{GetType().Name}] {service.GetType().Name} could not send {analyticEvent.EventName}");
                }
            }
        }
    }

    private AnalyticEvent? TryDequeue()
    {
        lock (_lock) return _unsentEvents.TryDequeue(out var analyticEvent) ? analyticEvent : null;
    }
}

/// <summary>
/// The game's tracking manager. Classes with something to report have it injected and call <see cref="BaseTrackingServiceManager.Track"/>.
/// </summary>
public sealed class VarnoloTrackingServiceManager : BaseTrackingServiceManager;
