namespace Varnolo.Ui.Match;

/// <summary>Second names for opening and closing the pause menu, which pauses the match while it is open, and for giving up.</summary>
internal static class PauseActions
{
    extension(Pause pause)
    {
        public void TogglePause() => pause.ToggleDropDownMenu();
        public void PauseGame() => pause.ShowDropDownMenu();
        public void ResumeGame() => pause.CloseDropDownMenu();

        /// <summary>Gives up the match without asking for confirmation.</summary>
        public void OnEventTapQuitGame() => pause.GiveUp();
    }
}
