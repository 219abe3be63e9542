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
        if (!isFirstDay || _milestone >= Thresholds.D0Playtime.Count) return;
        _milestone = FindMilestone(data.MinutesPlayedOnLastDay);
        var minutes = Thresholds.D0Playtime[_milestone];
        // Milestones that were already passed when the session ended aren't reported, except for the last one.
        var hasReachedMilestone = data.MinutesPlayedOnLastDay >= minutes;
        if (!hasReachedMilestone) return;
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

    /// <summary>Returns the first milestone that the player hasn't passed yet, or the last one if they have passed them all.</summary>
    private int FindMilestone(int minutesPlayed)
    {
        var playingTimes = Thresholds.D0Playtime;
        var milestone = _milestone;
        while (milestone < playingTimes.Count - 1 && minutesPlayed > playingTimes[milestone]) milestone++;
        return milestone;
    }
}
