using Microsoft.Data.Sqlite;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>Gives the signed-in user access to the documents.</summary>
internal sealed class EmbeddedDocuments(CloudLink link) : DocumentStore
{
    private readonly Lock _lock = new();
    private EmbeddedListener[] _listeners = [];
    private long _lastBeat;

    // The listeners that were last notified, and the database's version at that time.
    private EmbeddedListener[] _notifiedListeners = [];
    private long _notifiedVersion;

    public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Read(path), cancellation);

    public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Find(query), cancellation);

    public override Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Count(query), cancellation);

    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null)
    {
        long? reportedVersion = null;
        return Add(onFailure, access =>
        {
            var document = access.Read(path);
            if (document.Version == reportedVersion) return null;
            reportedVersion = document.Version;
            return () => onChange(document);
        });
    }

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null)
    {
        // All documents have a higher version than this, so the first report contains all of them.
        long reportedVersion = 0;
        var hasReported = false;
        return Add(onFailure, access =>
        {
            var changes = access.ReadSince(collection, reportedVersion);
            // An empty collection is reported once.
            if (changes.Count == 0 && hasReported) return null;
            if (changes.Count > 0) reportedVersion = changes[^1].Version;
            hasReported = true;
            return () => onChange(changes);
        });
    }

    protected internal override Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) =>
        link.Run((_, access) => access.TryWrite(reads, writes), cancellation);

    private EmbeddedListener Add(Action<CloudException>? onFailure, Func<Access, Action?> checkForChanges)
    {
        var listener = new EmbeddedListener(checkForChanges, onFailure, Remove);
        UpdateListeners(listeners => [.. listeners, listener]);
        // Wake the database's thread with an empty operation. It then checks its listeners.
        _ = link.Database.Run(static _ => true);
        return listener;
    }

    private void Remove(CloudListener ended) => UpdateListeners(listeners => [.. listeners.Where(listener => listener != ended)]);

    private void UpdateListeners(Func<EmbeddedListener[], EmbeddedListener[]> update)
    {
        lock (_lock)
        {
            _listeners = update(_listeners);
            link.Database.Watch = _listeners.Length > 0 ? LookForChanges : null;
        }
    }

    /// <summary>Called regularly on the database's thread. Notifies the listeners of changes, and maintains the cloud.</summary>
    private void LookForChanges()
    {
        if (!link.IsOpen) return;
        try
        {
            MaintainIfDue();
            var listeners = _listeners;
            var version = link.Database.RunNow(
                static session => session.Query("SELECT last FROM versions", static row => row.GetInt64(0))[0], isReadOnly: true);
            if (version == _notifiedVersion && listeners == _notifiedListeners) return;
            foreach (var listener in listeners) listener.ReportChanges(link);
            _notifiedVersion = version;
            _notifiedListeners = listeners;
        }
        catch (Exception exception) when (exception is SqliteException or CloudException)
        {
            // Ignore the failure, because the next check follows soon. Another game may be using the file.
        }
    }

    /// <summary>Records every few seconds that the cloud is running, and matches waiting players.</summary>
    private void MaintainIfDue()
    {
        if (Environment.TickCount64 - _lastBeat < Heartbeat.Period.TotalMilliseconds) return;
        _lastBeat = Environment.TickCount64;
        link.Database.RunNow(static session =>
        {
            Heartbeat.Beat(session);
            return MatchQueue.PairWaiting(session);
        });
    }
}

/// <param name="checkForChanges">Runs on the database's thread. Returns the callback that reports the changes, or null if there are none.</param>
internal sealed class EmbeddedListener(Func<Access, Action?> checkForChanges, Action<CloudException>? onFailure, Action<CloudListener> onEnd)
    : CloudListener(onFailure, onEnd)
{
    public void ReportChanges(CloudLink link)
    {
        try
        {
            if (link.QueryNow(checkForChanges) is { } report) Notify(report);
        }
        catch (Exception exception) when (exception is not SqliteException)
        {
            Fail(exception as CloudException ?? new(CloudError.Internal, exception.Message, exception));
        }
    }
}
