/*
 * Shows a headline and a text with a single button. Each time it opens, it remembers the current
 * menu. Closing goes back first and then, if LeadsTo is set, to the menu that it returns for the
 * remembered one.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Tells the player something in a line or two.</summary>
public sealed class NoticePopup : View, IView<PopupMenu>
{
    private UIService _uiService = null!;
    private GameMenu _menu;

    public NoticePopup(PopupMenu viewType, string headline, string text, Sprite? hero = null)
    {
        (ViewType, WayOut) = (viewType, ClosePopup);
        Content = new PopupFrame(headline) { Hero = hero, Body = [new Paragraph(text)], Main = new MainButton("OK", ClosePopup) };
    }

    public PopupMenu ViewType { get; }

    /// <summary>The menu that follows, told the one over which the notice appeared.</summary>
    public Func<GameMenu, GameMenu>? LeadsTo { get; init; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _uiService);

    protected override void EnableView()
    {
        base.EnableView();
        // Kept for ClosePopup, so that LeadsTo gets the menu from the time of opening.
        _menu = _uiService.CurrentMenu;
    }

    private void ClosePopup()
    {
        _uiService.GoBackPopup();
        // Without LeadsTo, closing only goes back.
        if (LeadsTo != null) _uiService.GoToMenu(LeadsTo(_menu));
    }
}
