using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Game;

/// <inheritdoc cref="ITrackingManager"/>
internal sealed class TrackingManager : Singleton<TrackingManager>, ITrackingManager, IDisposable
{
    private readonly TaskCompletionSource _dependenciesResolvedSource = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <summary>Completes when events can be reported. It exists before this service has its dependencies, because early events wait for it.</summary>
    private readonly Task _start;
    private bool _isSessionReported;
    private IFirebaseAnalyticsProvider _firebaseAnalytics = null!;

    // Both report to the attribution service: the first one events, and the second one the revenue from adverts.
    private SingularSdkInitializer _attributionEvents = null!;
    private ISingularSDK _attributionRevenue = null!;

    private IUserConsent _consent = null!;
    private TimeService _timeService = null!;

    private TrackingManager()
    {
        AdReceiver = new(this);
        _start = StartReporting();
    }

    public IPlayerFacts Player { get; private set; } = null!;
    public ITrackingEventConfigProvider Thresholds { get; private set; } = null!;
    public LevelActivityTracker Level { get; } = new();
    public AdReceiver AdReceiver { get; }
    public bool IsValid { get; private set; }
    public bool AutoInitialize => false;

    public Task Initialize() => _start;

    /// <summary>Sets the services above. After that, <see cref="SetGlobalDependenciesResolved"/> lets <see cref="StartReporting"/> continue.</summary>
    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        Player = dependencyResolver.GetDependency<IPlayerFacts>();
        Thresholds = dependencyResolver.GetDependency<ITrackingEventConfigProvider>();
        dependencyResolver.Inject(out _firebaseAnalytics);
        dependencyResolver.Inject(out _attributionEvents);
        dependencyResolver.Inject(out _attributionRevenue);
        dependencyResolver.Inject(out _consent);
        dependencyResolver.Inject(out _timeService);
    }

    public void SetGlobalDependenciesResolved() => _dependenciesResolvedSource.TrySetResult();

    /// <summary>Allows the next application in this process to create its own manager.</summary>
    public void Dispose()
    {
        IsValid = false;
        Reset();
    }

    public void Log(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters)
    {
        if (IsValid) LogAtAnyTime(eventName, parameters);
    }

    public void Log(string eventName, Func<IPlayerFacts, AnalyticsParameter[]> parameters)
    {
        if (IsValid) Guard(eventName, () => LogAtAnyTime(eventName, parameters(Player)));
    }

    public void LogAtAnyTime(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters)
    {
        var ownParameters = parameters.ToArray();
        Guard(eventName, () => _firebaseAnalytics.LogEvent(eventName, [.. SetupDefault(), .. ownParameters]));
    }

    public void LogName(string eventName) => Guard(eventName, () => _firebaseAnalytics.LogEvent(eventName));

    public void LogSingularEvent(string eventName) => Guard(eventName, () => _attributionEvents.SendEvent(eventName));

    public void LogSingularAdRevenue(AdRevenue revenue) => Guard(Parameter.AdRevenue, () => _attributionRevenue.AdRevenue(revenue));

    public void SetUserProperty(string name, string value) => Guard(name, () => _firebaseAnalytics.SetUserProperty(name, value));

    public async void LogSessionStart()
    {
        if (_isSessionReported || !IsValid) return;
        _isSessionReported = true;
        await Guard(Event.MainLaunch, async () =>
        {
            SetUserProperty("eng_session_reached", UserProperties.SessionReached(Player.Sessions));
            var defaults = SetupDefault();
            var isConnected = await _timeService.GetIsConnectedAsync(trySyncTime: true);
            _firebaseAnalytics.LogEvent(Event.MainLaunch, [.. defaults, (Parameter.IsOffline, !isConnected)]);
        });
    }

    public void LogAppLoadingStart() => LogLoadingTime(Event.AppLoadingStarted);

    public void LogAppLoadingFinished() => LogLoadingTime(Event.AppLoadingCompleted);

    public Task LogLoadingPhaseCompleted(string loadingPhase, double loadingTime, double timestamp, IReadOnlyList<AnalyticsParameter>? trackingParams) =>
        Guard(loadingPhase, async () =>
        {
            await _start;
            Log(Event.AppLoadingPhaseCompleted,
                [(Parameter.LoadingTime, loadingTime), (Parameter.Timestamp, timestamp), (Parameter.LoadingPhase, loadingPhase), .. trackingParams ?? []]);
        });

    /// <summary>Updates the properties that describe the player, and returns the parameters that every report contains.</summary>
    private AnalyticsParameter[] SetupDefault()
    {
        UpdateUserProperties();
        return GetDefaultParameters();
    }

    /// <summary>Updates the properties that describe the player, once their data is loaded.</summary>
    private void UpdateUserProperties()
    {
        if (!IsValid) return;
        foreach (var (name, value) in UserProperties.Describe(Player)) SetUserProperty(name, value);
    }

    /// <summary>Returns the player's data that every report contains.</summary>
    private AnalyticsParameter[] GetDefaultParameters()
    {
        AnalyticsParameter[] balances =
        [
            (Parameter.HCBalance, Player.Gems),
            (Parameter.SCBalance, Player.Coins),
            (Parameter.LivesBalance, Player.Lives),
            (Parameter.BoostsBalance, TrackingCatalogue.Counts(Player.Boosts)),
            (Parameter.SagaLevelMax, Player.NextLevel - 1),
        ];
        // Until the player's data is loaded, their id is empty.
        if (!IsValid) return [(Parameter.PlayerID, null as string), .. balances];
        AnalyticsParameter[] id = _consent.IsGiven ? [(Parameter.PlayerID, Player.PlayerId)] : [];
        return [.. id, .. balances, (Parameter.StarsCollectedTotal, Player.TotalStars)];
    }

    /// <summary>Reports how long the application has been loading up to now, as soon as events can be reported.</summary>
    private async void LogLoadingTime(string eventName)
    {
        var loadingTime = LoadingTime.Now;
        await Guard(eventName, async () =>
        {
            await _start;
            Log(eventName, (Parameter.RamSize, LoadingTime.RamSize), (Parameter.LoadingTime, loadingTime));
        });
    }

    /// <summary>Starts the services that receive reports, and waits for the player's data.</summary>
    private async Task StartReporting()
    {
        await _dependenciesResolvedSource.Task;
        _ = Guard(_attributionEvents.ServiceId, _attributionEvents.Initialize);
        await Guard("any events", async () =>
        {
            await Task.WhenAll(_firebaseAnalytics.Initialize(), Thresholds.Initialize(force: false), Player.Initialize(), _timeService.Initialize());
            IsValid = true;
        });
    }

    // Catches all exceptions, because purchases and matches must continue even if a report fails. The log then names what could not be reported.
    private static void Guard(string subject, Action report)
    {
        try
        {
            report();
        }
        catch (Exception exception)
        {
            LogFailure(exception, subject);
        }
    }

    private static async Task Guard(string subject, Func<Task> report)
    {
        try
        {
            await report();
        }
        catch (Exception exception)
        {
            LogFailure(exception, subject);
        }
    }

    private static void LogFailure(Exception exception, string subject) =>
        Stagix.Log.Exception(exception, $"[TrackingManager] Could not report {subject}");
}
