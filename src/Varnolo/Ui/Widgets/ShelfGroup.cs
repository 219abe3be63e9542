using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Arranges children of the same width in a column or, in wide windows, in rows of at least two. A row that isn't full is centred.</summary>
internal sealed class ShelfGroup : LayoutGroup
{
    /// <summary>The number of children in a row if the window is wide enough.</summary>
    public int MaxRowLength { get; init; } = 2;

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(Stage.View.Visible);
    }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var rows = Split(items);
        return new Vector2(rows.Max(MeasureWidth), rows.Sum(row => MeasureHeight(row) + Spacing) - Spacing);
    }

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        var top = 0f;
        foreach (var row in Split(items))
        {
            var left = (availableSize.X - MeasureWidth(row)) / 2;
            var height = MeasureHeight(row);
            foreach (var item in row)
            {
                Put(item, new(left, top + (height - item.PreferredSize.Y) * Align.Y), item.PreferredSize);
                left += item.PreferredSize.X + Spacing;
            }
            top += height + Spacing;
        }
    }

    /// <summary>Divides the items into as few rows as possible, which are about equally long.</summary>
    private Stagenode[][] Split(List<Stagenode> items)
    {
        if (items.Count == 0) return [[]];
        var window = Stage.Current.View.Visible;
        var maxRowLength = 1;
        if (window.IsWide)
        {
            var fittingLength = (int)(window.Width / PagePart.WholeScale / (items[0].PreferredSize.X + Spacing));
            maxRowLength = Math.Clamp(fittingLength, 2, MaxRowLength);
        }
        var rowCount = (items.Count + maxRowLength - 1) / maxRowLength;
        return [.. items.Chunk((items.Count + rowCount - 1) / rowCount)];
    }

    private float MeasureWidth(Stagenode[] row) => row.Sum(item => item.PreferredSize.X + Spacing) - Spacing;

    private static float MeasureHeight(Stagenode[] row) => row.Length == 0 ? 0 : row.Max(static item => item.PreferredSize.Y);
}
