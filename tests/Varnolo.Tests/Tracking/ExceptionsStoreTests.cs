/*
 * Tests that exceptions stored before a crash reporter exists are held back and later delivered in
 * order, each with its own scene and context. The fake reporter keeps custom keys between reports,
 * as the store passes the context through keys and not with the exception.
 */
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Tests.Tracking;

public class ExceptionsStoreTests
{
    [Fact]
    public void Exceptions_wait_for_the_crash_reporter_and_keep_their_context()
    {
        using var log = new ErrorLog();
        var store = new ExceptionsStore();
        var reporter = new ReportedCrashes();
        store.StoreException(new IOException("no disk"), "ResourceLoad", "while loading");
        store.StoreException(new TimeoutException("no answer"), "VersionCheck");
        store.StoreHarmlessException(new FormatException("half a table"), "Failed to load a table");
        // Without a reporter, flushing must keep the exceptions for later.
        store.FlushExceptionsToCrashlytics();
        // Three were stored, but the harmless one does not count and is not reported below either.
        Assert.Equal(2, store.GetStoredExceptionCount());

        store.SetCrashlyticsAvailable(reporter);
        store.FlushExceptionsToCrashlytics();
        // The second exception has no context, so the store must overwrite the key with an empty
        // text; otherwise "while loading" would carry over from the first.
        Assert.Equal(["no disk in ResourceLoad: while loading", "no answer in VersionCheck: "], reporter.Reports);
        Assert.Empty(store.StoredExceptions);
    }

    private sealed class ReportedCrashes() : BaseService(autoInitialize: false), ICrashReporter
    {
        private readonly Dictionary<string, string> _keys = [];

        public List<string> Reports { get; } = [];
        public string? Folder => null;
        public void SetCustomKey(string key, string value) => _keys[key] = value;
        public void SetUserId(string userId) { }
        public void Log(string message) { }
        /// <summary>
        /// Reads the keys at the moment of the report, so both must be set beforehand; a missing
        /// key throws.
        /// </summary>
        public void LogException(Exception exception) => Reports.Add($"{exception.Message} in {_keys["ExceptionScene"]}: {_keys["ExceptionContext"]}");
        protected override Task OnInitialize() => Task.CompletedTask;
    }
}
