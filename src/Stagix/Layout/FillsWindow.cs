using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, also where the canvas does not reach: for backdrops and shades.</summary>
public sealed class FillsWindow : Layout
{
    protected override void Look(ref HashCode look)
    {
        look.Add(Stage.View.Visible);
        look.Add(Node.Parent?.World ?? default);
        look.Add(Node.Parent?.Size ?? default);
    }

    protected override void Arrange()
    {
        var visible = Stage.View.Visible;
        var (low, high) = (InParent(new(visible.XMin, visible.YMin)), InParent(new(visible.XMax, visible.YMax)));
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    private Vector2 InParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
