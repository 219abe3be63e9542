using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Players.Sessions;

public interface ISessionDataProvider : IService, ILocalFileSave, ICloudSave
{
    /// <summary>Today's sessions. The last one may still be running.</summary>
    IReadOnlyList<Session> Sessions { get; }
    int GetSessionCount();

    /// <summary>Starts a session now.</summary>
    void AddSession();

    /// <summary>Adds a session from an older record.</summary>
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
}

/// <summary>The log of play sessions. It has its own files and cloud documents and isn't part of the other saves.</summary>
internal sealed class SessionsDataProvider(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISessionDataProvider
{
    private static readonly DateTime EarliestPlausibleTime = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private SessionsData _sessionsData = new();

    public IReadOnlyList<Session> Sessions => _sessionsData.SessionDatum;

    public Action<SessionCompleteCallBackData> OnSessionComplete { get; set; } = static _ => { };

    public DateTime? FirstPlayed { get; set; }

    public string DataFieldName => Constants.SessionData;

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public bool IsDirty => _sessionsData.IsDirty();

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

    public void MarkAsDirty() => _sessionsData.MarkAsDirty();

    public void ClearDirtyData() => _sessionsData.ClearDirty();

    public void SavingFailed()
    {
        Log.Info("[SessionsDataProvider] Save failed, marking as dirty");
        MarkAsDirty();
    }

    public string SerializeToString() => JsonConvert.SerializeObject(_sessionsData);

    /// <summary>Loads the sessions that started today.</summary>
    public void DeserializeFromString(string serializedData)
    {
        _sessionsData = new();
        if (string.IsNullOrEmpty(serializedData)) return;
        var today = Now.Date;
        var stored = JsonConvert.DeserializeObject<SessionsData>(serializedData)?.SessionDatum ?? [];
        _sessionsData = new(stored.FindAll(session => session.CreatedAt.ToUniversalTime().Date == today));
        Log.Info($"[SessionsDataProvider] Loaded {Sessions.Count} sessions from local file");
    }

    /// <summary>Returns the last session. The earlier ones are already in the cloud.</summary>
    public object? ConvertToCloudFirestore()
    {
        if (Sessions.Count == 0) return null;
        var last = Sessions[^1];
        return new FirestoreSession
        {
            CreatedAt = Timestamp.From(last.CreatedAt),
            EndedAt = Timestamp.From(last.EndedAt),
            LevelAtEndOfSession = last.LevelAtEndOfSession,
            Id = last.Id,
        };
    }

    public Result<ConversionResult> ConvertFromCloudFirestore(object? data) => Result<ConversionResult>.Success(LoadFromCloud(data));

    private ConversionResult LoadFromCloud(object? data)
    {
        if (data is not (null or FirestoreSessionData))
        {
            var reason = $"Expected FirestoreSessionData but got {data.GetType().Name}";
            Log.Error($"[SessionsDataProvider] Invalid data type: {reason}");
            return ConversionResult.InvalidData(reason);
        }
        _sessionsData = new((data as FirestoreSessionData)?.SessionDatum?.ConvertAll(ToSession));
        Log.Info($"[SessionsDataProvider] Loaded {Sessions.Count} sessions");
        return Sessions.Count == 0 ? ConversionResult.DataNotFound(DataFieldName) : ConversionResult.Success();
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private Session ToSession(FirestoreSession session) => new()
    {
        CreatedAt = TryReadTime(session.CreatedAt, out var created) ? created : Now,
        EndedAt = TryReadTime(session.EndedAt, out var ended) ? ended : DateTime.MinValue,
        LevelAtEndOfSession = session.LevelAtEndOfSession,
        Id = session.Id ?? Guid.NewGuid().ToString(),
    };

    /// <summary>Converts a stored time. Returns false if it is implausible: long before the game existed, or in the future.</summary>
    private bool TryReadTime(Timestamp stored, out DateTime time)
    {
        time = DateTime.MinValue;
        if (stored.Seconds < 0 || stored.Seconds > Timestamp.From(Now.AddDays(1)).Seconds) return false;
        time = stored.ToDateTime();
        return time >= EarliestPlausibleTime;
    }
}
