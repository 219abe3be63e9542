using System.Numerics;

namespace Stagix;

/// <summary>
/// Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops and shades. While the window is being resized,
/// stretches them instead, because painting art of this size takes long.
/// </summary>
public class FillsWindow : Layout
{
    /// <summary>How much wider or narrower art may become when it's stretched.</summary>
    private const float MaxStretch = 1.3f;

    private bool _isStretched;

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.IsChanging);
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
        var size = high - low;
        var stretch = size / Node.Size;
        var wasStretched = _isStretched;
        // Stretching a node would also distort its children.
        _isStretched = Stage.View.IsChanging && Node.Children.Count == 0 && IsSlight(stretch.X) && IsSlight(stretch.Y);
        if (_isStretched) Node.Scale = stretch;
        else
        {
            Node.Size = size;
            if (wasStretched) Node.Scale = Vector2.One;
        }
        Node.Position = low + size * Node.Pivot;
    }

    private static bool IsSlight(float stretch) => stretch is > 1 / MaxStretch and < MaxStretch;

    private Vector2 ToParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
