using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Sends typed events to the analytics service, with all values as strings. Events that are raised before the player's data is loaded are queued until it is.
/// If it can't be loaded, they are sent without it.
/// </summary>
internal sealed partial class FirebaseTrackingService : BaseTrackingService
{
    private readonly List<AnalyticEvent> _unfiredEvents = [];

    [Injected] private partial IFirebaseAnalyticsLogEvents FirebaseAnalytics { get; }
    [Injected] private partial IDefaultParameterService DefaultParameterService { get; }

    private bool _isInitialized;

    /// <summary>Checks the events that are sent. Null except in builds for debugging events.</summary>
    public IFirebaseAnalyticsDebugger? AnalyticsDebugger { get; set; }

    public override void SendEvent(AnalyticEvent analyticEvent)
    {
        if (_isInitialized) FireEvent(analyticEvent, needsPlayerData: analyticEvent.LacksPlayerData);
        else if (_unfiredEvents.Count < BaseTrackingServiceManager.MaxWaiting) _unfiredEvents.Add(analyticEvent);
    }

    public override void Dispose()
    {
        AnalyticEventFactory.Initialize(null);
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        try
        {
            await FirebaseAnalytics.Initialize();
            await DefaultParameterService.Initialize();
            AnalyticEventFactory.Initialize(DefaultParameterService);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[FirebaseTrackingService] Could not load the player's data; events won't contain it");
        }
        _isInitialized = true;
        // Events from the start of the game all get the player's data, whatever their type.
        foreach (var analyticEvent in _unfiredEvents) FireEvent(analyticEvent, needsPlayerData: true);
        _unfiredEvents.Clear();
    }

    private void FireEvent(AnalyticEvent analyticEvent, bool needsPlayerData)
    {
        try
        {
            if (needsPlayerData && AnalyticEventFactory.IsInitialized) AnalyticEventFactory.InjectDefaultParameters(analyticEvent);
            AnalyticsParameter[] parameters =
                [.. analyticEvent.Parameters.Select(static parameter => ParameterProducer.Create(parameter.Key, ParameterMap.Format(parameter.Value)))];
            AnalyticsDebugger?.LogEvent(analyticEvent.EventName, parameters, analyticEvent.Parameters);
            if (parameters.Length == 0) FirebaseAnalytics.LogEvent(analyticEvent.EventName);
            else FirebaseAnalytics.LogEvent(analyticEvent.EventName, parameters);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[FirebaseTrackingService] Could not send {analyticEvent.EventName}");
        }
    }
}
