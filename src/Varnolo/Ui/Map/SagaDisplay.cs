using Varnolo.Core.Services;
using Varnolo.Match.Session.Sagas;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Map;

/// <summary>The page of a saga: announces that it has opened, and follows the progress when it is asked to.</summary>
public sealed class SagaDisplay(MapDisplay map) : StageletServiceReceiver, ISagaDisplay, Page.PageBeginListener
{
    private ISagaService _sagaService = null!;
    private ITrackingManager _trackingManager = null!;

    /// <summary>Whose page it is; null for the great map.</summary>
    public Saga? Saga { get; init; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _sagaService);
        dependencyResolver.Inject(out _trackingManager);
    }

    public void OnPageBeginStart(Page page) { }

    public void OnPageBeginFinish(Page page)
    {
        if (Saga != null && Saga != _sagaService.MainSaga) _trackingManager.LogStreakEventEnter("event_streak");
        SagaManagerEventSystem.TellSagaDisplayOpened();
    }

    public void UpdateNodes() => map.Refresh();
}
