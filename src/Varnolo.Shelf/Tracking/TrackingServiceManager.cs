using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Forwards events immediately, on the thread that raises them. Suitable for tools without a frame loop.</summary>
internal sealed class TrackingServiceManager() : BaseService(autoInitialize: true)
{
    private readonly List<ITrackingService> _trackingServices = [];

    public void ConsumeAnalyticEvent(AnalyticEvent analyticEvent)
    {
        foreach (var service in _trackingServices) service.TrackEvent(analyticEvent);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) =>
        _trackingServices.Add(dependencyResolver.GetDependency<LoggingTrackingService>());

    protected override Task OnInitialize() => Task.WhenAll(_trackingServices.Select(static service => service.Initialize()).ToArray());
}

/// <summary>Writes <see cref="LoggingAnalyticEvent"/>s to the log, to try out tracking without a real service.</summary>
internal sealed class LoggingTrackingService : BaseTrackingService
{
    public override void SendEvent(AnalyticEvent analyticEvent)
    {
        var parameters = string.Concat(analyticEvent.Parameters.Select(static parameter => $"{parameter.Key}: {ParameterMap.Format(parameter.Value)},"));
        Log.Info($"[Logging Tracking Service] Event: {analyticEvent.EventName} with Parameters: {parameters.TrimEnd(',', ' ')}");
    }

    protected override Task OnInitialize()
    {
        Subscribe<LoggingAnalyticEvent>();
        Log.Info("Log Tracking has Subscribed to Analytic Event");
        return Task.CompletedTask;
    }
}

/// <summary>A test event. Only the log receives it.</summary>
internal sealed class LoggingAnalyticEvent(ParameterMap parameters) : AnalyticEvent("DummyEvent", parameters);
