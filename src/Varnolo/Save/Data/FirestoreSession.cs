using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: a play session. Each session has its own document.</summary>
public sealed class FirestoreSession
{
    public Timestamp CreatedAt { get; set; }

    /// <summary>The minimum time while the session is running.</summary>
    public Timestamp EndedAt { get; set; }

    public int LevelAtEndOfSession { get; set; }
    public string? Id { get; set; }
}

/// <summary>Stored in the cloud: the sessions that a query returned.</summary>
public sealed class FirestoreSessionData
{
    public List<FirestoreSession> SessionDatum { get; set; } = [];
}
