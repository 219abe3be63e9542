using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Reports by name what happens in the game. The operations for all that can happen are listed in
/// <see cref="TrackingCatalogue"/> and called on this; none of them ever throws or waits.
/// </summary>
public interface ITrackingManager : IService
{
    IPlayerFacts Player { get; }
    ITrackingEventConfigProvider Thresholds { get; }

    /// <summary>How the game that is played now goes.</summary>
    LevelActivityTracker Level { get; }

    AdReceiver AdReceiver { get; }

    /// <summary>Whether the player's data are loaded. Before, <see cref="Log(string, ReadOnlySpan{AnalyticsParameter})"/> reports nothing.</summary>
    bool IsValid { get; }

    /// <summary>Reports an event with what is to be known of the player, then its own parameters.</summary>
    void Log(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>The same for parameters that read the player.</summary>
    void Log(string eventName, Func<IPlayerFacts, AnalyticsParameter[]> parameters);

    /// <summary>Reports an event even before the player's data are there.</summary>
    void LogAtAnyTime(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters);

    /// <summary>Reports a name and nothing else.</summary>
    void LogName(string eventName);

    /// <summary>Tells a name to those who count where players come from, and nobody else.</summary>
    void LogSingularEvent(string eventName);

    void SetUserProperty(string name, string value);

    /// <summary>Lets the start go on once every service has its dependencies.</summary>
    void SetGlobalDependenciesResolved();

    /// <summary>Reports the start of the session, once a run, at the first sign of the player.</summary>
    void LogSessionStart();

    /// <summary>Both report as soon as the player's data are there, with the time of the call.</summary>
    void LogAppLoadingStart();
    void LogAppLoadingFinished();

    /// <param name="loadingTime">In seconds, as is the moment of its start since the application began.</param>
    Task LogLoadingPhaseCompleted(string loadingPhase, double loadingTime, double timestamp, IReadOnlyList<AnalyticsParameter>? trackingParams);

    /// <summary>Tells those who count where players come from what an advert has earned.</summary>
    void LogSingularAdRevenue(AdRevenue revenue);
}
