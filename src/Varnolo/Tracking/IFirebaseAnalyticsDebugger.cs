namespace Varnolo.Tracking;

/// <summary>Checks events against what analytics services accept, and remembers them. For builds that want to know.</summary>
internal interface IFirebaseAnalyticsDebugger
{
    void LogEvent(string? eventName, AnalyticsParameter[]? parameters, ParameterMap? originalParameters);
    void LogError(string eventName, string parameterName, object? value, Exception exception);

    /// <summary>Reports every event, not only those with issues.</summary>
    void EnableVerboseLogging(bool isEnabled);

    /// <summary>The last events, oldest first.</summary>
    List<EventDiagnostic> GetRecentEvents(int count);
    void ExportDiagnostics(string filePath);
}

/// <summary>An event as it was examined.</summary>
internal sealed class EventDiagnostic
{
    public string? EventName { get; set; }

    /// <summary>Local time.</summary>
    public DateTime Timestamp { get; set; }
    public ParameterMap OriginalParameters { get; set; } = [];
    public List<AnalyticsParameter> FirebaseParameters { get; set; } = [];
    public List<string> Issues { get; set; } = [];
    public bool HasIssues => Issues.Count > 0;
}
