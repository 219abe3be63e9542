using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Arranges children in one column or, in wide windows, in two, unless a child is too broad for that. A child that is about as high as all others together has
/// a column for itself. Otherwise, both columns are about equally high.
/// </summary>
internal sealed class ColumnGroup : LayoutGroup
{
    /// <summary>The space between the two columns.</summary>
    public float Gap { get; init; }

    /// <summary>The height up to which one column is enough in wide windows, too.</summary>
    public float MaxHeight { get; init; }

    /// <summary>A child that has a column for itself, however high it is.</summary>
    public Stagenode? Apart { get; init; }

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(Stage.View.Visible.IsWide);
    }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var columns = Split(items);
        return new Vector2(columns.Sum(column => MeasureWidth(column) + Gap) - Gap, columns.Max(MeasureHeight));
    }

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        var x = (availableSize.X - Measure(items).X) * Align.X;
        foreach (var column in Split(items))
        {
            var width = MeasureWidth(column);
            var spacing = Spacing;
            var freeHeight = availableSize.Y - MeasureHeight(column);
            // Let columns that are almost equally high begin and end at the same height.
            if (freeHeight < .4f * MeasureHeight(column) && column.Length > 1)
            {
                spacing += freeHeight / (column.Length - 1);
                freeHeight = 0;
            }
            var y = freeHeight * Align.Y;
            foreach (var item in column)
            {
                var size = item.PreferredSize;
                Put(item, new(x + (width - size.X) * Align.X, y), size);
                y += size.Y + spacing;
            }
            x += width + Gap;
        }
    }

    private Stagenode[][] Split(List<Stagenode> items)
    {
        Stagenode[] all = [.. items];
        var hasRoomForTwo = Stage.Current.View.Visible.IsWide && MeasureWidth(all) <= PopupFrame.ContentWidth;
        if (all.Length < 2 || !hasRoomForTwo || MeasureHeight(all) <= MaxHeight) return [all];
        if ((Apart ?? FindLargeItem(all)) is { } apart)
        {
            Stagenode[] others = [.. all.Where(item => item != apart)];
            return all[0] == apart ? [[apart], others] : [others, [apart]];
        }
        return Enumerable.Range(1, all.Length - 1).Select(count => new[] { all[..count], all[count..] }).MinBy(columns => columns.Max(MeasureHeight))!;
    }

    /// <summary>Returns the item that is about as high as all others together. Null if there is none.</summary>
    private Stagenode? FindLargeItem(Stagenode[] all)
    {
        var highest = all.MaxBy(static item => item.PreferredSize.Y)!;
        var heightOfOthers = MeasureHeight(all) - highest.PreferredSize.Y - Spacing;
        return highest.PreferredSize.Y > .8f * heightOfOthers ? highest : null;
    }

    private static float MeasureWidth(Stagenode[] column) => column.Length == 0 ? 0 : column.Max(static item => item.PreferredSize.X);

    private float MeasureHeight(Stagenode[] column) => column.Sum(item => item.PreferredSize.Y + Spacing) - Spacing;
}
