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

    /// <summary>Where it depends on the moment what a tap shows, this says it.</summary>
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
        // One question at a time: a tap during it is dropped.
        if (RequiresInternetConnection && GatewayService.IsCheckingConnectivity) return;
        var isPossible = !RequiresInternetConnection || await GatewayService.IsOnlineAsync();
        var popup = !isPossible ? PopupMenu.Offline : IsLocked ? LockedPopupMenu : Popups == null ? PopupMenu : Popups().FirstOrDefault();
        if (popup != PopupMenu.None) APButtonAction?.Invoke(popup);
    }
}

/// <summary>
/// The access points one below the other: offers at the left side of the map, events at the right, below the settings.
/// Those whose popup nobody has built are left out.
/// </summary>
public sealed partial class AccessPointsView : View, IView<AccessPointViewState>
{
    private const float Width = 160, Settings = 96;

    private readonly StageletServiceReceiver[] _accessPoints;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IAccessPointManager AccessPointManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }

    /// <summary>Each is an <see cref="AccessPointBase"/>, or an <see cref="AccessPointViewBase"/> for an offer that is scheduled.</summary>
    public AccessPointsView(StageletServiceReceiver[] offers, StageletServiceReceiver[] events)
    {
        _accessPoints = [.. offers, .. events];
        Content = new Stagenode("Access points") { BuildColumns(offers, events) }.Fill();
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

    internal static Stagenode[] BuildColumns(StageletServiceReceiver[] offers, StageletServiceReceiver[] events) =>
        [BuildColumn("Offers", Grid.Margin, new(isRight: false), offers), BuildColumn("Events", 1080 - Grid.Margin - Width, new(isRight: true, below: Settings + Grid.Gap), events)];

    private static Stagenode BuildColumn(string name, float left, WindowCorner corner, StageletServiceReceiver[] accessPoints)
    {
        var column = Grid.At(name, left, Grid.Top, Width, 0);
        // It grows downward.
        column.Pivot = new(.5f, 1);
        column.Add(new VerticalGroup { Spacing = Grid.Gap });
        column.Add(corner);
        column.Add(accessPoints.Select(static accessPoint => accessPoint.Node));
        return column;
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
        AccessPointManager.OnAccessPointPressed?.Invoke(LiveEventPopUpManager.CurrentLiveEvent.LiveEventType);
        UIService.ShowPopup(popup);
    }
}
