using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Widgets;

/// <summary>Puts popups that aren't part of the game's navigation into a book of their own.</summary>
public static class BookPopups
{
    /// <summary>Draws popups in front of the bars around a menu.</summary>
    private const int DrawingOrder = 3;

    /// <summary>Returns a node with the popup in front of a backdrop. Tapping the backdrop closes the popup.</summary>
    public static Stagenode Bind(this PopupDisplay popup, params IEnumerable<Stagenode> content)
    {
        var backdrop = Backdrop.Build();
        // The popup opens when the book turns to this page from an empty one, which the book adds itself.
        var page = new Stagenode("Popup") { new Page(), content }.Fill();
        var book = new Stagenode("Book") { new PopupBook { BackCast = backdrop.Get<Animatable>() }, popup, page }.Fill();
        var node = new Stagenode(popup.GetType().Name) { backdrop, book }.Fill();
        node.Order = DrawingOrder;
        return node;
    }
}
