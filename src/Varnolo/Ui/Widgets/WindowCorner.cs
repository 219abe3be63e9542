using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Keeps its node in an upper corner of the window: beside the wallet if there is room, otherwise below it.</summary>
/// <param name="occupiedWidth">The width of what is already in the corner.</param>
public sealed class WindowCorner(bool isRight, float occupiedWidth = 0) : Layout
{
    /// <summary>How much must be free on each side of the canvas for a node beside the wallet. Equal for both corners, so that they move together.</summary>
    private const float MinWidthBesideWallet = 790;

    /// <summary>The distance from the top of the window for a node below the wallet.</summary>
    private const float TopBelowWallet = 132;

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.Visible);
        hash.Add(Node.Parent?.World ?? default);
        hash.Add(Node.Size);
    }

    protected override void Arrange()
    {
        var visible = Stage.View.Visible;
        var size = Node.Size;
        var pivot = Node.Pivot;
        var widthBesideCanvas = (visible.Width - Canvas.Width) / 2;
        var top = widthBesideCanvas >= MinWidthBesideWallet ? Grid.Margin : TopBelowWallet;
        var left = isRight ? visible.XMax - Grid.Margin - occupiedWidth - size.X : visible.XMin + Grid.Margin + occupiedWidth;
        var corner = new Vector2(left, Canvas.Height / 2 - top - size.Y);
        var worldCorner = corner / Canvas.PixelsPerUnit;
        var localCorner = Node.Parent?.ToLocal(worldCorner) ?? corner;
        Node.Position = localCorner + size * pivot;
    }
}
