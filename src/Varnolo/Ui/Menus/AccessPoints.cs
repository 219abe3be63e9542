using System.Numerics;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Events;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>A shortcut above the map that opens a popup, for example for an offer or event.</summary>
internal sealed partial class AccessPointButton : LockableTouchable
{
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial UIService UIService { get; }

    /// <summary>Raised when the player taps the shortcut, with the popup to open.</summary>
    public event Action<PopupMenu>? APButtonAction;

    /// <summary>The popup that the shortcut opens. If the game has no such popup, the shortcut is hidden.</summary>
    public required PopupMenu PopupMenu { get; init; }

    /// <summary>For an event with several popups: returns the one to open now instead of <see cref="PopupMenu"/>, or None.</summary>
    public Func<PopupMenu>? ChooseEventPopup { get; init; }

    /// <summary>The popup that opens while the shortcut is locked.</summary>
    public PopupMenu LockedPopupMenu { get; init; }
    public bool RequiresInternetConnection { get; init; }

    public override void Activate(bool isActive)
    {
        if (!IsLocked) base.Activate(isActive);
    }

    public override async void Touch()
    {
        base.Touch();
        if (RequiresInternetConnection && !await UIService.CanGoOnline(GatewayService)) return;
        var popup = ChoosePopup();
        if (popup != PopupMenu.None) APButtonAction?.Invoke(popup);
    }

    private PopupMenu ChoosePopup()
    {
        if (IsLocked) return LockedPopupMenu;
        return ChooseEventPopup?.Invoke() ?? PopupMenu;
    }
}

/// <summary>The row of access points, which are the shortcuts above the map: offers on the left, events on the right, next to the settings button.</summary>
internal sealed partial class AccessPointsView : View, IView<AccessPointViewState>
{
    /// <summary>The size of an access point. The row has room for six of them and the settings button.</summary>
    internal static readonly Vector2 Size = new(140, 186);

    private const float Spacing = 8, SettingsWidth = 96;

    /// <summary>A component for each shortcut, on the same node as its button.</summary>
    private readonly StageletServiceReceiver[] _accessPoints;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IAccessPointManager AccessPointManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }

    public AccessPointsView(StageletServiceReceiver[] offers, StageletServiceReceiver[] events)
    {
        _accessPoints = [.. offers, .. events];
        Content = new Stagenode("Access points") { BuildRow(offers, events) }.Fill();
    }

    public AccessPointViewState ViewType => AccessPointViewState.Show;

    public override void Init()
    {
        base.Init();
        foreach (var accessPoint in _accessPoints)
        {
            // Access points need their services to decide whether to appear, but hidden nodes don't receive them automatically.
            accessPoint.RegisterServiceReceiver();
            if (FindButton(accessPoint) is { } button) button.APButtonAction += Open;
            else Log.Info("no button found");
        }
        // The manager shows the first kind while an event of their type is scheduled. The second kind decide for themselves whether to appear.
        AccessPointManager.Setup([.. _accessPoints.OfType<AccessPointViewBase>()], [.. _accessPoints.OfType<AccessPointBase>()]);
        UIService.OnPopupClosed += Refresh;
        Own(new Subscription(() => UIService.OnPopupClosed -= Refresh));
    }

    protected override void EnableView()
    {
        Refresh();
        base.EnableView();
    }

    internal static Stagenode[] BuildRow(StageletServiceReceiver[] offers, StageletServiceReceiver[] events) =>
        [BuildGroup("Offers", new(isRight: false), offers), BuildGroup("Events", new(isRight: true, occupiedWidth: SettingsWidth + Spacing), events)];

    private static Stagenode BuildGroup(string name, WindowCorner corner, StageletServiceReceiver[] accessPoints)
    {
        var group = new Stagenode(name) { new HorizontalGroup { Spacing = Spacing }, corner };
        group.Add(accessPoints.Select(static accessPoint => accessPoint.Node));
        return group;
    }

    private void Refresh()
    {
        AccessPointManager.UpdateAccessPoints();
        foreach (var accessPoint in _accessPoints)
        {
            var opensNothing = FindButton(accessPoint) is { } button && !UIService.HasView(button.PopupMenu);
            if (opensNothing) accessPoint.Node.Active = false;
        }
    }

    private static AccessPointButton? FindButton(StageletServiceReceiver accessPoint) => accessPoint.Node.GetBelow<AccessPointButton>(onlyActive: false);

    private void Open(PopupMenu popup)
    {
        // Make the popup's event the current one. The popup reads it when it appears.
        LiveEventPopUpManager.SelectEvent(popup);
        AccessPointManager.OnAccessPointPressed?.Invoke(LiveEventPopUpManager.CurrentLiveEvent.LiveEventType);
        UIService.ShowPopup(popup);
    }
}
