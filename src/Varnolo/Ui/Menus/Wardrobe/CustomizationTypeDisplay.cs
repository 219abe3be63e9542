/*
 * Builds a button for one stock of wares. A touch passes the button to CustomizeDisplay.Open,
 * which shows the stock and sets IsOpen on all the buttons, so that one at most is highlighted.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>A button that shows the wares of one kind.</summary>
internal sealed class CustomizationTypeDisplay(Stock stock, Sprite sign, CustomizeDisplay customizeDisplay) : MenuTouchable
{
    /// <summary>
    /// The upper limit for a button's side. CustomizeDisplay fits the row into 1000: ten buttons
    /// with gaps of 9 would need 1010, so each shrinks to 91.
    /// </summary>
    public const float Side = 92;

    private readonly Picture _slab = new();

    public Stock Stock => stock;

    /// <summary>
    /// The slab has no sprite until this is first set.
    /// </summary>
    public bool IsOpen { set => _slab.Sprite = SlabArt.Slab(value ? ColorScheme.Lilac : ColorScheme.Frame, 28, 6); }

    public Stagenode Build(Rect place) => new(stock.Tag, place)
    {
        _slab,
        new Stagenode("Sign") { new Picture(sign) }.Fill(14),
        new Button(),
        this,
        new Discoverable().On(new Badge().OnCorner(40)),
        new CustomizationDiscoverer(stock),
    };

    public override void Touch()
    {
        base.Touch();
        customizeDisplay.Open(this);
    }
}
