using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Reports by name what happens in the game. The methods for all events are extensions in
/// <see cref="TrackingCatalogue"/>. None of them ever throws or blocks.
/// </summary>
public interface ITrackingManager : IService
{
    IPlayerFacts Player { get; }
    ITrackingEventConfigProvider Thresholds { get; }

    /// <summary>The activity in the current game.</summary>
    LevelActivityTracker Level { get; }

    AdReceiver AdReceiver { get; }

    /// <summary>
    /// Whether the player's data is loaded. Until then, <see cref="Log(string, ReadOnlySpan{AnalyticsParameter})"/> reports nothing.
    /// </summary>
    bool IsValid { get; }

    /// <summary>Reports an event with the player's data, followed by its own parameters.</summary>
    void Log(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>Does the same with parameters that depend on the player.</summary>
    void Log(string eventName, Func<IPlayerFacts, AnalyticsParameter[]> parameters);

    /// <summary>Reports an event even if the player's data isn't loaded yet.</summary>
    void LogAtAnyTime(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>Reports a name without any parameters.</summary>
    void LogName(string eventName);

    /// <summary>Reports a name only to the attribution service, which measures where players come from.</summary>
    void LogSingularEvent(string eventName);

    void SetUserProperty(string name, string value);

    /// <summary>Call it once every service has its dependencies. The initialisation waits for this.</summary>
    void SetGlobalDependenciesResolved();

    /// <summary>Reports the start of the session, once per run, at the player's first activity.</summary>
    void LogSessionStart();

    /// <summary>Waits until the player's data is loaded, but reports the time of the call. So does <see cref="LogAppLoadingFinished"/>.</summary>
    void LogAppLoadingStart();
    void LogAppLoadingFinished();

    /// <param name="loadingTime">How long the phase took, in seconds.</param>
    /// <param name="timestamp">The number of seconds from the start of the application to the start of the phase.</param>
    Task LogLoadingPhaseCompleted(string loadingPhase, double loadingTime, double timestamp, IReadOnlyList<AnalyticsParameter>? trackingParams);

    /// <summary>Reports the revenue from an advert to the attribution service.</summary>
    void LogSingularAdRevenue(AdRevenue revenue);
}
