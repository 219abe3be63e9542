using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Determines from the schedule which events are running.</summary>
internal interface ISchedulingService : IService
{
    /// <summary>Returns the running events of these types. If a variant has several entries in the schedule, only the first counts.</summary>
    List<LiveEventEndDate> GetScheduledLiveEvents(IReadOnlyCollection<LiveEventType> events);

    /// <summary>Returns when the variant's current run ends. The default value if it has no end or isn't running.</summary>
    DateTime GetEnd(string variantID);

    /// <summary>Whether the variant was shown so recently that it can't be shown automatically again.</summary>
    bool IsOnCoolDown(string variantID);
}

/// <inheritdoc cref="ISchedulingService"/>
internal sealed partial class SchedulingService() : BaseService(autoInitialize: false), ISchedulingService
{
    [Injected] private partial ISchedulingConfigProvider Schedule { get; }
    [Injected] private partial ISchedulingStrategySelector Selector { get; }

    public List<LiveEventEndDate> GetScheduledLiveEvents(IReadOnlyCollection<LiveEventType> events) =>
        [.. Schedule.GetSchedulingData()
            .Where(entry => events.Contains(entry.ConvertLiveEventType()))
            .DistinctBy(static entry => entry.VariantID)
            .Select(Selector.FindEvent)
            .OfType<LiveEventEndDate>()];

    public DateTime GetEnd(string variantID)
    {
        var entry = Schedule.GetSchedulingData().FirstOrDefault(entry => entry.VariantID == variantID);
        if (entry == null) return default;
        return Selector.FindEvent(entry)?.EndDateTime ?? default;
    }

    public bool IsOnCoolDown(string variantID) => Schedule.GetSchedulingData().Where(entry => entry.VariantID == variantID).All(Selector.IsOnCoolDown);

    protected override Task OnInitialize() => Schedule.Initialize();
}
