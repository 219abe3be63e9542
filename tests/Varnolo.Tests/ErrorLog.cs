/*
 * Subscribes to the log on construction and sorts messages into two lists that tests can inspect
 * or wait on. The Errors list is also the lock for both.
 */
using Stagix;

namespace Varnolo.Tests;

/// <summary>Collects warnings and errors until it's disposed.</summary>
sealed class ErrorLog : ILogSink, IDisposable
{
    private readonly IDisposable _subscription;

    public ErrorLog() => _subscription = Log.AddSink(this);

    public List<string> Errors { get; } = [];
    public List<string> Warnings { get; } = [];

    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Info) return;
        lock (Errors) (level == LogLevel.Error ? Errors : Warnings).Add(exception == null ? message : $"{message}: {exception}");
    }

    /// <summary>Waits until a warning or error contains the text.</summary>
    public Task WaitFor(string text, CancellationToken stop) => Wait.Until(
        () =>
        {
            // Concat is lazy, so the search has to finish inside the lock; a concurrent Write
            // would otherwise change a list while it is enumerated.
            lock (Errors) return Warnings.Concat(Errors).Any(line => line.Contains(text));
        },
        stop);

    public void Dispose() => _subscription.Dispose();
}
