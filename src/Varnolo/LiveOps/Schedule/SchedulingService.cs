using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Determines from the schedule which events are running.</summary>
internal interface ISchedulingService : IService
{
    /// <summary>The running variants of these types. If a variant has several entries, only the first counts.</summary>
    List<LiveEventEndDate> GetScheduledLiveEvents(IReadOnlyCollection<LiveEventType> events);
    List<LiveEventEndDate> GetScheduledLiveEventsForType(LiveEventType type) => GetScheduledLiveEvents([type]);

    /// <summary>Returns the variant's current run, or the default value if it isn't running.</summary>
    LiveEventEndDate GetLiveEventEndDateForVariant(string variantID);

    /// <summary>Returns the variants that can be shown automatically again.</summary>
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

    public LiveEventEndDate GetLiveEventEndDateForVariant(string variantID) =>
        Schedule.GetSchedulingData().FirstOrDefault(entry => entry.VariantID == variantID) is { } entry ? Selector.GetScheduledLiveEventData(entry) : default;

    public List<string> GetLiveEventsNotOnCoolDown(IReadOnlyCollection<string> variantIDs) =>
        [.. Schedule.GetSchedulingData()
            .Where(entry => variantIDs.Contains(entry.VariantID) && Selector.IsLiveEventsNotOnCoolDown(entry))
            .Select(static entry => entry.VariantID)];

    protected override Task OnInitialize() => Schedule.Initialize();
}
