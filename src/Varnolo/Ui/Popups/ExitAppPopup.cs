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
        Content = new PopupFrame("LEAVING?")
        {
            Body = [new Paragraph("Everything is saved. See you soon!")],
            Second = new SideButton("EXIT", () => Stage.Quit()),
            Main = new MainButton("KEEP PLAYING", Close),
            Close = Close,
        };
    }

    public PopupMenu ViewType => PopupMenu.ExitAppPopup;

    private void Close() => UIService.GoBackPopup();
}
