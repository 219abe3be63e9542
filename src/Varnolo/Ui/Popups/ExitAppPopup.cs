/*
 * Offers to quit or to stay. Staying is the main button, and closing or dismissing the popup has
 * the same effect: all three go back through the UI service. The text depends on whether the save
 * is safe when the popup opens.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player to confirm before the game closes.</summary>
internal sealed partial class ExitAppPopup : View, IView<PopupMenu>
{
    private readonly Paragraph _text = new(Phrases.ExitText);

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IGameStateService Saves { get; }

    public ExitAppPopup()
    {
        OnDismiss = Close;
        Content = new PopupFrame(Phrases.ExitTitle)
        {
            Body = [_text],
            Second = new SideButton(Phrases.ButtonExit, () => Stage.Quit()),
            Main = new MainButton(Phrases.ExitStay, Close),
            Close = Close,
        };
    }

    public PopupMenu ViewType => PopupMenu.ExitAppPopup;

    protected override void EnableView()
    {
        // Read at each opening, because the state of the save can differ from the last time; the
        // text set at construction is only a start value.
        _text.Text = Saves.IsSafe ? Phrases.ExitText : Phrases.ExitUnsaved;
        base.EnableView();
    }

    private void Close() => UIService.GoBackPopup();
}
