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
    public PwfSaveData(int usedRooms, DateTime cooldownStart, int totalRooms)
    {
        UsedFreeRoomGeneration = Math.Max(0, usedRooms);
        LastFreeRoomGenerationTime = cooldownStart;
        RoomGenerationCount = Math.Max(0, totalRooms);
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

    private PwfSaveData Record => _data ??= CreateEmptyData();

    private int UsedRooms
    {
        get => Record.UsedFreeRoomGeneration;
        set => Record.UsedFreeRoomGeneration = value;
    }

    /// <inheritdoc cref="PwfSaveData.LastFreeRoomGenerationTime"/>
    private DateTime CooldownStart
    {
        get => Record.LastFreeRoomGenerationTime;
        set => Record.LastFreeRoomGenerationTime = value;
    }

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public void UseFreeRoomGeneration()
    {
        // Players get one room back at a time, so a waiting time that has already begun goes on.
        if (UsedRooms == 0) CooldownStart = Now;
        UsedRooms++;
        Record.RoomGenerationCount++;
        ScheduleSave();
        Log.Info($"[PwfSaveDataProvider] Free room generation used. Total used: {UsedRooms}");
    }

    public void ReturnFreeRoomGeneration()
    {
        if (UsedRooms == 0) return;
        UsedRooms--;
        Record.RoomGenerationCount = Math.Max(0, Record.RoomGenerationCount - 1);
        if (UsedRooms == 0) CooldownStart = DateTime.MinValue;
        ScheduleSave();
    }

    public void CooldownFreeRoomGeneration(int cooldownHours)
    {
        if (cooldownHours < 1)
        {
            Log.Warning("[PwfSaveDataProvider] Invalid cooldown hours. Must be positive.");
            return;
        }
        if (UsedRooms == 0) return;
        if (CooldownStart == DateTime.MinValue)
        {
            Log.Warning("[PwfSaveDataProvider] Last generation time not set properly");
            return;
        }
        // If the clock has been set back, players shouldn't have to wait until it has caught up.
        if (CooldownStart > Now)
        {
            CooldownStart = Now;
            ScheduleSave();
        }
        var cooldown = TimeSpan.FromHours(cooldownHours);
        var elapsed = Now - CooldownStart;
        if (elapsed < cooldown) return;
        var restoredRooms = (int)Math.Min(UsedRooms, elapsed.Ticks / cooldown.Ticks);
        UsedRooms -= restoredRooms;
        // The time since the last restored room counts towards the next one.
        var timeTowardsNext = TimeSpan.FromTicks(elapsed.Ticks % cooldown.Ticks);
        CooldownStart = UsedRooms > 0 ? Now - timeTowardsNext : DateTime.MinValue;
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
                    usedRooms: stored.UsedFreeRoomGeneration,
                    cooldownStart: DateTime.SpecifyKind(stored.LastFreeRoomGenerationTime, DateTimeKind.Utc),
                    totalRooms: stored.RoomGenerationCount)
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
        var cooldownStart = stored.LastFreeRoomGenerationTime.ToDateTime();
        if (cooldownStart > Now)
        {
            Log.Warning($"[PwfData] {nameof(stored.LastFreeRoomGenerationTime)} is in the future ({cooldownStart}), using current time");
            cooldownStart = Now;
        }
        _data = new(usedRooms: stored.UsedFreeRoomGeneration, cooldownStart, totalRooms: stored.RoomGenerationCount);
        Log.Info($"[PwfData] Successfully loaded - Used: {_data.UsedFreeRoomGeneration}, Last Time: {cooldownStart:yyyy-MM-dd HH:mm:ss}, Count: {_data.RoomGenerationCount}");
        return ConversionResult.Success();
    }

    protected override PwfSaveData CreateEmptyData() => new(usedRooms: 0, cooldownStart: DateTime.MinValue, totalRooms: 0);

    private void ScheduleSave()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    internal sealed record StoredRooms(int UsedFreeRoomGeneration, DateTime LastFreeRoomGenerationTime, int RoomGenerationCount);
}
