/*
 * Turns connectivity changes from TimeService into tracking events, starting once its dependencies
 * are initialised and stopping through the subscription handed to Own.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.Players.Sessions;

/// <summary>Reports when the game goes offline or online, and which part of the game the player was in.</summary>
internal sealed partial class OfflineTrackingService() : BaseService(autoInitialize: true)
{
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial TimeService TimeService { get; }
    [Injected] private partial UIService UIService { get; }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Tracking.Initialize(), TimeService.Initialize());
        TimeService.OnConnectivityToggle += OnConnectivityToggle;
        Own(new Subscription(() => TimeService.OnConnectivityToggle -= OnConnectivityToggle));
    }

    /// <summary>
    /// The event takes the offline state, so the flag is inverted: a lost connection arrives as
    /// false and is passed as true. The menu is read when the lambda runs.
    /// </summary>
    private void OnConnectivityToggle(bool isConnected) => Tracking.Track(() => new OfflineTriggerEvent(!isConnected, UIService.CurrentMenu.ToString()));
}
