using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Players.Sessions;

/// <summary>Reports how long a player plays on the first day, and how far that takes him.</summary>
public sealed class SessionTrackingService() : BaseService(autoInitialize: true)
{
    private VarnoloTrackingServiceManager _tracking = null!;
    private ITrackingEventConfigProvider _thresholds = null!;
    private ISessionDataProvider _sessionDataProvider = null!;
    private int _d0Index;

    public void OnSessionComplete(SessionCompleteCallBackData data)
    {
        if (data.DaysPlayed != 0 || _d0Index >= _thresholds.D0Playtime.Count) return;
        while (_d0Index < _thresholds.D0Playtime.Count - 1 && data.MinutesPlayedOnLastDay > _thresholds.D0Playtime[_d0Index]) _d0Index++;
        var minutes = _thresholds.D0Playtime[_d0Index];
        if (data.MinutesPlayedOnLastDay < minutes) return;
        _tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes));
        if (_thresholds.D0LevelCompleted.ElementAtOrDefault(_d0Index) is var level && data.LastLevel >= level)
            _tracking.Track(() => new DayZeroEvent(data.DaysPlayed, minutes, level));
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _tracking);
        dependencyResolver.Inject(out _thresholds);
        dependencyResolver.Inject(out _sessionDataProvider);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_tracking.Initialize(), _thresholds.Initialize(), _sessionDataProvider.Initialize());
        _sessionDataProvider.OnSessionComplete += OnSessionComplete;
    }
}
