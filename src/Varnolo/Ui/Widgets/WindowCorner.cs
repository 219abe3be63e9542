using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Keeps its node in an upper corner of the window: beside the wallet if there is room, otherwise below it. Beside the wallet, the node is enlarged as the wallet
/// is, as far as it fits.
/// </summary>
/// <param name="occupiedWidth">The width of what is already in the corner, before it is enlarged.</param>
public sealed class WindowCorner(bool isRight, float occupiedWidth = 0) : Layout
{
    /// <summary>The distance from the top of the window. Beside the wallet, the upper edges of both are at the same height.</summary>
    private const float TopBesideWallet = 28, TopBelowWallet = 132;

    /// <summary>The width of the fullest corner, with its margins. Used for both corners, so that they move together.</summary>
    private const float FullWidth = 650;

    private const float WalletWidth = Grid.Width * PagePart.WholeScale;

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.Visible);
        hash.Add(Node.Parent?.World ?? default);
        hash.Add(Node.Size);
    }

    protected override void Arrange()
    {
        var visible = Stage.View.Visible;
        var widthBesideWallet = (visible.Width - WalletWidth) / 2;
        var top = widthBesideWallet >= FullWidth ? TopBesideWallet : TopBelowWallet;
        var scale = Math.Clamp(widthBesideWallet / FullWidth, 1, PagePart.WholeScale);
        var size = Node.Size * scale;
        var distance = Grid.Margin + occupiedWidth * scale;
        var left = isRight ? visible.XMax - distance - size.X : visible.XMin + distance;
        var corner = new Vector2(left, Canvas.Height / 2 - top - size.Y);
        var worldCorner = corner / Canvas.PixelsPerUnit;
        var localCorner = Node.Parent?.ToLocal(worldCorner) ?? corner;
        Node.Position = localCorner + size * Node.Pivot;
        Node.Scale = new(scale);
        Node.ArtScale = scale;
    }
}
