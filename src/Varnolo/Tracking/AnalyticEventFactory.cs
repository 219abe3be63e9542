namespace Varnolo.Tracking;

/// <summary>Builds events from plain records and adds what is to be known of the player at that moment.</summary>
internal static class AnalyticEventFactory
{
    private static Func<ParameterMap>? _getDefaultParameters;

    internal static bool IsInitialized => _getDefaultParameters != null;

    /// <summary>From now on the service answers for the player; without one, events cannot be completed.</summary>
    public static void Initialize(IDefaultParameterService? defaultParameters) =>
        _getDefaultParameters = defaultParameters == null ? null : defaultParameters.GetDefaultParameters;

    /// <summary>Fails while the player's data are still on their way; <see cref="BaseTrackingServiceManager.Track"/> never does.</summary>
    public static TEvent CreateEvent<TEvent, TData>(TData data) where TEvent : AnalyticEvent where TData : class
    {
        var defaults = GetDefaults();
        ArgumentNullException.ThrowIfNull(data);
        var type = EventTypes.Find<TEvent>();
        ParameterMap parameters = new(type.SetParameters(data));
        foreach (var (key, value) in defaults) parameters[key] = value;
        return (TEvent)type.Construct(parameters);
    }

    /// <summary>Adds what the event does not say itself.</summary>
    public static void InjectDefaultParameters(AnalyticEvent analyticEvent)
    {
        foreach (var (key, value) in GetDefaults()) analyticEvent.Parameters.TryAdd(key, value);
    }

    private static ParameterMap GetDefaults() =>
        (_getDefaultParameters ?? throw new InvalidOperationException("Analytic Event Factory is not initialized."))();
}

/// <summary>What every event tells of the player.</summary>
internal interface IDefaultParameterService : Core.Services.IService
{
    /// <summary>A new map each time, with the values of this moment.</summary>
    ParameterMap GetDefaultParameters();
}
