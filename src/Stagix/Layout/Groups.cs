using System.Numerics;

namespace Stagix;

/// <summary>Arranges children in a row or a column.</summary>
public abstract class LineGroup(bool isVertical) : LayoutGroup
{
    /// <summary>Whether children fill the height of a row, or the width of a column.</summary>
    public bool Stretches { get; set; }

    public bool IsReversed { get; set; }

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(Stretches);
        hash.Add(IsReversed);
    }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var along = 0f;
        var across = 0f;
        foreach (var item in items)
        {
            var size = item.PreferredSize;
            along += Along(size);
            across = Math.Max(across, Across(size));
        }
        return Combine(along + Spacing * Math.Max(0, items.Count - 1), across);
    }

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        if (IsReversed) items.Reverse();
        // Negative if there is too little space.
        var freeSpace = Along(availableSize) - Along(Measure(items));
        var totalWeight = items.Sum(item => GetWeight(item, freeSpace));
        // Flexible items take up all of the free space, so there is nothing left to align.
        var position = totalWeight > 0 ? 0 : freeSpace * Along(Align);
        foreach (var item in items)
        {
            var length = Along(item.PreferredSize);
            if (totalWeight > 0)
            {
                var minimumLength = Along(item.Get<LayoutItem>()?.MinimumSize ?? default);
                length = Math.Max(length + freeSpace * GetWeight(item, freeSpace) / totalWeight, minimumLength);
            }
            var thickness = Stretches ? Across(availableSize) : Across(item.PreferredSize);
            var offset = (Across(availableSize) - thickness) * Across(Align);
            Put(item, Combine(position, offset), Combine(length, thickness));
            position += length + Spacing;
        }
    }

    /// <summary>
    /// Returns an item's weight when extra or missing space is distributed. If space is missing, large items give up more than small
    /// ones, so that none shrinks to nothing.
    /// </summary>
    private float GetWeight(Stagenode item, float freeSpace)
    {
        var flexible = item.Get<LayoutItem>()?.Flexible ?? 0;
        return freeSpace < 0 ? flexible * Along(item.PreferredSize) : flexible;
    }

    // The direction in which the items are arranged, and the one across it.
    private float Along(Vector2 size) => isVertical ? size.Y : size.X;
    private float Across(Vector2 size) => isVertical ? size.X : size.Y;
    private Vector2 Combine(float along, float across) => isVertical ? new(across, along) : new(along, across);
}

public sealed class HorizontalGroup() : LineGroup(isVertical: false);

public sealed class VerticalGroup() : LineGroup(isVertical: true);

/// <summary>Arranges children row by row in cells of the same size.</summary>
public sealed class GridGroup : LayoutGroup
{
    public Vector2 CellSize { get; set; } = new(100);

    /// <summary>The number of columns, or 0 for as many as fit into the node's width.</summary>
    public int Columns { get; set; }

    /// <summary>The distance from one cell to the next.</summary>
    private Vector2 Step => CellSize + new Vector2(Spacing);

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(CellSize);
        hash.Add(Columns);
    }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        if (items.Count == 0) return default;
        var columns = Math.Min(ColumnsIn(Node.Size.X - Padding.Size.X), items.Count);
        var rows = (items.Count + columns - 1) / columns;
        return new Vector2(columns, rows) * Step - new Vector2(Spacing);
    }

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        var columns = ColumnsIn(availableSize.X);
        var start = (availableSize - Measure(items)) * Align;
        for (var i = 0; i < items.Count; i++)
        {
            var cell = new Vector2(i % columns, i / columns);
            Put(items[i], start + cell * Step, CellSize);
        }
    }

    private int ColumnsIn(float width)
    {
        if (Columns > 0) return Columns;
        var fittingColumns = (int)((width + Spacing) / Step.X);
        return Math.Max(1, fittingColumns);
    }
}
