namespace Varnolo.Ui.Toolkit.Pages;

internal static class PopupDisplayExtensions
{
    extension(PopupDisplay popup)
    {
        /// <summary>Closes the popup. For its button that leaves the game.</summary>
        public void OnQuitGame() => popup.Close();
    }
}
