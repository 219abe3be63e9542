using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Players.Sessions;

public interface ISessionDataProvider : IService, ILocalFileSave
{
    /// <summary>Today's sessions. The last one may still be running.</summary>
    IReadOnlyList<Session> Sessions { get; }
    int GetSessionCount();

    /// <summary>Starts a session now.</summary>
    void AddSession();

    /// <summary>Adds a session from an older record. Null is ignored.</summary>
    void AddSession(Session? session);

    /// <summary>Ends the last session, records the saga level that the player has reached, and calls <see cref="OnSessionComplete"/>.</summary>
    void EndSession(int level);

    /// <summary>Called when a session has ended.</summary>
    Action<SessionCompleteCallBackData> OnSessionComplete { get; set; }

    /// <summary>When the player first started the game. The session service sets this, because the log only contains today's sessions.</summary>
    DateTime? FirstPlayed { get; set; }

    /// <summary>The number of full days from the player's first start to the end of the last session.</summary>
    int DaysPlayed { get; }

    /// <summary>The minutes of all sessions that ended on the same day as the last one.</summary>
    int GetMinutesPlayedOnLastDay();

    /// <summary>Returns the last session as the cloud stores it, or null if there is none. The earlier ones are already in the cloud.</summary>
    FirestoreSession? GetLastForCloud();

    /// <summary>Replaces the log by the sessions that the cloud has stored today.</summary>
    void LoadFromCloud(IEnumerable<FirestoreSession> sessions);
}

/// <summary>The log of play sessions. It has its own files and cloud documents and isn't part of the other saves.</summary>
internal sealed partial class SessionsDataProvider(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISessionDataProvider, ICloudSave
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private SessionsData _sessionsData = new();

    public IReadOnlyList<Session> Sessions => _sessionsData.SessionDatum;

    public Action<SessionCompleteCallBackData> OnSessionComplete { get; set; } = static _ => { };

    public DateTime? FirstPlayed { get; set; }

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public int DaysPlayed
    {
        get
        {
            var lastEnded = Sessions.LastOrDefault(static session => session.EndedAt != DateTime.MinValue);
            if (lastEnded == null) return 0;
            // Without the date of the first start, count from the first session. A single session isn't a day, however long it is.
            var firstInLog = Sessions.Count > 1 ? Sessions[0].CreatedAt : lastEnded.EndedAt;
            return Math.Max(0, (lastEnded.EndedAt - (FirstPlayed ?? firstInLog)).Days);
        }
    }

    public int GetSessionCount() => Sessions.Count;

    public void AddSession() => AddSession(new Session { CreatedAt = Now });

    public void AddSession(Session? session)
    {
        if (session == null)
        {
            Log.Warning("[SessionsDataProvider] Attempted to add null session");
            return;
        }
        _sessionsData.SessionDatum.Add(session);
        MarkAsDirty();
    }

    public void EndSession(int level)
    {
        if (Sessions.Count == 0)
        {
            Log.Warning("[SessionsDataProvider] No active session to end");
            return;
        }
        Sessions[^1].EndSession(level, Now);
        MarkAsDirty();
        OnSessionComplete(new(level, DaysPlayed, GetMinutesPlayedOnLastDay()));
    }

    public int GetMinutesPlayedOnLastDay()
    {
        if (Sessions.Count == 0) return 0;
        var lastDay = Sessions[^1].EndedAt.Date;
        return Sessions.Where(session => session.EndedAt.Date == lastDay).Sum(static session => (int)(session.EndedAt - session.CreatedAt).TotalMinutes);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
