/*
 * Collects custom keys and recent log entries in memory, and appends them to a file when something
 * fails. Entries arrive through the log sink or through Log, and a crash entry or a call to
 * LogException makes Write save a report. The player's consent decides whether keys are kept.
 * Saving a report clears neither keys nor entries, so the next report can repeat them.
 */
using System.Text;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Writes crashes and reported errors to a file on this machine, each with the log entries that led to it.</summary>
internal sealed class CrashReporter : BaseService, ICrashReporter, ILogSink
{
    public const string FileName = "crashes.txt";

    private const int MaxBreadcrumbs = 64;
    private const long MaxBytes = 1 << 20;

    /// <summary>
    /// Guards _keys and _breadcrumbs. The file is written after it is released, so logging doesn't
    /// wait for the disk.
    /// </summary>
    private readonly Lock _lock = new();
    /// <summary>
    /// Setting a key again replaces its value but keeps its position in the reports.
    /// </summary>
    private readonly OrderedDictionary<string, string> _keys = [];
    private readonly Queue<string> _breadcrumbs = [];
    private readonly IUserConsent _consent;
    private readonly TimeProvider _clock;

    /// <param name="folder">The folder of the file. Null to store nothing.</param>
    public CrashReporter(string? folder, IUserConsent consent, TimeProvider? clock = null) : base(autoInitialize: false)
    {
        Folder = folder;
        _consent = consent;
        _clock = clock ?? GameClock.Instance;
        _consent.Changed += ForgetPlayer;
        Own(Stagix.Log.AddSink(this), new Subscription(() => _consent.Changed -= ForgetPlayer));
    }

    public string? Folder { get; }

    public void SetCustomKey(string key, string value)
    {
        // Without consent the value is dropped, not held back, so it has to be set again once
        // consent is given.
        if (!_consent.IsGiven) return;
        lock (_lock) _keys[key] = value;
    }

    public void SetUserId(string userId) => SetCustomKey("user_id", userId);

    public void Log(string message)
    {
        lock (_lock)
        {
            // Makes room first: with 64 entries stored, the oldest goes before the new one is
            // added.
            if (_breadcrumbs.Count == MaxBreadcrumbs) _breadcrumbs.Dequeue();
            _breadcrumbs.Enqueue($"{_clock.GetUtcNow().UtcDateTime:HH:mm:ss.fff} {message}");
        }
    }

    public void LogException(Exception exception) => Write($"Failure: {exception}");

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Crash) Write($"Crash: {exception}");
        else if (level != LogLevel.Info) Log(exception == null ? message : $"{message}: {exception.GetType().Name}: {exception.Message}");
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void ForgetPlayer(bool hasConsent)
    {
        // Only a withdrawal clears the keys. The breadcrumbs stay.
        if (hasConsent) return;
        lock (_lock) _keys.Clear();
    }

    private void Write(string failure)
    {
        if (Folder == null) return;
        var report = new StringBuilder($"==== {_clock.GetUtcNow().UtcDateTime:yyyy-MM-ddTHH:mm:ss} version {typeof(CrashReporter).Assembly.GetName().Version}\n{failure}\n");
        lock (_lock)
        {
            foreach (var (key, value) in _keys) report.Append($"{key}: {value}\n");
            foreach (var breadcrumb in _breadcrumbs) report.Append($"- {breadcrumb}\n");
        }
        try
        {
            Directory.CreateDirectory(Folder);
            using var file = new RollingFile(Path.Combine(Folder, FileName), MaxBytes);
            file.WriteLine(report.ToString());
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // This warning returns through ILogSink.Write as a breadcrumb, not as a report, so a
            // failed save doesn't trigger another.
            Stagix.Log.Warning($"[CrashReporter] Could not save a report: {exception.Message}");
        }
    }
}
