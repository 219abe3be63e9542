using System.Collections;
using System.Net.NetworkInformation;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>A small icon in the corner of the menus while the player is offline. Hidden during matches, where it would be distracting.</summary>
public sealed partial class NoConnectionDisplay : StageletServiceReceiver
{
    private readonly Stagenode _icon = new Stagenode("Icon") { new Picture(MenuIcons.Offline) { Color = Typography.Soft } }.Fill();

    [Injected] private partial TimeService TimeService { get; }
    [Injected] private partial UIService UIService { get; }

    private bool _isOnline;

    public int CheckTimeSeconds { get; init; } = 5;

    private bool IsGameActive => UIService.CurrentMenu == GameMenu.Board;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        UIService.OnMenuChanged += HideInGame;
        Own(new Subscription(() => UIService.OnMenuChanged -= HideInGame));
    }

    protected override void Awake()
    {
        base.Awake();
        _icon.Active = false;
        Node.Add(_icon);
    }

    protected override void Start() => StartRoutine(CheckRepeatedly());

    private IEnumerator CheckRepeatedly()
    {
        while (true)
        {
            if (!IsGameActive) Check().LogFailure("[NoConnectionDisplay] Could not check the connection");
            yield return Wait.RealSeconds(CheckTimeSeconds);
        }
    }

    private async Task Check()
    {
        _isOnline = await TimeService.OnlinePlayMonitor.CheckReachable(recheck: !_isOnline);
        if (!IsDestroyed) _icon.Active = !_isOnline && !IsGameActive;
    }

    private void HideInGame(GameMenu menu)
    {
        if (menu == GameMenu.Board) _icon.Active = false;
    }
}

/// <summary>Shows hopping stones at the top of the screen while the game checks the connection, which can take seconds.</summary>
public sealed partial class ConnectivityCheckDisplay : StageletServiceReceiver
{
    /// <summary>How long a check runs before it becomes visible, in seconds. Most checks are shorter.</summary>
    private const float TimeUnseen = .5f;

    private readonly Stagenode _sign = new Stagenode("Sign") { new Picture(SlabArt.Slab(ColorScheme.Cream, 48, 8)), new WaitingStones() }.Fill();

    /// <summary>The last time at which no check was running.</summary>
    private double _lastIdleTime;

    [Injected] private partial IGatewayService GatewayService { get; }

    protected override void Awake()
    {
        base.Awake();
        _sign.Active = false;
        Node.Add(_sign);
    }

    protected override void Update()
    {
        if (!GatewayService.IsCheckingConnectivity) _lastIdleTime = Stage.Clock.RealTime;
        _sign.Active = Stage.Clock.RealTime - _lastIdleTime > TimeUnseen;
    }
}

/// <summary>Shows a notice when the network or the connection to the online services is lost or restored.</summary>
public sealed partial class ConnectivityDisplay : StageletServiceReceiver
{
    private const float TimeToShow = 2;

    [Injected] private partial TimeService TimeService { get; }

    private bool _hasNetwork = NetworkInterface.GetIsNetworkAvailable();

    /// <summary>Whether the last notice said that something is offline.</summary>
    private bool _saysOffline;

    private double _shownUntil;

    private bool IsShowing => Stage.Clock.RealTime < _shownUntil;

    public void OnReachabilityChanged(bool isReachable)
    {
        if (isReachable == _hasNetwork) return;
        _hasNetwork = isReachable;
        if (isReachable) Show(Phrases.OnlineNetworkBack, isOffline: false);
        else Show(Phrases.OnlineNoNetwork, isOffline: true);
    }

    /// <summary>
    /// Shows a notice when the online services come back or go down. If they come back, it replaces a visible offline notice. If they go
    /// down, it is only shown if no notice is visible and the network is up.
    /// </summary>
    public void OnAvailabilityChanged(bool isAvailable)
    {
        if (isAvailable && (!IsShowing || _saysOffline)) Show(Phrases.OnlineBack, isOffline: false);
        else if (!isAvailable && !IsShowing && _hasNetwork) Show(OnlineTrouble.Explain(Phrases.OnlineOffline), isOffline: true);
    }

    protected override void Start()
    {
        var mainThread = Stage.MainThread;
        TimeService.OnlinePlayMonitor.OnToggle += OnAvailabilityChanged;
        NetworkChange.NetworkAvailabilityChanged += OnNetworkChanged;
        Own(
            new Subscription(() => TimeService.OnlinePlayMonitor.OnToggle -= OnAvailabilityChanged),
            new Subscription(() => NetworkChange.NetworkAvailabilityChanged -= OnNetworkChanged));

        // Called on a system thread, which must not access the stage. The scene may be closed before the action runs.
        void OnNetworkChanged(object? sender, NetworkAvailabilityEventArgs change) => mainThread.Post(() =>
        {
            if (!IsDestroyed) OnReachabilityChanged(change.IsAvailable);
        });
    }

    private void Show(CombinedText text, bool isOffline)
    {
        _saysOffline = isOffline;
        _shownUntil = Stage.Clock.RealTime + TimeToShow;
        Notice.Show(Node, text, isOffline ? MenuIcons.Offline : MenuIcons.Online);
    }
}
