using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Events;

/// <summary>Tells testers which entries in the schedule are running, and why the others aren't.</summary>
internal static class ScheduleReports
{
    extension(ISchedulingStrategySelector selector)
    {
        /// <summary>Returns the events that are running now.</summary>
        public List<LiveEventEndDate> GetAllScheduledLiveEvents(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
            [.. scheduledData.Select(selector.FindEvent).OfType<LiveEventEndDate>()];

        /// <summary>Returns the entries that aren't running, each with the rule that prevents it.</summary>
        public List<LiveEventDebugData> GetNonScheduledDebugData(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
        [
            .. from entry in scheduledData
               let blockingRule = selector.FindBlockingRule(entry)
               where blockingRule != null
               select new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, $"Failed schedule due to: {blockingRule}"),
        ];

        public List<LiveEventDebugData> GetLiveEventsOnCoolDown(IEnumerable<LiveEventsSchedulingData> scheduledData) =>
            [.. scheduledData.Where(selector.IsOnCoolDown)
                .Select(static entry => new LiveEventDebugData(entry.ConvertLiveEventType(), entry.VariantID, "On cooldown"))];
    }
}
