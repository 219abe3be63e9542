using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Players.Sessions;

// Converts the sessions to and from their stored forms. SessionSaveModule reads and writes these.
internal sealed partial class SessionsDataProvider
{
    private static readonly DateTime EarliestPlausibleTime = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public string DataFieldName => Constants.SessionData;

    public bool IsDirty => _sessionsData.IsDirty();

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

    public FirestoreSession? GetLastForCloud()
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

    public void LoadFromCloud(IEnumerable<FirestoreSession> sessions)
    {
        _sessionsData = new([.. sessions.Select(ToSession)]);
        Log.Info($"[SessionsDataProvider] Loaded {Sessions.Count} sessions");
    }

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

    // Required by ICloudSave. The game uses the typed methods above.

    public object? ConvertToCloudFirestore() => GetLastForCloud();

    public Result<ConversionResult> ConvertFromCloudFirestore(object? data) => Result<ConversionResult>.Success(LoadRecord(data));

    private ConversionResult LoadRecord(object? data)
    {
        if (data is not (null or FirestoreSessionData))
        {
            var reason = $"Expected FirestoreSessionData but got {data.GetType().Name}";
            Log.Error($"[SessionsDataProvider] Invalid data type: {reason}");
            return ConversionResult.InvalidData(reason);
        }
        LoadFromCloud((data as FirestoreSessionData)?.SessionDatum ?? []);
        return Sessions.Count == 0 ? ConversionResult.DataNotFound(DataFieldName) : ConversionResult.Success();
    }
}
