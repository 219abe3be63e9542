using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>A play session as stored in the cloud. Each session has its own document.</summary>
public sealed class FirestoreSession
{
    public Timestamp CreatedAt { get; set; }

    /// <summary>When the session ended, or the minimum time if it is still running.</summary>
    public Timestamp EndedAt { get; set; }

    public int LevelAtEndOfSession { get; set; }
    public string? Id { get; set; }
}

/// <summary>The sessions that a query of the cloud returned.</summary>
public sealed class FirestoreSessionData
{
    public List<FirestoreSession> SessionDatum { get; set; } = [];
}
