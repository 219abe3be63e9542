using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Players.Sessions;

/// <summary>Reports how long players play on their first day, and which level they reach.</summary>
internal sealed partial class SessionTrackingService() : BaseService(autoInitialize: true)
{
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial ITrackingEventConfigProvider Thresholds { get; }
    [Injected] private partial ISessionDataProvider SessionDataProvider { get; }

    /// <summary>The current threshold for the first day: an index into the lists of playing times and levels.</summary>
    private int _d0Index;

    public void OnSessionComplete(SessionCompleteCallBackData data)
    {
        if (data.DaysPlayed != 0 || _d0Index >= Thresholds.D0Playtime.Count) return;
        // Skip the thresholds that the player has already exceeded, but not the last one.
        while (_d0Index < Thresholds.D0Playtime.Count - 1 && data.MinutesPlayedOnLastDay > Thresholds.D0Playtime[_d0Index]) _d0Index++;
        // So a time is only reported if it equals a threshold exactly or exceeds the last one.
        var minutes = Thresholds.D0Playtime[_d0Index];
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
