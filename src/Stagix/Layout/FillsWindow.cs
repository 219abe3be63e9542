using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops and shades.</summary>
public class FillsWindow : Layout
{
    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.Visible);
        hash.Add(Node.Parent?.World ?? default);
        hash.Add(Node.Parent?.Size ?? default);
    }

    protected override void Arrange()
    {
        var window = Stage.View.Visible;
        Cover(ToParent(new(window.XMin, window.YMin)), ToParent(new(window.XMax, window.YMax)));
    }

    /// <summary>Makes the node cover the area between two corners, which are given in the parent's space.</summary>
    protected virtual void Cover(Vector2 low, Vector2 high)
    {
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    private Vector2 ToParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
