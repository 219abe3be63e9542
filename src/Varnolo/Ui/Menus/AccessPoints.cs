using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Events;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>The button of an access point: opens its popup, another one while locked, or says that it needs the net.</summary>
public sealed class AccessPointButton : LockableTouchable
{
    private IGatewayService _gatewayService = null!;

    public event Action<PopupMenu>? APButtonAction;

    public required PopupMenu PopupMenu { get; init; }
    public PopupMenu LockedPopupMenu { get; init; }
    public bool RequiresInternetConnection { get; init; }
    public PopupMenu[] AssociatedViews { get; init; } = [];

    public bool AssociatePopupView(PopupMenu key) => AssociatedViews.Contains(key);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _gatewayService);

    public override void Activate(bool isActive)
    {
        if (!IsLocked) base.Activate(isActive);
    }

    public override async void Touch()
    {
        base.Touch();
        // One question at a time: a tap during it is dropped.
        if (RequiresInternetConnection && _gatewayService.IsCheckingConnectivity) return;
        var isPossible = !RequiresInternetConnection || await _gatewayService.IsOnlineAsync();
        APButtonAction?.Invoke(!isPossible ? PopupMenu.Offline : IsLocked ? LockedPopupMenu : PopupMenu);
    }
}

/// <summary>The access points one below the other at the left side of the map. Those whose popup nobody has built are left out.</summary>
public sealed class AccessPointsView : View, IView<AccessPointViewState>
{
    private readonly StageletServiceReceiver[] _accessPoints;
    private UIService _uiService = null!;
    private IAccessPointManager _accessPointManager = null!;
    private ILiveEventPopUpManager _liveEventPopUpManager = null!;

    /// <param name="accessPoints">An <see cref="AccessPointBase"/> each, or an <see cref="AccessPointViewBase"/> for a live event.</param>
    public AccessPointsView(params StageletServiceReceiver[] accessPoints)
    {
        _accessPoints = accessPoints;
        Content = Grid.At("Access points", Grid.Margin, Grid.Top, 160, 0);
        // The column grows downward.
        Content.Pivot = new(.5f, 1);
        Content.Add(new VerticalGroup { Spacing = Grid.Gap });
        Content.Add(accessPoints.Select(static accessPoint => accessPoint.Node));
    }

    public AccessPointViewState ViewType => AccessPointViewState.Show;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _accessPointManager);
        dependencyResolver.Inject(out _liveEventPopUpManager);
    }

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
        _accessPointManager.Setup([.. _accessPoints.OfType<AccessPointViewBase>()], [.. _accessPoints.OfType<AccessPointBase>()]);
        _uiService.OnPopupClosed += Refresh;
        Own(new Subscription(() => _uiService.OnPopupClosed -= Refresh));
    }

    protected override void EnableView()
    {
        Refresh();
        base.EnableView();
    }

    private void Refresh()
    {
        _accessPointManager.UpdateAccessPoints();
        foreach (var accessPoint in _accessPoints)
            if (accessPoint.Node.GetBelow<AccessPointButton>(onlyActive: false) is { } button && !_uiService.HasView(button.PopupMenu)) accessPoint.Node.Active = false;
    }

    private void Open(PopupMenu popup)
    {
        _liveEventPopUpManager.UpdateCurrentLiveEventForEventType(popup);
        _uiService.ShowPopup(popup);
    }
}
