using System.Globalization;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <param name="SceneContext">What failed, in one word.</param>
public sealed record StoredException(Exception Exception, string SceneContext, DateTime Timestamp, string? AdditionalContext);

/// <summary>Collects the exceptions that occur during startup until the crash reporter is available.</summary>
public sealed class ExceptionsStore(TimeProvider? clock = null) : BaseService(autoInitialize: false)
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly Lock _lock = new();
    private ICrashReporter? _crashReporter;

    /// <summary>The <see cref="StoredExceptions"/> with their time and context, in the order in which they occurred.</summary>
    public IReadOnlyList<StoredException> StructuredExceptions { get; private set; } = [];

    public IReadOnlyList<Exception> StoredExceptions => [.. StructuredExceptions.Select(static stored => stored.Exception)];

    /// <summary>
    /// Exceptions that the game has recovered from, such as an invalid remote table. They are only kept for debugging. Neither the error screen nor the crash
    /// reporter uses them.
    /// </summary>
    public IReadOnlyList<Exception> HarmlessExceptions { get; private set; } = [];

    public void StoreException(Exception exception, string sceneContext, string? additionalContext = null)
    {
        // Replace the list instead of modifying it, because other threads may be reading it.
        lock (_lock) StructuredExceptions = [.. StructuredExceptions, new(exception, sceneContext, _clock.GetUtcNow().UtcDateTime, additionalContext)];
        Log.Exception(exception, $"[ExceptionsStore] Stored exception from {sceneContext}");
    }

    public void StoreHarmlessException(Exception exception, string message)
    {
        lock (_lock) HarmlessExceptions = [.. HarmlessExceptions, exception];
        Log.Exception(exception, message);
    }

    /// <summary>Sets the crash reporter. Call this once it can receive exceptions.</summary>
    public void SetCrashlyticsAvailable(ICrashReporter crashReporter)
    {
        _crashReporter = crashReporter;
        Log.Info("[ExceptionsStore] Crashlytics marked as available");
    }

    /// <summary>
    /// Passes the stored exceptions to the crash reporter, and then clears them and the harmless ones. Without a crash reporter or stored exceptions, nothing
    /// is cleared.
    /// </summary>
    public void FlushExceptionsToCrashlytics()
    {
        if (_crashReporter == null)
        {
            Log.Warning("[ExceptionsStore] Crashlytics not available - cannot flush exceptions");
            return;
        }
        var stored = StructuredExceptions;
        if (stored.Count == 0)
        {
            Log.Info("[ExceptionsStore] No stored exceptions to flush");
            return;
        }
        Log.Info($"[ExceptionsStore] Flushing {stored.Count} stored exceptions to Crashlytics");
        foreach (var exception in stored) Report(_crashReporter, exception);
        lock (_lock)
        {
            // Keep exceptions that other threads have added in the meantime.
            StructuredExceptions = [.. StructuredExceptions.Except(stored)];
            HarmlessExceptions = [];
        }
        Log.Info("[ExceptionsStore] Exception flush completed");
    }

    public void ClearStoredExceptions()
    {
        lock (_lock)
        {
            StructuredExceptions = [];
            HarmlessExceptions = [];
        }
        Log.Info("[ExceptionsStore] Cleared all stored exceptions");
    }

    public int GetStoredExceptionCount() => StructuredExceptions.Count;

    public string GetExceptionSummary()
    {
        var stored = StructuredExceptions;
        if (stored.Count == 0) return "No stored exceptions";
        var lines = stored.Select(static entry => $"- {entry.Exception.GetType().Name} in {entry.SceneContext} at {entry.Timestamp:HH:mm:ss}\n");
        return $"Stored {stored.Count} exceptions:\n{string.Concat(lines)}";
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static void Report(ICrashReporter crashReporter, StoredException stored)
    {
        try
        {
            crashReporter.SetCustomKey("ExceptionScene", stored.SceneContext);
            crashReporter.SetCustomKey("ExceptionTimestamp", stored.Timestamp.ToString("yyyy-MM-dd HH:mm:ss 'UTC'", CultureInfo.InvariantCulture));
            crashReporter.SetCustomKey("ExceptionContext", stored.AdditionalContext ?? "");
            crashReporter.SetCustomKey("ExceptionSource", "LoaderPhase");
            crashReporter.LogException(stored.Exception);
            Log.Info($"[ExceptionsStore] Reported to Crashlytics: {stored.Exception.GetType().Name} from {stored.SceneContext}");
        }
        catch (Exception exception)
        {
            Log.Error($"[ExceptionsStore] Failed to report exception to Crashlytics: {exception.Message}");
        }
    }
}
