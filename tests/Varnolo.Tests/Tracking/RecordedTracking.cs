/*
 * Replaces the tracking manager with one that turns calls into lines of text in Reports, in the
 * order of the calls. Nothing is queued or held back until the player has loaded, so a test can
 * compare the list directly after an action. Attribution calls and user properties get their own
 * notation to set them apart from events.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Tests.Tracking;

/// <summary>Records each report as text, such as "event key=value key=value".</summary>
sealed class RecordedTracking : ITrackingManager, IPlayerFacts
{
    public List<string> Reports { get; } = [];

    public IPlayerFacts Player { get; init; }
    public ITrackingEventConfigProvider Thresholds => TrackingEventConfig.Instance;
    public LevelActivityTracker Level { get; } = new();
    public AdReceiver AdReceiver { get; }
    public bool IsValid => true;
    public bool AutoInitialize => false;

    public RecordedTracking()
    {
        // The recorder serves as the player unless an object initializer sets another, which
        // happens after this constructor. Facts it does not declare itself come from the
        // interface's default members.
        Player = this;
        AdReceiver = new(this);
    }

    public void Log(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters) => LogAtAnyTime(eventName, parameters);
    /// <summary>
    /// The delegate runs immediately against Player, so the facts are those at the time of the
    /// call.
    /// </summary>
    public void Log(string eventName, Func<IPlayerFacts, AnalyticsParameter[]> parameters) => LogAtAnyTime(eventName, parameters(Player));
    /// <summary>
    /// The span is copied to an array because LINQ cannot enumerate a span. Without parameters the
    /// line is just the event name.
    /// </summary>
    public void LogAtAnyTime(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters) =>
        Reports.Add(string.Join(
            ' ', parameters.ToArray().Select(static parameter => $"{parameter.Name}={ParameterMap.Format(parameter.Value)}").Prepend(eventName)));
    public void LogName(string eventName) => Reports.Add(eventName);
    public void LogSingularEvent(string eventName) => Reports.Add($"attribution:{eventName}");
    public void LogSingularAdRevenue(AdRevenue revenue) => Reports.Add("attribution:ad_revenue");
    public void SetUserProperty(string name, string value) => Reports.Add($"{name}:={value}");
    public void LogSessionStart() => Reports.Add("gp_core_mainLaunch");
    public void LogAppLoadingStart() => Reports.Add("app_loading_started");
    public void LogAppLoadingFinished() => Reports.Add("app_loading_completed");

    public Task LogLoadingPhaseCompleted(string loadingPhase, double loadingTime, double timestamp, IReadOnlyList<AnalyticsParameter>? trackingParams)
    {
        // List is not thread-safe, so the lock keeps phases that complete concurrently from
        // corrupting it.
        lock (Reports) Reports.Add($"app_loading_phase_completed {loadingPhase}");
        return Task.CompletedTask;
    }

    public void SetGlobalDependenciesResolved() { }
    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
    public Task Initialize() => Task.CompletedTask;
}
