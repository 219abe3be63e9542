using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Players.Sessions;

/// <summary>Reports milestones of the player's first day: how long they have played, and which level they have reached by then.</summary>
internal sealed partial class SessionTrackingService() : BaseService(autoInitialize: true)
{
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial ITrackingEventConfigProvider Thresholds { get; }
    [Injected] private partial ISessionDataProvider SessionDataProvider { get; }

    /// <summary>The index of the next milestone.</summary>
    private int _milestone;

    public void OnSessionComplete(SessionCompleteCallBackData data)
    {
        var isFirstDay = data.DaysPlayed == 0;
        var milestones = Thresholds.FirstDayMilestones;
        if (!isFirstDay || _milestone >= milestones.Count) return;
        // Skip the milestones that the player has already passed. Except for the last one, a
        // milestone is only reported if the minutes match exactly when a session ends.
        var lastMilestone = milestones.Count - 1;
        while (_milestone < lastMilestone && data.MinutesPlayedOnLastDay > milestones[_milestone].Minutes) _milestone++;
        var (minutes, level) = milestones[_milestone];
        if (data.MinutesPlayedOnLastDay < minutes) return;
        Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes));
        if (level is { } goal && data.LastLevel >= goal) Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes, goal));
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Tracking.Initialize(), Thresholds.Initialize(), SessionDataProvider.Initialize());
        SessionDataProvider.OnSessionComplete += OnSessionComplete;
    }
}
