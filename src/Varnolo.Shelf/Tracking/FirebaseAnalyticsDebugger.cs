/*
 * Checks analytics events against limits for names, counts and values, and keeps a diagnostic of
 * each in memory. LogEvent gets the issues from EventRules, stores the diagnostic and passes it to
 * LogDiagnostic if there are issues or verbose logging is on. GetRecentEvents and
 * ExportDiagnostics read the same history, which grows in the order of the calls. Issues are only
 * reported: nothing here changes or holds back an event.
 */
using Newtonsoft.Json;

namespace Varnolo.Tracking;

/// <summary>Stores every event, and logs those that have issues. With verbose logging, all events are logged.</summary>
internal sealed class FirebaseAnalyticsDebugger : IFirebaseAnalyticsDebugger
{
    private const string Prefix = "[Firebase Analytics]", Ellipsis = "...";
    /// <summary>
    /// These only limit the text in the log. EventRules has its own MaxValueLength, which decides
    /// whether a value is an issue.
    /// </summary>
    private const int MaxReportLength = 16000, MaxValueLength = 150;

    private readonly List<EventDiagnostic> _eventHistory = [];
    private bool _verboseLoggingEnabled;

    public void LogEvent(string? eventName, AnalyticsParameter[]? parameters, ParameterMap? originalParameters)
    {
        // A failure while checking or reporting ends up in the log and doesn't reach the code that
        // tracks the event.
        try
        {
            // Filling Issues runs the lazy checks right here, so if one throws, the event isn't
            // stored. Null parameters become empty collections.
            var diagnostic = new EventDiagnostic
            {
                EventName = eventName,
                Timestamp = GameClock.Now,
                OriginalParameters = originalParameters ?? [],
                FirebaseParameters = [.. parameters ?? []],
                Issues = [.. EventRules.FindIssues(eventName, originalParameters)],
            };
            // Stored before it is logged, so the event stays in the history even if writing the
            // report throws.
            _eventHistory.Add(diagnostic);
            if (_verboseLoggingEnabled || diagnostic.HasIssues) LogDiagnostic(diagnostic);
        }
        catch (Exception exception)
        {
            Log.Error($"[FirebaseAnalyticsDebugger.LogEvent] Exception in LogEvent for {eventName}: {exception.Message}");
            Log.Error($"[FirebaseAnalyticsDebugger.LogEvent] Stack trace: {exception.StackTrace}");
        }
    }

    /// <summary>
    /// Writes a single message and leaves the event history as it is.
    /// </summary>
    public void LogError(string eventName, string parameterName, object? value, Exception exception) => Log.Error(string.Join('\n',
        $"{Prefix} ERROR in event '{eventName}'",
        $"  Parameter: {parameterName}",
        $"  Value: {ParameterMap.Format(value) ?? "null"}",
        $"  Value Type: {value?.GetType().Name ?? "null"}",
        $"  Exception: {exception.Message}",
        $"  StackTrace: {exception.StackTrace}"));

    public void EnableVerboseLogging(bool isEnabled) => _verboseLoggingEnabled = isEnabled;

    /// <summary>
    /// Returns a new list, oldest event first. A count above the size of the history gives all
    /// events, and zero or less gives none.
    /// </summary>
    public List<EventDiagnostic> GetRecentEvents(int count) => [.. _eventHistory.TakeLast(count)];

    /// <summary>
    /// Replaces a file that already exists at this path. A failure, such as a missing folder, goes
    /// to the log and not to the caller.
    /// </summary>
    public void ExportDiagnostics(string filePath)
    {
        try
        {
            // The export leaves out FirebaseParameters and has the original ones under the name
            // "Parameters".
            var diagnostics = _eventHistory.Select(static entry => new
            {
                entry.EventName,
                entry.Timestamp,
                Parameters = entry.OriginalParameters,
                entry.Issues,
                entry.HasIssues,
            });
            File.WriteAllText(filePath, JsonConvert.SerializeObject(diagnostics, Formatting.Indented));
            Log.Info($"{Prefix} Diagnostics exported to: {filePath}");
        }
        catch (Exception exception)
        {
            Log.Error($"{Prefix} Failed to export diagnostics: {exception.Message}");
        }
    }

    /// <summary>Logs an event as one message with shortened values or, if that is too long, as one message per line with complete values.</summary>
    private static void LogDiagnostic(EventDiagnostic diagnostic)
    {
        Action<string> write = diagnostic.HasIssues ? Log.Error : Log.Info;
        var color = diagnostic.HasIssues ? "red" : "lime";
        var heading = $"<color={color}>{Prefix} Event: {diagnostic.EventName}</color>\n  Timestamp: {diagnostic.Timestamp:yyyy-MM-dd HH:mm:ss.fff}";

        var parameters = diagnostic.OriginalParameters;
        var countLine = parameters.Count == 0 ? "  Parameters: None" : $"  Parameters ({parameters.Count}):";
        // Lazy, so the values are rendered when the report is joined. The longer form below
        // renders them again, without shortening.
        var shortenedParameters = parameters.Select(static parameter => Render(parameter, MaxValueLength));

        var issueLines = new List<string>();
        if (diagnostic.HasIssues)
        {
            issueLines.Add("  <color=red>ISSUES DETECTED:</color>");
            issueLines.AddRange(diagnostic.Issues.Select(static issue => $"    ⚠ {issue}"));
        }

        var report = string.Join('\n', [heading, countLine, .. shortenedParameters, .. issueLines]);
        if (report.Length < MaxReportLength)
        {
            write(report);
            return;
        }
        // If there are issues, the heading and the issue lines are errors, while the parameters
        // stay at the info level.
        write(heading);
        if (parameters.Count > 0) Log.Info(countLine);
        foreach (var parameter in parameters) Log.Info(Render(parameter, int.MaxValue));
        foreach (var line in issueLines) Log.Error(line);
    }

    private static string Render(KeyValuePair<string, object?> parameter, int maxLength)
    {
        var value = parameter.Value;
        var text = value == null ? "null" : $"{ParameterMap.Format(value)} ({value.GetType().Name})";
        // The limit includes the ellipsis: at 150, a longer text keeps 147 characters plus three
        // dots. The type name comes last, so it is cut first. The key and the bullet don't count.
        if (text.Length > maxLength) text = text[..(maxLength - Ellipsis.Length)] + Ellipsis;
        return $"    • {parameter.Key}: {text}";
    }
}

/// <summary>Checks events against the limits of analytics services.</summary>
internal static class EventRules
{
    private const int MaxNameLength = 40, MaxValueLength = 100, MaxParameters = 25;

    private static readonly string[] ReservedEvents = ["firebase_", "google_", "ga_"];
    private static readonly string[] ReservedParameters = [.. ReservedEvents, "quantity", "item_id", "item_name"];

    /// <summary>
    /// An iterator, so nothing is checked until the caller enumerates the result.
    /// </summary>
    public static IEnumerable<string> FindIssues(string? eventName, ParameterMap? parameters)
    {
        // Gives at most one issue for the event name. The check for an empty name must come first,
        // because IsValid reads the first character.
        if (string.IsNullOrEmpty(eventName)) yield return "Event name is null or empty";
        else if (eventName.Length > MaxNameLength) yield return $"Event name exceeds {MaxNameLength} characters: '{eventName}' ({eventName.Length} chars)";
        else if (!IsValid(eventName)) yield return $"Event name contains invalid characters: '{eventName}'";
        else if (IsReserved(eventName, ReservedEvents)) yield return $"Event name is reserved by Firebase: '{eventName}'";

        // Exactly 25 parameters are accepted. If the map is null, the comparison is false and the
        // loop has nothing to do.
        if (parameters?.Count > MaxParameters) yield return $"Event has {parameters.Count} parameters, which exceeds Firebase's limit of {MaxParameters}";
        foreach (var (name, value) in parameters ?? [])
            foreach (var issue in FindIssues(name, value)) yield return issue;
    }

    private static IEnumerable<string> FindIssues(string name, object? value)
    {
        // Stops here for an empty name, which IsValid can't handle, so its value isn't checked
        // either.
        if (name.Length == 0)
        {
            yield return "Parameter name is null or empty";
            yield break;
        }
        // Unlike those for event names, these checks add up: a name that is too long and has a
        // hyphen gives two issues.
        if (name.Length > MaxNameLength) yield return $"Parameter name exceeds {MaxNameLength} characters: '{name}' ({name.Length} chars)";
        if (!IsValid(name)) yield return $"Parameter name contains invalid characters: '{name}'";
        if (IsReserved(name, ReservedParameters)) yield return $"Parameter name is reserved by Firebase: '{name}'";
        if (value == null) yield break;
        // Measures the formatted text, so numbers and other types have a length too. 100
        // characters pass, 101 don't.
        var length = ParameterMap.Format(value)?.Length ?? 0;
        if (length > MaxValueLength) yield return $"Parameter '{name}' value exceeds {MaxValueLength} characters ({length} chars)";
        // Tests the runtime type. Enum covers every enum type, while a DateTime or a list is
        // reported.
        if (value is not (string or long or int or short or byte or double or float or decimal or bool or Enum))
            yield return $"Parameter '{name}' has unsupported type: {value.GetType().Name}";
    }

    /// <summary>
    /// Needs a name that isn't empty. "level_2" passes, but "2_level" and "level-2" don't.
    /// </summary>
    private static bool IsValid(string name) => char.IsLetter(name[0]) && name.All(static letter => char.IsLetterOrDigit(letter) || letter == '_');

    /// <summary>
    /// Case matters, and so does the underscore in the prefix: "ga_start" is reserved, but
    /// "GA_start" and "gallery" aren't.
    /// </summary>
    private static bool IsReserved(string name, string[] prefixes) => prefixes.Any(prefix => name.StartsWith(prefix, StringComparison.Ordinal));
}
