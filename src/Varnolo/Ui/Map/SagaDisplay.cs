using Varnolo.Core.Services;
using Varnolo.Match.Session.Sagas;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Map;

/// <summary>The page of a saga. It raises an event when it has opened, and updates its nodes on request.</summary>
internal sealed partial class SagaDisplay(MapDisplay map) : StageletServiceReceiver, ISagaDisplay, Page.PageBeginListener
{
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    /// <summary>The saga that the page belongs to. The page of the main map doesn't need to set it.</summary>
    public Saga? Saga { get; init; }

    public void OnPageBeginStart(Page page) { }

    public void OnPageBeginFinish(Page page)
    {
        var isMainMap = Saga == null || Saga == SagaService.MainSaga;
        // The main map is the only one at present. Reports count the maps of all other sagas as streak events.
        if (!isMainMap) TrackingManager.LogStreakEventEnter("event_streak");
        SagaManagerEventSystem.RaiseSagaDisplayOpened();
    }

    public void UpdateNodes() => map.Refresh();
}
