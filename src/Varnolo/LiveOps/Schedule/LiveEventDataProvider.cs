using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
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

    /// <summary>Returns when the player first saw this variant, or null if they never have.</summary>
    DateTime? FindFirstDisplay(string? variantID);
    bool HasLiveEventEverDisplayed(string? variantID) => FindFirstDisplay(variantID) != null;

    /// <summary>Records the first display of a variant. Has no effect if it was recorded before.</summary>
    void SetLiveEventFirstDisplay(LiveEventEndDate liveEvent);
}

/// <summary>Saves the list as its own record, and as a field of the older game state.</summary>
internal sealed partial class LiveEventDataProvider() : BaseCloudSaveDataProvider<LiveEventData>(autoInitialize: true), ILiveEventDataProvider, IGameStateRecord
{
    private const string LogPrefix = "[LiveEventDataProvider]", OlderFieldName = "firstTimeDisplayTrackingData";

    [Injected] private partial SaveGameManager SaveGameManager { get; }

    public override string DataFieldName => Constants.LiveEventsFirstDisplayData;

    private List<FirstDisplayTracking> All => (_data ??= CreateEmptyData()).FirstDisplayTracking;

    public void Reset() => _data = CreateEmptyData();

    public DateTime? FindFirstDisplay(string? variantID) =>
        string.IsNullOrEmpty(variantID) ? null : All.Find(display => display.VariantID == variantID)?.FirstDisplayTime;

    public void SetLiveEventFirstDisplay(LiveEventEndDate liveEvent)
    {
        if (liveEvent.VariantID is not { Length: > 0 } variant)
        {
            Log.Warning($"{LogPrefix} Invalid variant ID");
            return;
        }
        if (FindFirstDisplay(variant) != null)
        {
            Log.Warning($"{LogPrefix} Variant {variant} already tracked");
            return;
        }
        All.Add(new(liveEvent.LiveEventType, variant, FirstDisplayTime: GameClock.UtcNow, liveEvent.EndDateTime));
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    public override object ConvertToCloudFirestore() => FirstDisplayForms.ToRecord(All);

    public override string SerializeToString() => FirstDisplayForms.ToText(All);

    public override void DeserializeFromString(string serializedData) => _data = new(FirstDisplayForms.FromText(serializedData));

    string IGameStateRecord.Serialize() => FirstDisplayForms.ToOlderText(All);

    /// <summary>Adds the entries that only the older save has. Called after this service's own record has been loaded.</summary>
    void IGameStateRecord.Deserialize(string text)
    {
        try
        {
            foreach (var display in FirstDisplayForms.FromText(text))
                if (FindFirstDisplay(display.VariantID) == null) All.Add(display);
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
        _data = new(FirstDisplayForms.FromRecord(saved));
        var skipped = (saved.FirstDisplayTracking?.Count ?? 0) - All.Count;
        var skippedNote = skipped > 0 ? $" ({skipped} skipped due to errors)" : "";
        Log.Info($"[LiveEventData] Successfully loaded {All.Count} tracking entries{skippedNote}");
        return ConversionResult.Success();
    }

    protected override LiveEventData CreateEmptyData() => new([]);
}
