using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks once more before the game closes.</summary>
public sealed class ExitAppPopup : View, IView<PopupMenu>
{
    private UIService _uiService = null!;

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

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _uiService);

    private void Close() => _uiService.GoBackPopup();
}
