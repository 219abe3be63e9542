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

    /// <summary>The next milestone, as an index into the lists of playing times and levels.</summary>
    private int _d0Index;

    public void OnSessionComplete(SessionCompleteCallBackData data)
    {
        var playingTimes = Thresholds.D0Playtime;
        if (data.DaysPlayed != 0 || _d0Index >= playingTimes.Count) return;
        // Milestones that were passed during a session are skipped, except for the last one.
        while (_d0Index < playingTimes.Count - 1 && data.MinutesPlayedOnLastDay > playingTimes[_d0Index]) _d0Index++;
        var minutes = playingTimes[_d0Index];
        if (data.MinutesPlayedOnLastDay < minutes) return;
        Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes));
        // A remote table may define fewer levels than times, so there may be no level for this index.
        if (_d0Index >= Thresholds.D0LevelCompleted.Count) return;
        var level = Thresholds.D0LevelCompleted[_d0Index];
        if (data.LastLevel >= level) Tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes, level));
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Tracking.Initialize(), Thresholds.Initialize(), SessionDataProvider.Initialize());
        SessionDataProvider.OnSessionComplete += OnSessionComplete;
    }
}
