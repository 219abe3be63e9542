using Microsoft.Data.Sqlite;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The documents, as seen by the signed-in user.</summary>
internal sealed class EmbeddedDocuments(CloudLink link) : DocumentStore
{
    private readonly Lock _lock = new();
    private EmbeddedListener[] _listeners = [];
    private long _lastBeat;

    // The listeners that have been notified, and up to which change.
    private EmbeddedListener[] _toldListeners = [];
    private long _toldVersion;

    public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Read(path), cancellation);

    public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Find(query), cancellation);

    public override Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) =>
        link.Run((_, access) => access.Count(query), cancellation);

    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null)
    {
        var version = -1L;
        return Add(onFailure, access =>
        {
            var document = access.Read(path);
            if (document.Version == version) return null;
            version = document.Version;
            return () => onChange(document);
        });
    }

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null)
    {
        var version = -1L;
        return Add(onFailure, access =>
        {
            var news = access.ReadSince(collection, version);
            if (news.Count == 0 && version >= 0) return null;
            version = news.Count > 0 ? news[^1].Version : 0;
            return () => onChange(news);
        });
    }

    protected internal override Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) =>
        link.Run((_, access) => access.TryWrite(reads, writes), cancellation);

    private EmbeddedListener Add(Action<CloudException>? onFailure, Func<Access, Action?> look)
    {
        var listener = new EmbeddedListener(look, onFailure, ended => Change(listeners => [.. listeners.Where(other => other != ended)]));
        Change(listeners => [.. listeners, listener]);
        // Any work wakes the database's thread, which then checks its listeners.
        _ = link.Database.Run(static _ => true);
        return listener;
    }

    private void Change(Func<EmbeddedListener[], EmbeddedListener[]> change)
    {
        lock (_lock)
        {
            _listeners = change(_listeners);
            link.Database.Watch = _listeners.Length > 0 ? LookForChanges : null;
        }
    }

    private void LookForChanges()
    {
        if (!link.IsOpen) return;
        try
        {
            Beat();
            var listeners = _listeners;
            var version = link.Database.RunNow(static session => session.Query("SELECT last FROM versions", static row => row.GetInt64(0))[0], isReading: true);
            if (version == _toldVersion && listeners == _toldListeners) return;
            foreach (var listener in listeners) listener.Look(link);
            _toldVersion = version;
            _toldListeners = listeners;
        }
        catch (Exception exception) when (exception is SqliteException or CloudException)
        {
            // Another game may be using the file. The next check follows soon.
        }
    }

    private void Beat()
    {
        if (Environment.TickCount64 - _lastBeat < Heartbeat.Period.TotalMilliseconds) return;
        _lastBeat = Environment.TickCount64;
        link.Database.RunNow(static session =>
        {
            Heartbeat.Beat(session);
            return MatchQueue.PairPatient(session);
        });
    }
}

/// <param name="look">Looks for changes on the database's thread, and returns the callback that reports them.</param>
internal sealed class EmbeddedListener(Func<Access, Action?> look, Action<CloudException>? onFailure, Action<CloudListener> end) : CloudListener(onFailure, end)
{
    public void Look(CloudLink link)
    {
        try
        {
            if (link.AskNow(look) is { } news) Tell(news);
        }
        catch (Exception exception) when (exception is not SqliteException)
        {
            Fail(exception as CloudException ?? new(CloudError.Internal, exception.Message, exception));
        }
    }
}
