using System.Numerics;

namespace Stagix;

/// <summary>Children in a row or a column.</summary>
public abstract class LineGroup(bool isVertical) : LayoutGroup
{
    /// <summary>Stretches the children across the line.</summary>
    public bool Stretches { get; set; }

    public bool IsReversed { get; set; }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var (along, across) = (0f, 0f);
        foreach (var item in items)
        {
            var size = Layouts.PreferredSize(item);
            along += Along(size);
            across = Math.Max(across, Across(size));
        }
        return Combine(along + Spacing * Math.Max(0, items.Count - 1), across);
    }

    protected override void Place(List<Stagenode> items, Vector2 room)
    {
        if (IsReversed) items.Reverse();
        var left = Along(room) - Along(Measure(items));
        var flexible = items.Sum(static item => item.Get<LayoutItem>()?.Flexible ?? 0);
        var at = flexible > 0 ? 0 : left * Along(Align);
        foreach (var item in items)
        {
            var size = Layouts.PreferredSize(item);
            var along = Along(size) + (flexible > 0 ? Math.Max(0, left) * (item.Get<LayoutItem>()?.Flexible ?? 0) / flexible : 0);
            size = Combine(along, Stretches ? Across(room) : Across(size));
            if (item.Size != size) item.Size = size;
            var across = (Across(room) - Across(size)) * Across(Align);
            var place = Combine(at, across);
            Put(item, place.X, place.Y, size);
            at += along + Spacing;
        }
    }

    private float Along(Vector2 size) => isVertical ? size.Y : size.X;
    private float Across(Vector2 size) => isVertical ? size.X : size.Y;
    private Vector2 Combine(float along, float across) => isVertical ? new(across, along) : new(along, across);
}

public sealed class HorizontalGroup() : LineGroup(isVertical: false);

public sealed class VerticalGroup() : LineGroup(isVertical: true);

/// <summary>Children in cells of one size, row by row.</summary>
public sealed class GridGroup : LayoutGroup
{
    public Vector2 CellSize { get; set; } = new(100);

    /// <summary>0 for as many as fit.</summary>
    public int Columns { get; set; }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var columns = Math.Min(ColumnsIn(Node.Size.X - Padding.Size.X), Math.Max(1, items.Count));
        var rows = (items.Count + columns - 1) / columns;
        return new Vector2(columns, rows) * (CellSize + new Vector2(Spacing)) - new Vector2(Spacing);
    }

    protected override void Place(List<Stagenode> items, Vector2 room)
    {
        var columns = ColumnsIn(room.X);
        var start = (room - Measure(items)) * Align;
        for (var i = 0; i < items.Count; i++)
        {
            var cell = new Vector2(i % columns, i / columns) * (CellSize + new Vector2(Spacing));
            if (items[i].Size != CellSize) items[i].Size = CellSize;
            Put(items[i], start.X + cell.X, start.Y + cell.Y, CellSize);
        }
    }

    private int ColumnsIn(float width) => Columns > 0 ? Columns : Math.Max(1, (int)((width + Spacing) / (CellSize.X + Spacing)));
}
