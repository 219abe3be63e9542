using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;

namespace Varnolo.Ui.Online;

/// <summary>Leads whoever wants a duel, from wherever he comes, to the menu that stands for each step. He may choose his boosts first.</summary>
internal sealed partial class OnlineMenuDisplay : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IPreMatchService PreMatchService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial TermsAgreementDisplay Terms { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>Lets the player choose his boosts first.</summary>
    public void OnTapMatch()
    {
        ((PreMatchService)PreMatchService).ActiveDisplay = new(Phrases.DuelTitle, 0, null, Leave);
        UIService.ShowPopup(PopupMenu.PreMatch);
    }

    /// <summary>Looks at once, with the boosts of the last time.</summary>
    public void OnTapMatch2() => LookForMatch();

    public void OnTapRetry() => OnTapMatch2();

    public void OnTapCancel()
    {
        CancelMatchFind();
        UIService.GoToMenu(GameMenu.Pvp);
    }

    /// <summary>The menu searches as soon as it stands, and reports it.</summary>
    public void LookForMatch() => Terms.Display(() => UIService.GoToMenu(GameMenu.PvPMatchMaking));

    public void CancelMatchFind() => PvPService.CancelFindMatch();

    public void ShowVsDisplay() => UIService.GoToMenu(GameMenu.PvPMatchFound);

    public void OnGameConnectFailed()
    {
        OnTapCancel();
        UIService.ShowPopup(PopupMenu.Offline);
    }

    /// <summary>He has his boosts, and a duel costs a life.</summary>
    private void Leave()
    {
        if (!Lives.HasLives && !Lives.IsInfinite)
        {
            TrackingManager.LogOutOfLives();
            UIService.ShowPopup(PopupMenu.OutOfLives);
            return;
        }
        SaveGame.ScheduleSave();
        PreMatchService.ClosePopups();
        LookForMatch();
    }
}
