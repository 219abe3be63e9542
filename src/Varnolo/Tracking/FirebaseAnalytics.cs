using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>The analytics service. This part of it is enough for typed events, which consist of a name and a list of parameters.</summary>
public interface IFirebaseAnalyticsLogEvents : IService
{
    void LogEvent(string name);
    void LogEvent(string name, AnalyticsParameter[] parameters);

    /// <summary>Sets a property that describes the player from now on.</summary>
    void SetUserProperty(string name, string value);
}

/// <summary>The complete analytics service, which also accepts events with a single parameter, and the player's id.</summary>
public interface IFirebaseAnalyticsProvider : IFirebaseAnalyticsLogEvents
{
    void LogEvent(string name, string parameterName, string value);
    void LogEvent(string name, string parameterName, double value);
    void LogEvent(string name, string parameterName, long value);
    void LogEvent(string name, string parameterName, int value);

    /// <summary>Sets the player's id, which is only reported with their consent.</summary>
    void SetUserId(string userId);
}

/// <summary>Writes events to the local event log instead of sending them. The player's properties are only written when they change.</summary>
internal partial class FirebaseAnalyticsLogEvents() : BaseService(autoInitialize: false), IFirebaseAnalyticsLogEvents
{
    private const string Sink = "analytics";

    private readonly Dictionary<string, string> _userProperties = [];

    [Injected] private partial EventLog EventLog { get; }

    public void LogEvent(string name) => EventLog.Report(Sink, name);

    public void LogEvent(string name, AnalyticsParameter[] parameters) => EventLog.Report(Sink, name, parameters);

    public void SetUserProperty(string name, string value)
    {
        lock (_userProperties)
        {
            if (_userProperties.TryGetValue(name, out var previousValue) && previousValue == value) return;
            _userProperties[name] = value;
        }
        EventLog.Report(Sink, "user_property", (name, value));
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <inheritdoc cref="IFirebaseAnalyticsProvider"/>
internal sealed class FirebaseAnalyticsProvider : FirebaseAnalyticsLogEvents, IFirebaseAnalyticsProvider
{
    public void LogEvent(string name, string parameterName, string value) => LogEvent(name, [(parameterName, value)]);
    public void LogEvent(string name, string parameterName, double value) => LogEvent(name, [(parameterName, value)]);
    public void LogEvent(string name, string parameterName, long value) => LogEvent(name, [(parameterName, value)]);
    public void LogEvent(string name, string parameterName, int value) => LogEvent(name, [(parameterName, value)]);
    public void SetUserId(string userId) => LogEvent("user_id", Constants.Parameters.PlayerID, userId);
}
