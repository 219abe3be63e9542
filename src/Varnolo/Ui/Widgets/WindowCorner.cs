using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Keeps its node in an upper corner of the window: beside the wallet where there is room, else below it.</summary>
/// <param name="below">The height of what stands in the corner already.</param>
public sealed class WindowCorner(bool isRight, float below = 0) : Layout
{
    private const float CanvasWidth = 1080, CanvasTop = 960;

    protected override void Look(ref HashCode look)
    {
        look.Add(Stage.View.Visible);
        look.Add(Node.Parent?.World ?? default);
        look.Add(Node.Size);
    }

    protected override void Arrange()
    {
        var (visible, size, pivot) = (Stage.View.Visible, Node.Size, Node.Pivot);
        var isBeside = (visible.Width - CanvasWidth) / 2 >= size.X + Grid.Margin;
        var corner = new Vector2(isRight ? visible.XMax - Grid.Margin - size.X : visible.XMin + Grid.Margin, CanvasTop - (isBeside ? Grid.Margin : Grid.Top) - below - size.Y);
        Node.Position = (Node.Parent?.ToLocal(corner / Canvas.PixelsPerUnit) ?? corner) + size * pivot;
    }
}
