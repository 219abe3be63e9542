using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Match.Online;

/// <summary>
/// The free rooms for playing with friends ("PwF"). A player can only create a few. They get one back whenever a waiting time has passed.
/// </summary>
internal sealed class PwfSaveData : SaveData
{
    public PwfSaveData(int usedFreeRoomGeneration, DateTime lastFreeRoomGenerationTime, int roomGenerationCount)
    {
        UsedFreeRoomGeneration = Math.Max(0, usedFreeRoomGeneration);
        LastFreeRoomGenerationTime = lastFreeRoomGenerationTime;
        RoomGenerationCount = Math.Max(0, roomGenerationCount);
        MarkAsDirty();
    }

    /// <summary>The number of free rooms that the player has used and not got back yet.</summary>
    public int UsedFreeRoomGeneration { get; internal set; }

    /// <summary>When the waiting time for the next free room began, in UTC. The minimum date while all free rooms are available.</summary>
    public DateTime LastFreeRoomGenerationTime { get; internal set; }

    /// <summary>The number of free rooms that the player has ever used, including those that they have got back by waiting.</summary>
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

    /// <summary>The player's free rooms, created when they are first needed.</summary>
    private PwfSaveData Record => _data ??= CreateEmptyData();

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public void UseFreeRoomGeneration()
    {
        // Players get one room back at a time, so a waiting time that has already begun goes on.
        if (Record.UsedFreeRoomGeneration == 0) Record.LastFreeRoomGenerationTime = Now;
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
        if (Record.UsedFreeRoomGeneration == 0) return;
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
        var cooldown = TimeSpan.FromHours(cooldownHours);
        var elapsed = Now - Record.LastFreeRoomGenerationTime;
        if (elapsed < cooldown) return;
        var restoredRooms = (int)Math.Min(Record.UsedFreeRoomGeneration, elapsed.Ticks / cooldown.Ticks);
        Record.UsedFreeRoomGeneration -= restoredRooms;
        // The waiting time for the next room began when the last one was restored.
        if (Record.UsedFreeRoomGeneration > 0) Record.LastFreeRoomGenerationTime += restoredRooms * cooldown;
        else Record.LastFreeRoomGenerationTime = DateTime.MinValue;
        Log.Info($"[PwfSaveDataProvider] Cooldown applied. Restored {restoredRooms} free rooms");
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
                ? new(
                    usedFreeRoomGeneration: stored.UsedFreeRoomGeneration,
                    lastFreeRoomGenerationTime: DateTime.SpecifyKind(stored.LastFreeRoomGenerationTime, DateTimeKind.Utc),
                    roomGenerationCount: stored.RoomGenerationCount)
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
        var lastGenerationTime = stored.LastFreeRoomGenerationTime.ToDateTime();
        if (lastGenerationTime > Now)
        {
            Log.Warning($"[PwfData] {nameof(stored.LastFreeRoomGenerationTime)} is in the future ({lastGenerationTime}), using current time");
            lastGenerationTime = Now;
        }
        _data = new(usedFreeRoomGeneration: stored.UsedFreeRoomGeneration, lastGenerationTime, roomGenerationCount: stored.RoomGenerationCount);
        Log.Info($"[PwfData] Successfully loaded - Used: {_data.UsedFreeRoomGeneration}, Last Time: {lastGenerationTime:yyyy-MM-dd HH:mm:ss}, Count: {_data.RoomGenerationCount}");
        return ConversionResult.Success();
    }

    protected override PwfSaveData CreateEmptyData() => new(usedFreeRoomGeneration: 0, lastFreeRoomGenerationTime: DateTime.MinValue, roomGenerationCount: 0);

    private void ScheduleSave()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    internal sealed record StoredRooms(int UsedFreeRoomGeneration, DateTime LastFreeRoomGenerationTime, int RoomGenerationCount);
}
