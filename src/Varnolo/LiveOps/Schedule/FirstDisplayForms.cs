using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Session;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.LiveOps.Schedule;

/// <summary>
/// Converts the first displays of events to and from the three forms in which they are saved: a local text, a text in the older game state, and a cloud record.
/// Entries without a variant are skipped.
/// </summary>
internal static class FirstDisplayForms
{
    /// <summary>An entry of the local text.</summary>
    internal sealed record LocalEntry(string? LiveEventType, string? VariantID, string? FirstDisplayTime, string? EndDateTime);

    /// <summary>An entry of the older game state, which has other field names.</summary>
    internal sealed record OlderEntry(
        [property: JsonProperty("liveEventType")] string? LiveEventType,
        [property: JsonProperty("variantID")] string? VariantID,
        [property: JsonProperty("firstDisplayTime")] string? FirstDisplayTime,
        [property: JsonProperty("eventEndDateTime")] string? EndDateTime);

    /// <summary>Either text. Only the list that belongs to it is set.</summary>
    internal sealed class SavedText
    {
        [JsonProperty("FirstDisplayTracking", NullValueHandling = NullValueHandling.Ignore)] public List<LocalEntry?>? Local { get; init; }
        [JsonProperty("liveEventFirstDisplayTrackingData", NullValueHandling = NullValueHandling.Ignore)] public List<OlderEntry?>? Older { get; init; }
    }

    public static string ToText(List<FirstDisplayTracking> displays) =>
        JsonConvert.SerializeObject(new SavedText { Local = displays.ConvertAll<LocalEntry?>(ToLocalEntry) });

    public static string ToOlderText(List<FirstDisplayTracking> displays) =>
        displays.Count == 0 ? "{}" : JsonConvert.SerializeObject(new SavedText { Older = displays.ConvertAll<OlderEntry?>(ToOlderEntry) });

    /// <summary>Reads the local text or the one in the older game state.</summary>
    public static List<FirstDisplayTracking> FromText(string text)
    {
        if (text.Length == 0) return [];
        var saved = JsonConvert.DeserializeObject<SavedText>(text);
        var entries = saved?.Local ?? saved?.Older?.ConvertAll(ConvertOlderEntry) ?? [];
        return
        [
            .. from entry in entries
               where !string.IsNullOrEmpty(entry?.VariantID)
               select new FirstDisplayTracking(
                   TableNames.Read<LiveEventType>(entry.LiveEventType),
                   entry.VariantID!,
                   SaveDateTimeUtils.ParseStringAsDateTime(entry.FirstDisplayTime),
                   SaveDateTimeUtils.ParseStringAsDateTime(entry.EndDateTime)),
        ];
    }

    public static FirestoreLiveEventData ToRecord(List<FirstDisplayTracking> displays) => new()
    {
        FirstDisplayTracking = displays.ConvertAll(static display => new FirestoreFirstDisplayTracking
        {
            LiveEventType = $"{display.LiveEventType}",
            VariantID = display.VariantID,
            FirstDisplayTime = Timestamp.From(display.FirstDisplayTime),
            EndDateTime = Timestamp.From(display.EndDateTime),
        }),
    };

    public static List<FirstDisplayTracking> FromRecord(FirestoreLiveEventData record) =>
    [
        .. from entry in record.FirstDisplayTracking ?? []
           where !string.IsNullOrEmpty(entry?.VariantID)
           select new FirstDisplayTracking(
               TableNames.Read<LiveEventType>(entry.LiveEventType),
               entry.VariantID!,
               entry.FirstDisplayTime.ToDateTime(),
               entry.EndDateTime.ToDateTime()),
    ];

    private static LocalEntry ToLocalEntry(FirstDisplayTracking display) => new(
        $"{display.LiveEventType}",
        display.VariantID,
        SaveDateTimeUtils.ToText(display.FirstDisplayTime),
        SaveDateTimeUtils.ToText(display.EndDateTime));

    private static LocalEntry? ConvertOlderEntry(OlderEntry? older) =>
        older == null ? null : new(older.LiveEventType, older.VariantID, older.FirstDisplayTime, older.EndDateTime);

    private static OlderEntry ToOlderEntry(FirstDisplayTracking display) => new(
        $"{display.LiveEventType}",
        display.VariantID,
        SaveDateTimeUtils.ToText(display.FirstDisplayTime),
        SaveDateTimeUtils.ToText(display.EndDateTime));
}
