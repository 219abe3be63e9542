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

/// <summary>Opens the menus for starting a duel, from anywhere in the game.</summary>
internal sealed partial class OnlineMenuDisplay : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IPreMatchService PreMatchService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial TermsAgreementDisplay Terms { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>Lets the player choose their boosts, and then searches for a match.</summary>
    public void OnTapMatch()
    {
        var display = new PreMatchDisplay(Phrases.DuelTitle, Level: 0, Opponent: null, Play: StartSearch);
        // The popup takes its contents from this service. Only the class lets other code set them, not its interface.
        ((PreMatchService)PreMatchService).ActiveDisplay = display;
        UIService.ShowPopup(PopupMenu.PreMatch);
    }

    /// <summary>Searches for a match immediately, with the previous boosts.</summary>
    public void OnTapMatch2() => LookForMatch();

    /// <summary>Searches again after no opponent was found, with the previous boosts.</summary>
    public void OnTapRetry() => LookForMatch();

    public void OnTapCancel()
    {
        CancelMatchFind();
        UIService.GoToMenu(GameMenu.Pvp);
    }

    /// <summary>Opens the matchmaking menu, which starts the search.</summary>
    public void LookForMatch() => Terms.Display(() => UIService.GoToMenu(GameMenu.PvPMatchMaking));

    public void CancelMatchFind() => PvPService.CancelFindMatch();

    public void ShowVsDisplay() => UIService.GoToMenu(GameMenu.PvPMatchFound);

    public void OnGameConnectFailed()
    {
        OnTapCancel();
        UIService.ShowPopup(PopupMenu.Offline);
    }

    /// <summary>
    /// Called when the player has chosen their boosts. Searches for a match if they have a life, because a duel costs one.
    /// </summary>
    private void StartSearch()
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
