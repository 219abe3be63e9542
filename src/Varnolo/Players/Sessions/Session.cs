using Newtonsoft.Json;
using Varnolo.Save;

namespace Varnolo.Players.Sessions;

/// <summary>One stretch of play, from start or return to leaving. Times are UTC.</summary>
public sealed class Session
{
    [JsonProperty(Order = 1)] public DateTime CreatedAt { get; set; } = GameClock.UtcNow;

    /// <summary>The smallest time while the session runs.</summary>
    [JsonProperty(Order = 2)] public DateTime EndedAt { get; set; }
    [JsonProperty(Order = 3)] public string Id { get; set; } = Guid.NewGuid().ToString();
    [JsonProperty(Order = 4)] public int LevelAtEndOfSession { get; set; }

    public void EndSession(int level, DateTime? now = null)
    {
        EndedAt = now ?? GameClock.UtcNow;
        LevelAtEndOfSession = level;
    }
}

/// <summary>The sessions of today, in the order in which they began.</summary>
internal sealed class SessionsData : SaveData
{
    public SessionsData(List<Session>? sessionDatum = null)
    {
        SessionDatum = sessionDatum ?? [];
        MarkAsDirty();
    }

    public List<Session> SessionDatum { get; }
}

/// <summary>What a completed session reports.</summary>
public sealed record SessionCompleteCallBackData(int LastLevel, int DaysPlayed, int MinutesPlayedOnLastDay);
