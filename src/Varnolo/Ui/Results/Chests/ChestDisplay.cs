using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A chest as it stands in lists and on the map, closed or open. When it is opened, the show begins where it stands.</summary>
public sealed class ChestDisplay : Widget, GachaBoxOpener
{
    private readonly Picture _closed = new(), _lid = new(), _bottom = new();
    private readonly Stagenode _closedChest = new("Closed"), _openChest = new("Open") { Active = false };

    public override Vector2 PreferredSize => new(320);

    public Stagenode BoxDisplayMoveSource => _closedChest;

    /// <param name="graphicsObject">As the table of chests names it.</param>
    public void DisplayChest(string graphicsObject, bool isOpen = false)
    {
        var graphics = ChestGraphicsCollection.GetChestGraphics(graphicsObject);
        (_closed.Sprite, _lid.Sprite, _bottom.Sprite) = (graphics.Closed, graphics.Top, graphics.Bottom);
        (_closedChest.Active, _openChest.Active) = (!isOpen, isOpen);
    }

    protected override void Build()
    {
        _closedChest.Add(_closed);
        _openChest.Add(_lid);
        _openChest.Add(new Picture(OpenChestArt.Mouth));
        _openChest.Add(_bottom);
        Node.Add(_closedChest.Fill());
        Node.Add(_openChest.Fill());
    }
}
