using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Match.Online;

/// <summary>The free rooms that the player has used, and when the waiting time for the next one began.</summary>
internal sealed class PwfSaveData : SaveData
{
    public PwfSaveData(int used, DateTime since, int count)
    {
        UsedFreeRoomGeneration = Math.Max(0, used);
        LastFreeRoomGenerationTime = since;
        RoomGenerationCount = Math.Max(0, count);
        MarkAsDirty();
    }

    public int UsedFreeRoomGeneration { get; internal set; }

    /// <summary>When the waiting time for the next free room began, in UTC. The minimum date while all free rooms are available.</summary>
    public DateTime LastFreeRoomGenerationTime { get; internal set; }

    /// <summary>The total number of free rooms that the player has ever used.</summary>
    public int RoomGenerationCount { get; internal set; }
}

public interface IPwfSaveDataProvider : IService
{
    void UseFreeRoomGeneration();

    /// <summary>Gives back a free room that could not be created or that nobody joined.</summary>
    void ReturnFreeRoomGeneration();

    /// <summary>Gives back one free room for every cooldown period that has passed.</summary>
    void CooldownFreeRoomGeneration(int cooldownHours);

    int GetUsedFreeRoomCount();
    DateTime GetLastFreeRoomTime();
}

internal sealed class PwfSaveDataProvider(TimeProvider? clock = null) : BaseCloudSaveDataProvider<PwfSaveData>(autoInitialize: true), IPwfSaveDataProvider
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    public override string DataFieldName => Constants.PwfData;

    private PwfSaveData Record => _data ??= CreateEmptyData();

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public void UseFreeRoomGeneration()
    {
        if (Record.UsedFreeRoomGeneration < 1) Record.LastFreeRoomGenerationTime = Now;
        Record.UsedFreeRoomGeneration++;
        Record.RoomGenerationCount++;
        ScheduleSave();
        Log.Info($"[PwfSaveDataProvider] Free room generation used. Total used: {Record.UsedFreeRoomGeneration}");
    }

    public void ReturnFreeRoomGeneration()
    {
        if (Record.UsedFreeRoomGeneration == 0) return;
        Record.UsedFreeRoomGeneration--;
        Record.RoomGenerationCount = Math.Max(0, Record.RoomGenerationCount - 1);
        if (Record.UsedFreeRoomGeneration == 0) Record.LastFreeRoomGenerationTime = DateTime.MinValue;
        ScheduleSave();
    }

    public void CooldownFreeRoomGeneration(int cooldownHours)
    {
        if (cooldownHours < 1)
        {
            Log.Warning("[PwfSaveDataProvider] Invalid cooldown hours. Must be positive.");
            return;
        }
        var used = Record.UsedFreeRoomGeneration;
        if (used == 0) return;
        if (Record.LastFreeRoomGenerationTime == DateTime.MinValue)
        {
            Log.Warning("[PwfSaveDataProvider] Last generation time not set properly");
            return;
        }
        // If the clock has been set back, players shouldn't have to wait until it has caught up.
        if (Record.LastFreeRoomGenerationTime > Now)
        {
            Record.LastFreeRoomGenerationTime = Now;
            ScheduleSave();
        }
        var period = TimeSpan.FromHours(cooldownHours);
        var elapsed = Now - Record.LastFreeRoomGenerationTime;
        if (elapsed < period) return;
        var periodsPassed = elapsed.Ticks / period.Ticks;
        Record.UsedFreeRoomGeneration = (int)Math.Max(0, used - periodsPassed);
        // The part of the current period that has already passed still counts.
        var currentPeriodStart = Now - TimeSpan.FromTicks(elapsed.Ticks % period.Ticks);
        Record.LastFreeRoomGenerationTime = Record.UsedFreeRoomGeneration > 0 ? currentPeriodStart : DateTime.MinValue;
        Log.Info($"[PwfSaveDataProvider] Cooldown applied. Restored {used - Record.UsedFreeRoomGeneration} free rooms");
        ScheduleSave();
    }

    public int GetUsedFreeRoomCount() => _data?.UsedFreeRoomGeneration ?? 0;

    public DateTime GetLastFreeRoomTime() => _data?.LastFreeRoomGenerationTime ?? DateTime.MinValue;

    public override object ConvertToCloudFirestore() => new FirestorePwfData
    {
        UsedFreeRoomGeneration = GetUsedFreeRoomCount(),
        LastFreeRoomGenerationTime = Timestamp.From(GetLastFreeRoomTime()),
        RoomGenerationCount = _data?.RoomGenerationCount ?? 0,
    };

    public override string SerializeToString() =>
        JsonConvert.SerializeObject(new StoredRooms(Record.UsedFreeRoomGeneration, Record.LastFreeRoomGenerationTime, Record.RoomGenerationCount));

    public override void DeserializeFromString(string serializedData)
    {
        try
        {
            _data = JsonConvert.DeserializeObject<StoredRooms>(serializedData) is { } stored
                ? new(stored.UsedFreeRoomGeneration, DateTime.SpecifyKind(stored.LastFreeRoomGenerationTime, DateTimeKind.Utc), stored.RoomGenerationCount)
                : CreateEmptyData();
        }
        catch (JsonException exception)
        {
            Log.Error($"[PwfSaveDataProvider] Deserialization failed: {exception.Message}");
            _data = CreateEmptyData();
        }
    }

    protected override Task OnInitializeInternal()
    {
        _data ??= CreateEmptyData();
        Log.Info("[PwfSaveDataProvider] Initialized with default PWF data");
        return Task.CompletedTask;
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.PlayWithFriendsData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestorePwfData stored) return ConversionResult.InvalidData("PwfData is not of expected type");
        var since = stored.LastFreeRoomGenerationTime.ToDateTime();
        if (since > Now)
        {
            Log.Warning($"[PwfData] {nameof(stored.LastFreeRoomGenerationTime)} is in the future ({since}), using current time");
            since = Now;
        }
        _data = new(stored.UsedFreeRoomGeneration, since, stored.RoomGenerationCount);
        Log.Info($"[PwfData] Successfully loaded - Used: {_data.UsedFreeRoomGeneration}, Last Time: {since:yyyy-MM-dd HH:mm:ss}, Count: {_data.RoomGenerationCount}");
        return ConversionResult.Success();
    }

    protected override PwfSaveData CreateEmptyData() => new(0, DateTime.MinValue, 0);

    private void ScheduleSave()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    internal sealed record StoredRooms(int UsedFreeRoomGeneration, DateTime LastFreeRoomGenerationTime, int RoomGenerationCount);
}
