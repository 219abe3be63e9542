using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Where and how often a type of event is shown automatically.</summary>
internal sealed record SurfaceConditionsData
{
    public string LiveEventType { get; init; } = "";

    /// <summary>Names of <see cref="SurfacingTriggerType"/>.</summary>
    public List<string> SurfacingTriggers { get; init => field = value ?? []; } = [];

    /// <summary>If several types can be shown, the one with the lowest number is selected.</summary>
    public int Priority { get; init; }
    public int? CooldownMinutes { get; init; }

    // These limits are in the table but aren't used yet.
    public int? PurchaseLimit { get; init; }
    public int? ViewLimit { get; init; }

    /// <summary>Returns the type of event, or none if its name is unknown.</summary>
    public LiveEventType ConvertLiveEventType() => TableNames.Read<LiveEventType>(LiveEventType);
}

internal sealed class SurfaceConditionsConfigData
{
    [JsonProperty("surfaceConditions")] public List<SurfaceConditionsData> SurfaceConditions { get; init; } = [];
}

internal interface ISurfaceConditionsConfigProvider : IRemoteConfigDataProvider<SurfaceConditionsConfigData>
{
    IReadOnlyList<SurfaceConditionsData> GetSurfaceConditionsData();
}

internal sealed class SurfaceConditionsProvider : RemoteConfig<SurfaceConditionsProvider, SurfaceConditionsConfigData>, ISurfaceConditionsConfigProvider
{
    private SurfaceConditionsProvider() { }

    protected override string DataPath => "Data/SurfaceConditions";
    protected override string RemoteConfigPath => "surfaceConditions";

    public IReadOnlyList<SurfaceConditionsData> GetSurfaceConditionsData() => Data.SurfaceConditions;
}

internal interface ISurfaceConditionsService : IService
{
    /// <summary>Returns the types of event that can be shown now because of this trigger.</summary>
    List<LiveEventType> FindTypesToShow(SurfacingTriggerType trigger);

    /// <summary>Returns the most important of these events, or null if none of their types is in the table.</summary>
    LiveEventEndDate? FindMostImportant(IReadOnlyList<LiveEventEndDate> events);

    /// <summary>Whether the table lists this trigger for this type of event, even if its feature is switched off.</summary>
    bool HasTrigger(LiveEventType type, SurfacingTriggerType trigger);
}

/// <inheritdoc cref="ISurfaceConditionsService"/>
internal sealed partial class SurfaceConditionsService(TimeProvider? clock = null) : BaseService(autoInitialize: false), ISurfaceConditionsService
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISurfaceConditionsConfigProvider Table { get; }
    [Injected] private partial LiveEventKinds Kinds { get; }
    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    /// <summary>The rows of the table whose feature isn't switched off.</summary>
    private IEnumerable<SurfaceConditionsData> SwitchedOnRows => Table.GetSurfaceConditionsData().Where(IsSwitchedOn);

    public List<LiveEventType> FindTypesToShow(SurfacingTriggerType trigger) =>
        [.. SwitchedOnRows.Where(row => HasTrigger(row, trigger))
            .DistinctBy(static row => row.LiveEventType)
            .Where(IsOffCoolDown)
            .Select(static row => row.ConvertLiveEventType())];

    public LiveEventEndDate? FindMostImportant(IReadOnlyList<LiveEventEndDate> events)
    {
        // The most important type has the lowest number.
        foreach (var row in SwitchedOnRows.OrderBy(static row => row.Priority))
        {
            var type = row.ConvertLiveEventType();
            foreach (var liveEvent in events)
                if (liveEvent.LiveEventType == type) return liveEvent;
        }
        return null;
    }

    public bool HasTrigger(LiveEventType type, SurfacingTriggerType trigger)
    {
        var conditions = Table.GetSurfaceConditionsData().FirstOrDefault(row => row.ConvertLiveEventType() == type);
        return conditions != null && HasTrigger(conditions, trigger);
    }

    protected override Task OnInitialize() => Task.WhenAll(Table.Initialize(), Features.Initialize());

    private static bool HasTrigger(SurfaceConditionsData row, SurfacingTriggerType trigger) => row.SurfacingTriggers.Contains(trigger.ToString());

    private bool IsSwitchedOn(SurfaceConditionsData row)
    {
        var type = row.ConvertLiveEventType();
        if (type == LiveEventType.None) return false;
        var feature = Kinds.Find(type)?.Feature;
        return feature == null || Features.GetFeatureState(feature);
    }

    private bool IsOffCoolDown(SurfaceConditionsData row)
    {
        if (row.CooldownMinutes == null) return true;
        if (CoolDownTimers.FindLastDisplay(row.ConvertLiveEventType()) is not { } lastShown) return true;
        return (_clock.GetUtcNow().UtcDateTime - lastShown).TotalMinutes >= row.CooldownMinutes;
    }
}
