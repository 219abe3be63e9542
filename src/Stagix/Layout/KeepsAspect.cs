using System.Numerics;

namespace Stagix;

/// <summary>Makes its node as large as its parent allows, without changing the proportion of width to height.</summary>
public sealed class KeepsAspect(float widthToHeight) : Layout
{
    public float WidthToHeight { get; set; } = widthToHeight;

    /// <summary>Covers all of the parent, reaching beyond it, in place of lying within it.</summary>
    public bool Covers { get; set; }

    protected override void Look(ref HashCode look)
    {
        look.Add(Room);
        look.Add(WidthToHeight);
        look.Add(Covers);
    }

    protected override void Arrange()
    {
        var isWide = Room.X > Room.Y * WidthToHeight;
        Node.Size = isWide == Covers ? new(Room.X, Room.X / WidthToHeight) : new(Room.Y * WidthToHeight, Room.Y);
    }

    private Vector2 Room => Node.Parent?.Size ?? Canvas.Size;
}
