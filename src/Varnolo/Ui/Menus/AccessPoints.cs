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

/// <summary>The button of an access point. It opens a popup, or another one while locked, or says that it needs a connection.</summary>
internal sealed partial class AccessPointButton : LockableTouchable
{
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial UIService UIService { get; }

    public event Action<PopupMenu>? APButtonAction;

    public required PopupMenu PopupMenu { get; init; }

    /// <summary>Returns what a tap shows, if that depends on the current state.</summary>
    public Func<IReadOnlyList<PopupMenu>>? Popups { get; init; }
    public PopupMenu LockedPopupMenu { get; init; }
    public bool RequiresInternetConnection { get; init; }
    public PopupMenu[] AssociatedViews { get; init; } = [];

    public bool AssociatePopupView(PopupMenu key) => AssociatedViews.Contains(key);

    public override void Activate(bool isActive)
    {
        if (!IsLocked) base.Activate(isActive);
    }

    public override async void Touch()
    {
        base.Touch();
        if (RequiresInternetConnection && !await UIService.CanGoOnline(GatewayService)) return;
        var popup = IsLocked ? LockedPopupMenu : Popups == null ? PopupMenu : Popups().FirstOrDefault();
        if (popup != PopupMenu.None) APButtonAction?.Invoke(popup);
    }
}

/// <summary>
/// The access points in one row above the road: offers on the left, events on the
/// right, beside the settings. Access points whose popup has no view are left out.
/// </summary>
internal sealed partial class AccessPointsView : View, IView<AccessPointViewState>
{
    /// <summary>The row has room for six of them and the settings.</summary>
    internal static readonly Vector2 Size = new(140, 186);

    private const float Spacing = 8, Settings = 96;

    private readonly StageletServiceReceiver[] _accessPoints;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IAccessPointManager AccessPointManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }

    /// <summary>Each is an <see cref="AccessPointBase"/>, or an <see cref="AccessPointViewBase"/> for a scheduled offer.</summary>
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
            // They must know what they have to offer before they are visible for the first time.
            accessPoint.RegisterServiceReceiver();
            if (accessPoint.Node.GetBelow<AccessPointButton>(onlyActive: false) is { } button) button.APButtonAction += Open;
            else Log.Info("no button found");
        }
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
        [BuildGroup("Offers", new(isRight: false), offers), BuildGroup("Events", new(isRight: true, occupiedWidth: Settings + Spacing), events)];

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
            if (accessPoint.Node.GetBelow<AccessPointButton>(onlyActive: false) is { } button && !UIService.HasView(button.PopupMenu))
                accessPoint.Node.Active = false;
    }

    private void Open(PopupMenu popup)
    {
        LiveEventPopUpManager.UpdateCurrentLiveEventForEventType(popup);
        AccessPointManager.OnAccessPointPressed?.Invoke(LiveEventPopUpManager.CurrentLiveEvent.LiveEventType);
        UIService.ShowPopup(popup);
    }
}
