using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Reports events by name. <see cref="TrackingCatalogue"/> has an extension method for each event. None of them ever throws or blocks.</summary>
public interface ITrackingManager : IService
{
    IPlayerFacts Player { get; }
    ITrackingEventConfigProvider Thresholds { get; }

    /// <summary>Counts what happens in the current game.</summary>
    LevelActivityTracker Level { get; }

    AdReceiver AdReceiver { get; }

    /// <summary>
    /// Whether the player's data is loaded. Until then, <see cref="Log(string, ReadOnlySpan{AnalyticsParameter})"/> reports nothing.
    /// </summary>
    bool IsValid { get; }

    /// <summary>Reports an event with the player's data, followed by its own parameters.</summary>
    void Log(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>Reports an event whose own parameters depend on the player's data.</summary>
    void Log(string eventName, Func<IPlayerFacts, AnalyticsParameter[]> parameters);

    /// <summary>Reports an event even if the player's data isn't loaded yet.</summary>
    void LogAtAnyTime(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>Reports an event without any parameters.</summary>
    void LogName(string eventName);

    /// <summary>Reports an event only to the attribution service, which measures where players come from.</summary>
    void LogSingularEvent(string eventName);

    void SetUserProperty(string name, string value);

    /// <summary>Called when all services have their dependencies. The initialisation waits for this.</summary>
    void SetGlobalDependenciesResolved();

    /// <summary>Reports the start of the session when the player first does something. Later calls do nothing.</summary>
    void LogSessionStart();

    /// <summary>
    /// Reports when the application started loading. Like <see cref="LogAppLoadingFinished"/>, it waits for the player's data, but reports the time of the
    /// call.
    /// </summary>
    void LogAppLoadingStart();
    void LogAppLoadingFinished();

    /// <param name="loadingTime">How long the phase took, in seconds.</param>
    /// <param name="timestamp">The number of seconds from the start of the application to the start of the phase.</param>
    Task LogLoadingPhaseCompleted(string loadingPhase, double loadingTime, double timestamp, IReadOnlyList<AnalyticsParameter>? trackingParams);

    /// <summary>Reports the revenue from an advert to the attribution service.</summary>
    void LogSingularAdRevenue(AdRevenue revenue);
}
