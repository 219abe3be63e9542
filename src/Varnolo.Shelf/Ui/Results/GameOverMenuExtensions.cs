/*
 * Forwards SetHUD to the menu's HideBars, without conditions or state.
 */
namespace Varnolo.Ui.Results;

internal static class GameOverMenuExtensions
{
    extension(GameOverMenu menu)
    {
        public void SetHUD() => menu.HideBars();
    }
}
