/*
 * Opens the offline popup when ConnectionManager reports a failed connection. Start registers this
 * object as a listener and hands the matching removal to Own.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online.Identity;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Online;

/// <summary>Tells the player that an action needs a connection.</summary>
public sealed partial class UnableToConnectPopUpDisplay : StageletServiceReceiver, ConnectionManager.UnableToConnectListener
{
    [Injected] private partial UIService UIService { get; }

    public void OnUnableToConnect() => UIService.ShowPopup(PopupMenu.Offline);

    protected override void Start()
    {
        // If there is no manager yet, nothing is registered, and Start doesn't retry.
        if (ConnectionManager.Instance is not { } connection) return;
        connection.AddUnableToConnectListener(this);
        Own(new Subscription(() => connection.RemoveUnableToConnectListener(this)));
    }
}
