namespace Varnolo.Ui.Match;

/// <summary>Pauses and ends the match. Opening the pause menu pauses it.</summary>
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
