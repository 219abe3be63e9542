using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Arranges children of the same width in one column or, in wide windows, in two that are about equally high. Their order stays the same.</summary>
internal sealed class ColumnGroup : LayoutGroup
{
    private static bool HasTwoColumns => Grid.IsWide(Stage.Current.View.Visible);

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(HasTwoColumns);
    }

    protected override Vector2 Measure(List<Stagenode> items)
    {
        var columns = Split(items);
        var width = items.Count == 0 ? 0 : items.Max(static item => item.PreferredSize.X);
        return new Vector2(columns.Length * (width + Spacing) - Spacing, columns.Max(MeasureHeight));
    }

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        var x = 0f;
        foreach (var column in Split(items))
        {
            var y = 0f;
            foreach (var item in column)
            {
                Put(item, new(x, y), item.PreferredSize);
                y += item.PreferredSize.Y + Spacing;
            }
            x += (availableSize.X + Spacing) / 2;
        }
    }

    private Stagenode[][] Split(List<Stagenode> items)
    {
        if (!HasTwoColumns) return [[.. items]];
        return Enumerable.Range(0, items.Count + 1)
            .Select(count => new Stagenode[][] { [.. items.Take(count)], [.. items.Skip(count)] })
            .MinBy(columns => columns.Max(MeasureHeight))!;
    }

    private float MeasureHeight(Stagenode[] column) => column.Sum(item => item.PreferredSize.Y + Spacing) - Spacing;
}
