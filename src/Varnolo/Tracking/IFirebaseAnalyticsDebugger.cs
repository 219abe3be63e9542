namespace Varnolo.Tracking;

/// <summary>Checks events against the limits of analytics services, and keeps the most recent ones. Only used in builds for debugging events.</summary>
internal interface IFirebaseAnalyticsDebugger
{
    void LogEvent(string? eventName, AnalyticsParameter[]? parameters, ParameterMap? originalParameters);
    void LogError(string eventName, string parameterName, object? value, Exception exception);

    /// <summary>Sets whether to log every event, or only those with issues.</summary>
    void EnableVerboseLogging(bool isEnabled);

    /// <summary>Returns the most recent events, oldest first.</summary>
    List<EventDiagnostic> GetRecentEvents(int count);
    void ExportDiagnostics(string filePath);
}

/// <summary>An event with the result of its check.</summary>
internal sealed class EventDiagnostic
{
    public string? EventName { get; set; }

    /// <summary>In local time.</summary>
    public DateTime Timestamp { get; set; }
    public ParameterMap OriginalParameters { get; set; } = [];
    public List<AnalyticsParameter> FirebaseParameters { get; set; } = [];
    public List<string> Issues { get; set; } = [];
    public bool HasIssues => Issues.Count > 0;
}
