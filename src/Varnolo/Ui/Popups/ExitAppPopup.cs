using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks once more before the game closes.</summary>
public sealed partial class ExitAppPopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }

    public ExitAppPopup()
    {
        WayOut = Close;
        Content = new PopupFrame(Phrases.ExitTitle)
        {
            Body = [new Paragraph(Phrases.ExitText)],
            Second = new SideButton(Phrases.ButtonExit, () => Stage.Quit()),
            Main = new MainButton(Phrases.ExitStay, Close),
            Close = Close,
        };
    }

    public PopupMenu ViewType => PopupMenu.ExitAppPopup;

    private void Close() => UIService.GoBackPopup();
}
