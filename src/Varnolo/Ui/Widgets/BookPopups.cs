using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Widgets;

/// <summary>Lays popups that are no places of the game into a book of their own.</summary>
public static class BookPopups
{
    /// <summary>Also of the bars around a menu.</summary>
    private const int InFront = 3;

    /// <summary>The popup over its backdrop, on which a tap closes it.</summary>
    public static Stagenode Bind(this PopupDisplay popup, params IEnumerable<Stagenode> pages)
    {
        var backdrop = Backdrop.Build();
        var bound = new Stagenode(popup.GetType().Name)
        {
            backdrop,
            new Stagenode("Book") { new PopupBook { BackCast = backdrop.Get<Animatable>() }, popup, new Stagenode("Popup") { new Page(), pages }.Fill() }
                .Fill(),
        }.Fill();
        bound.Order = InFront;
        return bound;
    }
}
