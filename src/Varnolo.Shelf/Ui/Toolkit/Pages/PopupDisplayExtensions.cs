namespace Varnolo.Ui.Toolkit.Pages;

internal static class PopupDisplayExtensions
{
    extension(PopupDisplay popup)
    {
        /// <summary>Only closes the popup, and doesn't end the game. Popups can use this for a button.</summary>
        public void OnQuitGame() => popup.Close();
    }
}
