using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Save;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Stores on this machine when each variant of an event was last shown.</summary>
public interface ICoolDownTimerProvider : IService
{
    /// <summary>Returns when this variant was last shown, or null if it never was.</summary>
    DateTime? FindLastDisplay(string variantID);

    /// <summary>Returns when this type was last shown. If several of its variants have been shown, only the one recorded first counts.</summary>
    DateTime? FindLastDisplay(LiveEventType type);

    /// <summary>Records that the variant has just been shown.</summary>
    void UpdateCoolDown(LiveEventType liveEventType, string liveEventVariantID);

    void ResetCoolDown(LiveEventType liveEventType, string liveEventVariantID);
}

/// <inheritdoc cref="ICoolDownTimerProvider"/>
internal sealed class CoolDownTimerProvider(TimeProvider? clock = null) : BaseService(autoInitialize: false), ICoolDownTimerProvider
{
    /// <summary>When a variant of a live event was last shown, as stored on this machine.</summary>
    private sealed record LastDisplay(
        [property: JsonProperty("liveEventType")] string LiveEventType, [property: JsonProperty("liveEventVariantID")] string VariantID,
        [property: JsonProperty("lastViewedTime")] string Time);

    private sealed record Displays([property: JsonProperty("liveEventsCoolDownCollectionData")] List<LastDisplay>? All);

    private const string Key = "LIVE_EVENTS_COOLDOWN_SETTINGS";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    /// <summary>The stored text and its content, so that the text is only parsed again after it has changed.</summary>
    private (string Text, List<LastDisplay> Displays) _cache = ("", []);

    public DateTime? FindLastDisplay(string variantID) => GetTime(Read().Find(display => display.VariantID == variantID));

    public DateTime? FindLastDisplay(LiveEventType type) =>
        GetTime(Read().Find(display => TableNames.Read<LiveEventType>(display.LiveEventType) == type));

    public void UpdateCoolDown(LiveEventType liveEventType, string liveEventVariantID)
    {
        var displays = Read();
        var time = SaveDateTimeUtils.ToText(_clock.GetUtcNow().UtcDateTime);
        var index = displays.FindIndex(display => display.VariantID == liveEventVariantID);
        if (index < 0) displays.Add(new($"{liveEventType}", liveEventVariantID, time));
        else displays[index] = displays[index] with { Time = time };
        Write(displays);
    }

    public void ResetCoolDown(LiveEventType liveEventType, string liveEventVariantID)
    {
        var displays = Read();
        var index = displays.FindIndex(display => display.VariantID == liveEventVariantID);
        if (index < 0) return;
        displays.RemoveAt(index);
        Write(displays);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>
    /// Returns the time of the display. Ignores a time in the future: the clock was ahead when it was recorded, and the variant would be blocked until then.
    /// </summary>
    private DateTime? GetTime(LastDisplay? display)
    {
        if (display == null) return null;
        var time = SaveDateTimeUtils.ParseStringAsDateTime(display.Time);
        return time <= _clock.GetUtcNow().UtcDateTime ? time : null;
    }

    private List<LastDisplay> Read()
    {
        var text = Stage.Current.Prefs.GetString(Key);
        if (text == _cache.Text) return _cache.Displays;
        try
        {
            _cache = (text, JsonConvert.DeserializeObject<Displays>(text)?.All?.FindAll(static display => display != null) ?? []);
        }
        catch (JsonException exception)
        {
            Log.Error($"[CoolDownTimerProvider] Could not read the cool-downs; resetting them: {exception.Message}");
            _cache = (text, []);
        }
        return _cache.Displays;
    }

    private void Write(List<LastDisplay> displays)
    {
        _cache = (JsonConvert.SerializeObject(new Displays(displays)), displays);
        Stage.Current.Prefs.Set(Key, _cache.Text);
        Stage.Current.Prefs.Save();
    }
}
