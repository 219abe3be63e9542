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

    /// <param name="accessPointViews">The buttons that this service shows while an event of their type is scheduled.</param>
    /// <param name="accessPoints">The buttons that decide for themselves when to appear.</param>
    void Setup(IReadOnlyList<AccessPointViewBase> accessPointViews, IReadOnlyList<AccessPointBase> accessPoints);
    void UpdateAccessPoints();
    void DisplayForFirstTime(LiveEventType type, string variantID, DateTime endTime);
}

/// <summary>Shows the buttons above the map whose event or offer is available, and hides the others.</summary>
internal sealed partial class AccessPointManager() : BaseService(autoInitialize: false), IAccessPointManager
{
    /// <summary>This service decides when each of these is visible.</summary>
    private IReadOnlyList<AccessPointViewBase> _eventButtons = [];

    /// <summary>Each of these decides for itself when it's visible.</summary>
    private IReadOnlyList<AccessPointBase> _offerButtons = [];

    [Injected] private partial ILiveOpsService LiveOpsService { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }

    public Action<LiveEventType>? OnAccessPointPressed { get; set; }

    public void Setup(IReadOnlyList<AccessPointViewBase> accessPointViews, IReadOnlyList<AccessPointBase> accessPoints)
    {
        _eventButtons = accessPointViews;
        _offerButtons = accessPoints;
        foreach (var button in _eventButtons) button.Init();
    }

    public void UpdateAccessPoints()
    {
        foreach (var button in _eventButtons) Update(button);
        foreach (var button in _offerButtons) button.TryShowAccessPoint();
    }

    public void DisplayForFirstTime(LiveEventType type, string variantID, DateTime endTime) =>
        _eventButtons.FirstOrDefault(button => button.Type == type)?.FirstTimeDisplay(variantID, endTime);

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Shows the button if its event is running and the player has already seen the event itself.</summary>
    private void Update(AccessPointViewBase button)
    {
        if (LiveOpsService.FindRunningEvent(button.Type) is { } liveEvent && FirstDisplays.HasLiveEventEverDisplayed(liveEvent.VariantID))
            button.Display(liveEvent.VariantID!, liveEvent.EndDateTime);
        else
            button.Hide();
    }
}
