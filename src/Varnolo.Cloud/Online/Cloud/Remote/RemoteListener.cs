namespace Varnolo.Online.Cloud.Remote;

/// <summary>Listens to documents on a server. Reports each change once, although the server sends all documents again after each reconnect.</summary>
/// <param name="kind">Whether <paramref name="path"/> is a document (<see cref="CloudRequest.Listen"/>) or a collection (<see cref="CloudRequest.ListenAll"/>).</param>
internal sealed class RemoteListener(
        CloudRequest kind, CloudPath path, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure, Action<CloudListener> onEnd)
    : CloudListener(onFailure, onEnd)
{
    private readonly Lock _lock = new();

    /// <summary>The last reported state of each document.</summary>
    private readonly Dictionary<CloudPath, (long Version, bool Exists)> _reported = [];

    /// <summary>Whether anything has been reported yet, even if the collection was empty.</summary>
    private bool _hasReported;

    /// <summary>Whether the server has sent changes since it was last asked for the current documents. They may be newer than its response.</summary>
    private bool _hasChangedSinceRegistering;

    public CloudRequest Kind => kind;
    public CloudPath Path => path;

    /// <summary>The number by which the server knows this listener.</summary>
    public long Number { get; set; }

    /// <summary>Called before the listener is registered with the server, which responds with the current documents.</summary>
    public void OnRegistering()
    {
        lock (_lock) _hasChangedSinceRegistering = false;
    }

    /// <summary>Called with the response to the registration.</summary>
    public void OnRegistered(IReadOnlyList<CloudDocument> currentDocuments)
    {
        lock (_lock) Report([.. currentDocuments.Where(document => IsRequested(document) && HasChangedSinceReport(document))]);
    }

    /// <summary>Called when the server reports that documents have changed.</summary>
    public void OnChanges(IReadOnlyList<CloudDocument> changedDocuments)
    {
        lock (_lock)
        {
            _hasChangedSinceRegistering = true;
            Report([.. changedDocuments.Where(document => IsRequested(document) && IsNewerThanReport(document))]);
        }
    }

    public void End(CloudException failure) => Fail(failure);

    private void Report(List<CloudDocument> documents)
    {
        foreach (var document in documents) _reported[document.Path] = (document.Version, document.Exists);
        // An empty collection is reported once.
        var isFirstReport = kind == CloudRequest.ListenAll && !_hasReported;
        if (documents.Count == 0 && !isFirstReport) return;
        _hasReported = true;
        Notify(() => onChange([.. documents.Select(static document => document.Exists ? document : CloudDocument.Missing(document.Path))]));
    }

    /// <summary>Whether the listener covers this document. Others are ignored, so that a friend's server can't fill the memory with them.</summary>
    private bool IsRequested(CloudDocument document) => (kind == CloudRequest.Listen ? document.Path : document.Path.Parent) == path;

    private bool IsNewerThanReport(CloudDocument document) =>
        !_reported.TryGetValue(document.Path, out var reported) || document.Version > reported.Version;

    /// <summary>Whether a document in the response to the registration differs from its last report.</summary>
    private bool HasChangedSinceReport(CloudDocument document)
    {
        if (document.Exists) return IsNewerThanReport(document);
        if (!_reported.TryGetValue(document.Path, out var reported)) return true;
        if (!reported.Exists) return false;
        // The document was reported before, but is missing in the response. So it was deleted, unless it was only created after the response was written. The
        // server has then sent that change.
        return !_hasChangedSinceRegistering;
    }
}
