namespace Varnolo.LiveOps.Schedule;

/// <summary>
/// Lets an event run again once enough time has passed since it was last shown. The run that this rule returns is the waiting time, which is already over.
/// </summary>
internal sealed class CoolDownMethod(ICoolDownTimerProvider displays) : IScheduleStrategyMethod
{
    public ScheduledRun? FindRun(LiveEventsSchedulingData entry, DateTime time)
    {
        if (entry.CoolDownMinutes is not { } minutes || minutes < 1) return ScheduledRun.Unlimited;
        if (displays.FindLastDisplay(entry.VariantID) is not { } lastShown) return ScheduledRun.Unlimited;
        var isStillWaiting = (time - lastShown).TotalMinutes <= minutes;
        return isStillWaiting ? null : new ScheduledRun(lastShown, lastShown.AddMinutes(minutes));
    }
}
