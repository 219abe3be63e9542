namespace Varnolo.Tracking;

/// <summary>Completes events with the player's current data.</summary>
internal static class AnalyticEventFactory
{
    private static Func<ParameterMap>? _getDefaultParameters;

    internal static bool IsInitialized => _getDefaultParameters != null;

    /// <summary>Sets the service that provides the player's data. Without one, events can't be completed.</summary>
    public static void Initialize(IDefaultParameterService? defaultParameters) =>
        _getDefaultParameters = defaultParameters == null ? null : defaultParameters.GetDefaultParameters;

    /// <summary>Adds the player's data, but keeps parameters that the event already has.</summary>
    public static void InjectDefaultParameters(AnalyticEvent analyticEvent)
    {
        foreach (var (key, value) in GetDefaults()) analyticEvent.Parameters.TryAdd(key, value);
    }

    /// <summary>Returns the player's data. Throws if it isn't loaded yet.</summary>
    internal static ParameterMap GetDefaults()
    {
        var getDefaultParameters = _getDefaultParameters ?? throw new InvalidOperationException("Analytic Event Factory is not initialized.");
        return getDefaultParameters();
    }
}

/// <summary>Provides the player's data that is added to events.</summary>
internal interface IDefaultParameterService : Core.Services.IService
{
    /// <summary>Returns the current values. The caller may change the returned object.</summary>
    ParameterMap GetDefaultParameters();
}
