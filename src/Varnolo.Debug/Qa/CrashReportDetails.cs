using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Tracking;

namespace Varnolo.Debug.Qa;

/// <summary>
/// Adds details to testers' crash reports: logged errors are reported with a stack trace, and info messages are included for context.
/// Warnings and exceptions are already part of every report.
/// </summary>
internal sealed class CrashReportDetails(ManualTestManager manager) : ILogSink
{
    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (!manager.IsAvailable || exception != null) return;
        // The crash reporter is a service of the game, and those can only be found on the main thread.
        if (SynchronizationContext.Current is not MainThread) return;
        if (level == LogLevel.Info) GameServices.Find<ICrashReporter>()?.Log($"Log:   {message}");
        else if (level == LogLevel.Error)
            GameServices.Find<ICrashReporter>()?.LogException(new StacktraceException($"Error:   {message}", Environment.StackTrace));
    }
}
