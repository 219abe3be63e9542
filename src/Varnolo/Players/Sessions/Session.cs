using Newtonsoft.Json;
using Varnolo.Save;

namespace Varnolo.Players.Sessions;

/// <summary>A play session. It starts when the player starts the game or returns to it, and ends when they leave. Times are in UTC.</summary>
public sealed class Session
{
    [JsonProperty(Order = 1)] public DateTime CreatedAt { get; set; } = GameClock.UtcNow;

    /// <summary>When the session ended, or the minimum time if it is still running.</summary>
    [JsonProperty(Order = 2)] public DateTime EndedAt { get; set; }
    [JsonProperty(Order = 3)] public string Id { get; set; } = Guid.NewGuid().ToString();
    [JsonProperty(Order = 4)] public int LevelAtEndOfSession { get; set; }

    public void EndSession(int level, DateTime? now = null)
    {
        EndedAt = now ?? GameClock.UtcNow;
        LevelAtEndOfSession = level;
    }
}

/// <summary>Today's sessions, in the order in which they started.</summary>
internal sealed class SessionsData : SaveData
{
    public SessionsData(List<Session>? sessionDatum = null)
    {
        SessionDatum = sessionDatum ?? [];
        MarkAsDirty();
    }

    public List<Session> SessionDatum { get; }
}

/// <summary>The data reported when a session ends.</summary>
public sealed record SessionCompleteCallBackData(int LastLevel, int DaysPlayed, int MinutesPlayedOnLastDay);
