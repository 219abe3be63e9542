using System.Numerics;

namespace Stagix;

/// <summary>The space between a group's edges and its content.</summary>
public readonly record struct Padding(float Left, float Top, float Right, float Bottom)
{
    public Padding(float all) : this(all, all, all, all) { }

    public Padding(float sides, float ends) : this(sides, ends, sides, ends) { }

    public Vector2 Size => new(Left + Right, Top + Bottom);
}

/// <summary>
/// Arranges the children of its node. Unless the group resizes them, children keep their original size, except that a width or height of 0 is replaced by
/// that of the content. The same applies to the group's own node.
/// </summary>
public abstract class LayoutGroup : Layout, IPreferredSize
{
    private readonly List<Stagenode> _items = [];

    public Padding Padding { get; set; }
    public float Spacing { get; set; }

    /// <summary>Where the content is placed if there is space left: 0 is left and top, 1 is right and bottom.</summary>
    public Vector2 Align { get; set; } = new(.5f);

    public Vector2 PreferredSize
    {
        get
        {
            Collect();
            return Padding.Size + Measure(_items);
        }
    }

    private bool IsInGroup => Node.Parent?.Get<LayoutGroup>() is { IsRunning: true } && !IsIgnored(Node);

    /// <summary>Returns the space that the items need together.</summary>
    protected abstract Vector2 Measure(List<Stagenode> items);

    protected abstract void Place(List<Stagenode> items, Vector2 availableSize);

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Node.Rect);
        hash.Add(Padding);
        hash.Add(Spacing);
        hash.Add(Align);
        Collect();
        foreach (var item in _items)
        {
            hash.Add(item);
            hash.Add(item.PreferredSize);
            hash.Add(item.Get<LayoutItem>()?.Flexible ?? 0);
        }
    }

    protected sealed override void Arrange()
    {
        // If the node is in another group, that group has already set its size.
        if (!IsInGroup) Node.LayOut(Node.PreferredSize);
        Collect();
        Place(_items, Node.Size - Padding.Size);
    }

    /// <summary>Sets an item's size and position, relative to the upper left corner inside the padding, with y pointing down.</summary>
    protected void Put(Stagenode item, Vector2 position, Vector2 size)
    {
        if (item.AnchorMin != item.AnchorMax)
        {
            // The item filled its parent. Detach it, but keep its size, which LayOut remembers as the original one.
            var originalSize = item.Size;
            item.Anchor = new(.5f);
            item.Size = originalSize;
        }
        item.LayOut(size);
        var area = Node.Rect;
        var lowerLeft = new Vector2(area.XMin + Padding.Left + position.X, area.YMax - Padding.Top - position.Y - size.Y);
        item.Position = lowerLeft + size * item.Pivot;
    }

    /// <summary>Fills the list of items with all children that the group arranges.</summary>
    private void Collect()
    {
        _items.Clear();
        foreach (var child in Node.ChildList)
            if (child.Active && !IsIgnored(child)) _items.Add(child);
    }

    private static bool IsIgnored(Stagenode node) => node.Get<LayoutItem>() is { IsIgnored: true };
}
