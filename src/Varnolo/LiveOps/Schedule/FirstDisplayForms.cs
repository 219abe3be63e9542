using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Session;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.LiveOps.Schedule;

/// <summary>
/// Converts the first displays of events to and from their stored forms: the local text, the text in the older game state and the cloud record. Entries without
/// a variant are skipped.
/// </summary>
internal static class FirstDisplayForms
{
    internal sealed record Display(string? LiveEventType, string? VariantID, string? FirstDisplayTime, string? EndDateTime);

    /// <summary>The same as <see cref="Display"/>, but with the field names of the older game state.</summary>
    internal sealed record OlderDisplay(
        [property: JsonProperty("liveEventType")] string? LiveEventType,
        [property: JsonProperty("variantID")] string? VariantID,
        [property: JsonProperty("firstDisplayTime")] string? FirstDisplayTime,
        [property: JsonProperty("eventEndDateTime")] string? EndDateTime);

    /// <summary>The content of both texts. The local text only contains the first list, the older game state only the second one.</summary>
    internal sealed class Displays
    {
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<Display?>? FirstDisplayTracking { get; init; }
        [JsonProperty("liveEventFirstDisplayTrackingData", NullValueHandling = NullValueHandling.Ignore)] public List<OlderDisplay?>? Older { get; init; }
    }

    public static string ToText(List<FirstDisplayTracking> displays) =>
        JsonConvert.SerializeObject(new Displays { FirstDisplayTracking = displays.ConvertAll<Display?>(ToDisplay) });

    public static string ToOlderText(List<FirstDisplayTracking> displays) =>
        displays.Count == 0 ? "{}" : JsonConvert.SerializeObject(new Displays { Older = displays.ConvertAll<OlderDisplay?>(ToOlderDisplay) });

    /// <summary>Reads either text.</summary>
    public static List<FirstDisplayTracking> FromText(string text)
    {
        if (text.Length == 0) return [];
        var stored = JsonConvert.DeserializeObject<Displays>(text);
        var displays = stored?.FirstDisplayTracking ?? stored?.Older?.ConvertAll(ToDisplay) ?? [];
        return
        [
            .. from display in displays
               where !string.IsNullOrEmpty(display?.VariantID)
               select new FirstDisplayTracking(
                   TableNames.Read<LiveEventType>(display.LiveEventType),
                   display.VariantID!,
                   SaveDateTimeUtils.ParseStringAsDateTime(display.FirstDisplayTime),
                   SaveDateTimeUtils.ParseStringAsDateTime(display.EndDateTime)),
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
        .. from display in record.FirstDisplayTracking ?? []
           where !string.IsNullOrEmpty(display?.VariantID)
           select new FirstDisplayTracking(
               TableNames.Read<LiveEventType>(display.LiveEventType),
               display.VariantID!,
               display.FirstDisplayTime.ToDateTime(),
               display.EndDateTime.ToDateTime()),
    ];

    private static Display ToDisplay(FirstDisplayTracking display) => new(
        $"{display.LiveEventType}",
        display.VariantID,
        SaveDateTimeUtils.ToText(display.FirstDisplayTime),
        SaveDateTimeUtils.ToText(display.EndDateTime));

    private static Display? ToDisplay(OlderDisplay? older) =>
        older == null ? null : new(older.LiveEventType, older.VariantID, older.FirstDisplayTime, older.EndDateTime);

    private static OlderDisplay ToOlderDisplay(FirstDisplayTracking display) => new(
        $"{display.LiveEventType}",
        display.VariantID,
        SaveDateTimeUtils.ToText(display.FirstDisplayTime),
        SaveDateTimeUtils.ToText(display.EndDateTime));
}
