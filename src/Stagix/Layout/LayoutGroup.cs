using System.Numerics;

namespace Stagix;

/// <summary>The room between a group's edge and what it holds.</summary>
public readonly record struct Padding(float Left, float Top, float Right, float Bottom)
{
    public Padding(float all) : this(all, all, all, all) { }

    public Vector2 Size => new(Left + Right, Top + Bottom);
}

/// <summary>
/// Places the children of its node. It looks at them after all updates of a frame and only moves them when something
/// has changed; <see cref="Rebuild"/> does it at once.
/// </summary>
public abstract class LayoutGroup : Stagelet, IPreferredSize
{
    private readonly List<Stagenode> _items = [];
    private int _lastLook;

    public Padding Padding { get; set; }
    public float Spacing { get; set; }

    /// <summary>Where the content lies when there is room left: 0 is left and top, 1 right and bottom.</summary>
    public Vector2 Align { get; set; } = new(.5f);

    /// <summary>Makes the node as large as its content.</summary>
    public bool FitsContent { get; set; }

    public Vector2 PreferredSize
    {
        get
        {
            Collect();
            return Padding.Size + Measure(_items);
        }
    }

    public void Rebuild()
    {
        Collect();
        if (FitsContent) Node.Size = Padding.Size + Measure(_items);
        Place(_items, Node.Size - Padding.Size);
        _lastLook = Look();
    }

    /// <summary>The room that these items need together.</summary>
    protected abstract Vector2 Measure(List<Stagenode> items);

    protected abstract void Place(List<Stagenode> items, Vector2 room);

    protected override void OnEnable() => Stage.Layouts.Add(this);

    protected override void OnDisable() => Stage.Layouts.Remove(this);

    /// <summary>Puts an item's rectangle at a place that counts from the padding's upper left corner, y downward.</summary>
    protected void Put(Stagenode item, float x, float y, Vector2 size)
    {
        var area = Node.Rect;
        var corner = new Vector2(area.XMin + Padding.Left + x, area.YMax - Padding.Top - y - size.Y);
        item.Position = corner + size * item.Pivot;
    }

    internal void RebuildIfChanged()
    {
        Collect();
        if (Look() != _lastLook) Rebuild();
    }

    private void Collect()
    {
        _items.Clear();
        foreach (var child in Node.ChildList)
            if (child.Active && child.Get<LayoutItem>() is not { IsIgnored: true }) _items.Add(child);
    }

    private int Look()
    {
        var look = new HashCode();
        look.Add(Node.Size);
        look.Add(Spacing);
        look.Add(Padding);
        look.Add(Align);
        foreach (var item in _items)
        {
            look.Add(item);
            look.Add(Layouts.PreferredSize(item));
            look.Add(item.Position);
        }
        return look.ToHashCode();
    }
}

/// <summary>The layout step of a frame: inner groups before the outer ones that depend on them.</summary>
internal sealed class Layouts
{
    private readonly List<LayoutGroup> _groups = [];

    public void Add(LayoutGroup group)
    {
        var depth = Depth(group.Node);
        var at = _groups.FindIndex(other => Depth(other.Node) < depth);
        _groups.Insert(at < 0 ? _groups.Count : at, group);
    }

    public void Remove(LayoutGroup group) => _groups.Remove(group);

    public void Update()
    {
        for (var i = 0; i < _groups.Count; i++) _groups[i].RebuildIfChanged();
    }

    public static Vector2 PreferredSize(Stagenode node) =>
        node.Get<LayoutItem>() is { } item ? item.PreferredSize : ContentSize(node, null);

    /// <summary>What the node's components ask for, or else the size that it has.</summary>
    public static Vector2 ContentSize(Stagenode node, LayoutItem? except)
    {
        foreach (var stagelet in node.StageletList)
            if (stagelet != except && stagelet is IPreferredSize { PreferredSize: var size } && size != default) return size;
        return node.Size;
    }

    private static int Depth(Stagenode node)
    {
        var depth = 0;
        for (var at = node.Parent; at != null; at = at.Parent) depth++;
        return depth;
    }
}
