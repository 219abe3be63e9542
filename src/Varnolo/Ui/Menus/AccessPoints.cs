using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Events;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>The button of an access point: opens its popup, another one while locked, or says that it needs the net.</summary>
public sealed partial class AccessPointButton : LockableTouchable
{
    [Injected] private partial IGatewayService GatewayService { get; }

    public event Action<PopupMenu>? APButtonAction;

    public required PopupMenu PopupMenu { get; init; }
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
        // One question at a time: a tap during it is dropped.
        if (RequiresInternetConnection && GatewayService.IsCheckingConnectivity) return;
        var isPossible = !RequiresInternetConnection || await GatewayService.IsOnlineAsync();
        APButtonAction?.Invoke(!isPossible ? PopupMenu.Offline : IsLocked ? LockedPopupMenu : PopupMenu);
    }
}

/// <summary>The access points one below the other at the left side of the map. Those whose popup nobody has built are left out.</summary>
public sealed partial class AccessPointsView : View, IView<AccessPointViewState>
{
    private readonly StageletServiceReceiver[] _accessPoints;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IAccessPointManager AccessPointManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }

    /// <param name="accessPoints">An <see cref="AccessPointBase"/> each, or an <see cref="AccessPointViewBase"/> for a live event.</param>
    public AccessPointsView(params StageletServiceReceiver[] accessPoints)
    {
        _accessPoints = accessPoints;
        Content = Grid.At("Access points", Grid.Margin, Grid.Top, 160, 0);
        // The column grows downward.
        Content.Pivot = new(.5f, 1);
        Content.Add(new VerticalGroup { Spacing = Grid.Gap });
        Content.Add(new WindowCorner(isRight: false));
        Content.Add(accessPoints.Select(static accessPoint => accessPoint.Node));
    }

    public AccessPointViewState ViewType => AccessPointViewState.Show;

    public override void Init()
    {
        base.Init();
        foreach (var accessPoint in _accessPoints)
        {
            // They are asked what they have to offer before they are seen for the first time.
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

    private void Refresh()
    {
        AccessPointManager.UpdateAccessPoints();
        foreach (var accessPoint in _accessPoints)
            if (accessPoint.Node.GetBelow<AccessPointButton>(onlyActive: false) is { } button && !UIService.HasView(button.PopupMenu)) accessPoint.Node.Active = false;
    }

    private void Open(PopupMenu popup)
    {
        LiveEventPopUpManager.UpdateCurrentLiveEventForEventType(popup);
        UIService.ShowPopup(popup);
    }
}
