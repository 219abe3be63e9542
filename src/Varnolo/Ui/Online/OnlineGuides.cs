using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Session;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;

namespace Varnolo.Ui.Online;

/// <summary>Leads whoever wants a duel, from wherever he comes, to the menu that stands for each step.</summary>
public sealed partial class OnlineMenuDisplay : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IPreMatchService PreMatchService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial TermsAgreementDisplay Terms { get; }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => PreMatchService.LookForMatch = LookForMatch;

    /// <summary>Lets the player choose his boosts first.</summary>
    public void OnTapMatch()
    {
        TrackingManager.LogPvpFindMatch();
        PreMatchService.DisplayPvpPregameDisplay();
        UIService.ShowPopup(PopupMenu.PreMatch);
    }

    /// <summary>Looks at once, with the boosts of the last time.</summary>
    public void OnTapMatch2()
    {
        TrackingManager.LogPvpFindMatch();
        LookForMatch();
    }

    public void OnTapRetry() => OnTapMatch2();

    public void OnTapCancel()
    {
        CancelMatchFind();
        UIService.GoToMenu(GameMenu.Pvp);
    }

    /// <summary>The menu searches as soon as it stands.</summary>
    public void LookForMatch() => Terms.Display(() => UIService.GoToMenu(GameMenu.PvPMatchMaking));

    public void CancelMatchFind() => PvPService.CancelFindMatch();

    public void ShowVsDisplay() => UIService.GoToMenu(GameMenu.PvPMatchFound);

    public void OnGameConnectFailed()
    {
        OnTapCancel();
        UIService.ShowPopup(PopupMenu.Offline);
    }
}

/// <summary>Tells the player that what he wants needs a connection.</summary>
public sealed partial class UnableToConnectPopUpDisplay : StageletServiceReceiver, ConnectionManager.UnableToConnectListener
{
    [Injected] private partial UIService UIService { get; }

    public void OnUnableToConnect() => UIService.ShowPopup(PopupMenu.Offline);

    protected override void Start()
    {
        if (ConnectionManager.Instance is not { } connection) return;
        connection.AddUnableToConnectListener(this);
        Own(new Subscription(() => connection.RemoveUnableToConnectListener(this)));
    }
}
