/*
 * Shows a chest from two sibling nodes, of which DisplayChest keeps one active: the closed
 * picture, or the open one made of lid, mouth and bottom. Build puts the pictures, the price and
 * the optional info below the widget's node, while DisplayChest and SetPrice only change sprites,
 * text and visibility. The price is independent of the chest's state and stays hidden until
 * SetPrice is called.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Chests;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A closed or open chest in lists and on the map. The animation for opening it starts at its position.</summary>
public sealed class ChestDisplay : Widget, GachaBoxOpener
{
    private readonly Picture _closed = new(), _lid = new(), _bottom = new();
    private readonly Stagenode _closedChest = new("Closed"), _openChest = new("Open") { Active = false }, _price = new("Price") { Active = false };
    private readonly Picture _currency = new();
    private readonly Label _amount = new(Typography.Bold(FontSize.Title)) { Align = TextAlign.Left, Fit = TextFit.Shrink };

    public override Vector2 PreferredSize => new(320);

    /// <summary>
    /// Stays the closed chest's node even while the open one is displayed, when this node is
    /// inactive.
    /// </summary>
    public Stagenode BoxDisplayMoveSource => _closedChest;

    /// <summary>Additional information about the chest, which isn't always shown.</summary>
    public Stagenode? Info { get; init; }

    /// <param name="graphicsObject">The chest's name in the table of chests.</param>
    public void DisplayChest(string graphicsObject, bool isOpen = false, bool showsInfo = false)
    {
        var graphics = ChestGraphicsCollection.GetChestGraphics(graphicsObject);
        _closed.Sprite = graphics.Closed;
        _lid.Sprite = graphics.Top;
        _bottom.Sprite = graphics.Bottom;
        _closedChest.Active = !isOpen;
        _openChest.Active = isOpen;
        Info?.Active = showsInfo;
    }

    public void SetPrice(CurrencyAmount price)
    {
        // Without a currency the icon's sprite becomes null, but the amount is still shown.
        _currency.Sprite = price.Currency?.GetImageInfo("Icon");
        _amount.Phrase = CombinedText.Number(price.IntValue);
        _price.Active = true;
    }

    protected override void Build()
    {
        _closedChest.Add(_closed);
        _openChest.Add(_lid);
        _openChest.Add(new Picture(OpenChestArt.Mouth));
        _openChest.Add(_bottom);
        Node.Add(_closedChest.Fill());
        Node.Add(_openChest.Fill());
        _price.Add(new Stagenode("Currency", Rect.Around(-52, -190, 72, 72)) { _currency });
        _price.Add(new Stagenode("Amount", Rect.Around(64, -190, 144, 72)) { _amount });
        Node.Add(_price);
        // Info can only be set in the initialiser, so it is known by now.
        if (Info != null) Node.Add(Info);
    }
}
