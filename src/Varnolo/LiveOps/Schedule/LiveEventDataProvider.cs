using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Online.Cloud;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.LiveOps.Schedule;

/// <summary>When the player first saw a variant, and when the run that they saw ends. Times are in UTC.</summary>
internal sealed record FirstDisplayTracking(LiveEventType LiveEventType, string VariantID, DateTime FirstDisplayTime, DateTime EndDateTime);

internal sealed class LiveEventData : SaveData
{
    public LiveEventData(IEnumerable<FirstDisplayTracking> displays)
    {
        FirstDisplayTracking = [.. displays];
        MarkAsDirty();
    }

    public List<FirstDisplayTracking> FirstDisplayTracking { get; }
}

/// <summary>Records which events and offers the player has ever seen, as part of their progress.</summary>
internal interface ILiveEventDataProvider : IService
{
    void Reset();

    bool HasLiveEventEverDisplayed(string? variantID, out DateTime firstDisplayTime);
    bool HasLiveEventEverDisplayed(string? variantID) => HasLiveEventEverDisplayed(variantID, out _);

    /// <summary>Records the first display of a variant. Has no effect if it was recorded before.</summary>
    void SetLiveEventFirstDisplay(LiveEventEndDate liveEventEndDate);
}

/// <summary>Reads and writes the list in two save formats: as its own record, and as a field of the older game state.</summary>
internal sealed partial class LiveEventDataProvider() : BaseCloudSaveDataProvider<LiveEventData>(autoInitialize: true), ILiveEventDataProvider, IGameStateRecord
{
    private const string LogPrefix = "[LiveEventDataProvider]", OlderFieldName = "firstTimeDisplayTrackingData";

    internal sealed record Display(string? LiveEventType, string? VariantID, string? FirstDisplayTime, string? EndDateTime);

    internal sealed record OlderDisplay(
        [property: JsonProperty("liveEventType")] string? LiveEventType, [property: JsonProperty("variantID")] string? VariantID,
        [property: JsonProperty("firstDisplayTime")] string? FirstDisplayTime, [property: JsonProperty("eventEndDateTime")] string? EndDateTime);

    /// <summary>The saved form of the list. Only one of the two properties is set, depending on the save format.</summary>
    internal sealed class Displays
    {
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<Display?>? FirstDisplayTracking { get; init; }
        [JsonProperty("liveEventFirstDisplayTrackingData", NullValueHandling = NullValueHandling.Ignore)] public List<OlderDisplay?>? Older { get; init; }
    }

    [Injected] private partial SaveGameManager SaveGameManager { get; }

    public override string DataFieldName => Constants.LiveEventsFirstDisplayData;

    private List<FirstDisplayTracking> All => (_data ??= CreateEmptyData()).FirstDisplayTracking;

    public void Reset() => _data = CreateEmptyData();

    public bool HasLiveEventEverDisplayed(string? variantID, out DateTime firstDisplayTime)
    {
        var display = string.IsNullOrEmpty(variantID) ? null : All.Find(display => display.VariantID == variantID);
        firstDisplayTime = display?.FirstDisplayTime ?? default;
        return display != null;
    }

    public void SetLiveEventFirstDisplay(LiveEventEndDate liveEventEndDate)
    {
        if (liveEventEndDate.VariantID is not { Length: > 0 } variant)
        {
            Log.Warning($"{LogPrefix} Invalid variant ID");
            return;
        }
        if (HasLiveEventEverDisplayed(variant, out _))
        {
            Log.Warning($"{LogPrefix} Variant {variant} already tracked");
            return;
        }
        All.Add(new(liveEventEndDate.LiveEventType, variant, GameClock.UtcNow, liveEventEndDate.EndDateTime));
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    public override object ConvertToCloudFirestore() => new FirestoreLiveEventData
    {
        FirstDisplayTracking = [.. All.Select(static display => new FirestoreFirstDisplayTracking
        {
            LiveEventType = $"{display.LiveEventType}", VariantID = display.VariantID, FirstDisplayTime = Timestamp.From(display.FirstDisplayTime),
            EndDateTime = Timestamp.From(display.EndDateTime),
        })],
    };

    public override string SerializeToString() => JsonConvert.SerializeObject(new Displays
    {
        FirstDisplayTracking = [.. All.Select(static display => new Display(
            $"{display.LiveEventType}", display.VariantID, SaveDateTimeUtils.ToText(display.FirstDisplayTime), SaveDateTimeUtils.ToText(display.EndDateTime)))],
    });

    public override void DeserializeFromString(string serializedData) => _data = new(Read(serializedData));

    string IGameStateRecord.Serialize() => All.Count == 0 ? "{}" : JsonConvert.SerializeObject(new Displays
    {
        Older = [.. All.Select(static display => new OlderDisplay(
            $"{display.LiveEventType}", display.VariantID, SaveDateTimeUtils.ToText(display.FirstDisplayTime), SaveDateTimeUtils.ToText(display.EndDateTime)))],
    });

    /// <summary>Adds the entries that only the older save has. Called after this service's own record has been loaded.</summary>
    void IGameStateRecord.Deserialize(string text)
    {
        try
        {
            All.AddRange(Read(text).Where(display => !HasLiveEventEverDisplayed(display.VariantID, out _)));
        }
        catch (JsonException exception)
        {
            Log.Error($"{LogPrefix} Legacy conversion failed: {exception.Message}");
        }
    }

    protected override Task OnInitializeInternal()
    {
        _data ??= CreateEmptyData();
        SaveGameManager.AddRecord(OlderFieldName, this);
        return Task.CompletedTask;
    }

    protected override object? ExtractFieldData(Save.Data.GameState gameState) => gameState.LiveEventData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreLiveEventData saved) return ConversionResult.InvalidData("LiveEventData is not of expected type");
        var displays = saved.FirstDisplayTracking ?? [];
        _data = new(
            from display in displays
            where display?.VariantID is { Length: > 0 }
            select new FirstDisplayTracking(
                TableNames.Read<LiveEventType>(display.LiveEventType),
                display.VariantID!,
                display.FirstDisplayTime.ToDateTime(),
                display.EndDateTime.ToDateTime()));
        var skipped = displays.Count - All.Count;
        Log.Info($"[LiveEventData] Successfully loaded {All.Count} tracking entries{(skipped > 0 ? $" ({skipped} skipped due to errors)" : "")}");
        return ConversionResult.Success();
    }

    protected override LiveEventData CreateEmptyData() => new([]);

    private static IEnumerable<FirstDisplayTracking> Read(string text)
    {
        if (text.Length == 0) return [];
        var stored = JsonConvert.DeserializeObject<Displays>(text);
        return
        [
            .. from display in stored?.FirstDisplayTracking
                ?? (stored?.Older ?? []).Select(static older => older == null
                    ? null
                    : new Display(older.LiveEventType, older.VariantID, older.FirstDisplayTime, older.EndDateTime))
               where display?.VariantID is { Length: > 0 }
               select new FirstDisplayTracking(
                   TableNames.Read<LiveEventType>(display.LiveEventType), display.VariantID!,
                   SaveDateTimeUtils.ParseStringAsDateTime(display.FirstDisplayTime), SaveDateTimeUtils.ParseStringAsDateTime(display.EndDateTime)),
        ];
    }
}
