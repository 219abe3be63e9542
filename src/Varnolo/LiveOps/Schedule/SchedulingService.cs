using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Determines from the schedule which events are running.</summary>
internal interface ISchedulingService : IService
{
    /// <summary>Returns the running events of these types. If a variant has several entries in the schedule, only the first counts.</summary>
    List<LiveEventEndDate> GetScheduledLiveEvents(IReadOnlyCollection<LiveEventType> events);
    List<LiveEventEndDate> GetScheduledLiveEventsForType(LiveEventType type) => GetScheduledLiveEvents([type]);

    /// <summary>Returns the variant's event, which includes its end date, or the default value if it isn't running.</summary>
    LiveEventEndDate GetLiveEventEndDateForVariant(string variantID);

    /// <summary>Returns those of the variants that can be shown automatically again, because they aren't cooling down.</summary>
    List<string> GetLiveEventsNotOnCoolDown(IReadOnlyCollection<string> variantIDs);
}

/// <inheritdoc cref="ISchedulingService"/>
internal sealed partial class SchedulingService() : BaseService(autoInitialize: false), ISchedulingService
{
    [Injected] private partial ISchedulingConfigProvider Schedule { get; }
    [Injected] private partial ISchedulingStrategySelector Selector { get; }

    public List<LiveEventEndDate> GetScheduledLiveEvents(IReadOnlyCollection<LiveEventType> events) =>
        Selector.GetAllScheduledLiveEvents(Schedule.GetSchedulingData()
            .Where(entry => events.Contains(entry.ConvertLiveEventType()))
            .DistinctBy(static entry => entry.VariantID));

    public LiveEventEndDate GetLiveEventEndDateForVariant(string variantID)
    {
        var entry = Schedule.GetSchedulingData().FirstOrDefault(entry => entry.VariantID == variantID);
        return entry == null ? default : Selector.GetScheduledLiveEventData(entry);
    }

    public List<string> GetLiveEventsNotOnCoolDown(IReadOnlyCollection<string> variantIDs) =>
        [.. Schedule.GetSchedulingData()
            .Where(entry => variantIDs.Contains(entry.VariantID) && Selector.IsLiveEventsNotOnCoolDown(entry))
            .Select(static entry => entry.VariantID)];

    protected override Task OnInitialize() => Schedule.Initialize();
}
