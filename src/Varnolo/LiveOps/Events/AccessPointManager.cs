using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Events;

/// <summary>A button above the map that opens events of one type. It's visible while such an event is running.</summary>
public abstract class AccessPointViewBase : StageletServiceReceiver
{
    public abstract LiveEventType Type { get; }

    public virtual void Init() { }
    public abstract void Display(string variantID, DateTime endDateTime);

    /// <summary>Called when the player has just seen the event itself, to show them where to find it again.</summary>
    public virtual void FirstTimeDisplay(string variantID, DateTime endDateTime) => Display(variantID, endDateTime);

    public virtual void Hide() => Node.Active = false;
}

public interface IAccessPointManager : IService
{
    /// <summary>Called when the player taps the button of an event or offer.</summary>
    Action<LiveEventType>? OnAccessPointPressed { get; set; }

    /// <param name="accessPointViews">The buttons of events.</param>
    /// <param name="accessPoints">The buttons of offers.</param>
    void Setup(IReadOnlyList<AccessPointViewBase> accessPointViews, IReadOnlyList<AccessPointBase> accessPoints);
    void UpdateAccessPoints();
    void DisplayForFirstTime(LiveEventType type, string variantID, DateTime endTime);
}

/// <summary>Shows the buttons above the map whose event or offer is available, and hides the others.</summary>
internal sealed partial class AccessPointManager() : BaseService(autoInitialize: false), IAccessPointManager
{
    private IReadOnlyList<AccessPointViewBase> _accessPointViews = [];
    private IReadOnlyList<AccessPointBase> _accessPoints = [];

    [Injected] private partial ILiveOpsService LiveOpsService { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }

    public Action<LiveEventType>? OnAccessPointPressed { get; set; }

    public void Setup(IReadOnlyList<AccessPointViewBase> accessPointViews, IReadOnlyList<AccessPointBase> accessPoints)
    {
        _accessPointViews = accessPointViews;
        _accessPoints = accessPoints;
        foreach (var view in accessPointViews) view.Init();
    }

    public void UpdateAccessPoints()
    {
        foreach (var view in _accessPointViews)
        {
            var isRunning = LiveOpsService.GetVariantForLiveEventTypeNoCoolDown(view.Type, out var liveEvent);
            // The button for an event only appears once the event itself has been shown.
            if (isRunning && FirstDisplays.HasLiveEventEverDisplayed(liveEvent.VariantID)) view.Display(liveEvent.VariantID!, liveEvent.EndDateTime);
            else view.Hide();
        }
        foreach (var accessPoint in _accessPoints) accessPoint.TryShowAccessPoint();
    }

    public void DisplayForFirstTime(LiveEventType type, string variantID, DateTime endTime) =>
        _accessPointViews.FirstOrDefault(view => view.Type == type)?.FirstTimeDisplay(variantID, endTime);

    protected override Task OnInitialize() => Task.CompletedTask;
}
