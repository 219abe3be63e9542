using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: one play session; each has a document of its own.</summary>
public sealed class FirestoreSession
{
    public Timestamp CreatedAt { get; set; }

    /// <summary>The smallest time while the session runs.</summary>
    public Timestamp EndedAt { get; set; }

    public int LevelAtEndOfSession { get; set; }
    public string? Id { get; set; }
}

/// <summary>Stored in the cloud: the sessions that a query has found.</summary>
public sealed class FirestoreSessionData
{
    public List<FirestoreSession> SessionDatum { get; set; } = [];
}
