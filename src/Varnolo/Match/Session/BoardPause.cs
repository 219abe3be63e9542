using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>Pauses a level while the player is looking at the pause panel or a popup, and hides the board behind popups that need its space.</summary>
internal sealed class BoardPause(BoardGameService boardGame)
{
    private static readonly PopupMenu[] CoveringPopups = [PopupMenu.KeepPlaying, PopupMenu.BoosterPurchasePopup, PopupMenu.SettingsPopup, PopupMenu.Language];

    private PopupMenu _openPopup;

    /// <summary>Whether the player has opened the pause panel over the board.</summary>
    public bool IsPanelOpen
    {
        get;
        set
        {
            field = value;
            PauseOrResumeLevel();
        }
    }

    /// <summary>Whether the player is looking at the pause panel, or at any popup except the offer to continue a lost round.</summary>
    public bool IsPlayerAway => IsPanelOpen || _openPopup is not (PopupMenu.None or PopupMenu.KeepPlaying);

    public void Follow(UIService ui)
    {
        ui.OnPopupShown += popup => HandlePopupShown(popup, ui);
        ui.OnPopupClosed += HandlePopupClosed;
        ui.OnMenuChanged += ForgetEarlierPopup;
    }

    /// <summary>
    /// Hides the board behind certain popups as soon as all movement on it has ended, unless the popup has been closed by then.
    /// </summary>
    private async void HandlePopupShown(PopupMenu popup, UIService ui)
    {
        _openPopup = popup;
        PauseOrResumeLevel();
        if (!boardGame.IsMatchOnScreen || !CoveringPopups.Contains(popup)) return;
        while (boardGame.VarnoloCoreService?.AreListenersBusy() == true) await Task.Yield();
        if (ui.CurrentPopup == popup && boardGame.IsMatchOnScreen) boardGame.HideBoard();
    }

    private void HandlePopupClosed()
    {
        _openPopup = PopupMenu.None;
        PauseOrResumeLevel();
        if (!boardGame.IsMatchOnScreen) return;
        Log.Info("[BoardGameService] an in game popup was closed, showing the board again.");
        boardGame.ShowBoard();
    }

    /// <summary>Forgets the popup that led to the match, which is still closing when the board appears.</summary>
    private void ForgetEarlierPopup(GameMenu menu)
    {
        if (menu == GameMenu.Board) _openPopup = PopupMenu.None;
    }

    /// <summary>Pauses the level while something covers the board. Only applies to matches against bots, because people on other machines can't wait.</summary>
    private void PauseOrResumeLevel()
    {
        if (boardGame.VarnoloCoreService is not { LastGameMatchData.MatchParameters.IsLevel: true } match) return;
        match.IsPaused = IsPanelOpen || _openPopup != PopupMenu.None;
    }
}
