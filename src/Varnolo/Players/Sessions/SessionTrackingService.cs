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

    /// <summary>The position of the next milestone in the lists of playing times and levels.</summary>
    private int _milestone;

    public void OnSessionComplete(SessionCompleteCallBackData data)
    {
        var isFirstDay = data.DaysPlayed == 0;
        var playingTimes = Thresholds.D0Playtime;
        if (!isFirstDay || _milestone >= playingTimes.Count) return;
        // Skip the milestones that the player has already passed. Only the last one is also reported later.
        var lastMilestone = playingTimes.Count - 1;
        while (_milestone < lastMilestone && data.MinutesPlayedOnLastDay > playingTimes[_milestone]) _milestone++;
        var minutes = playingTimes[_milestone];
        if (data.MinutesPlayedOnLastDay < minutes) return;
        Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes));
        // A remote table may define fewer levels than times.
        var hasLevel = _milestone < Thresholds.D0LevelCompleted.Count;
        if (!hasLevel) return;
        var level = Thresholds.D0LevelCompleted[_milestone];
        if (data.LastLevel >= level) Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes, level));
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Tracking.Initialize(), Thresholds.Initialize(), SessionDataProvider.Initialize());
        SessionDataProvider.OnSessionComplete += OnSessionComplete;
    }
}
