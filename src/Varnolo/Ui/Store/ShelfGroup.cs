using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Store;

/// <summary>Arranges children of the same width in a column or, in wide windows, in rows of two. If the last one is alone in its row, it's centred.</summary>
internal sealed class ShelfGroup : LayoutGroup
{
    private static int Columns => Grid.IsWide(Stage.Current.View.Visible) ? 2 : 1;

    protected override void AddToHash(ref HashCode hash)
    {
        base.AddToHash(ref hash);
        hash.Add(Columns);
    }

    protected override Vector2 Measure(List<Stagenode> items) => new(
        Columns * (Grid.Width + Spacing) - Spacing,
        items.Chunk(Columns).Sum(row => FindHeight(row) + Spacing) - Spacing);

    protected override void Place(List<Stagenode> items, Vector2 availableSize)
    {
        var top = 0f;
        foreach (var row in items.Chunk(Columns))
        {
            var left = (availableSize.X - row.Sum(item => item.PreferredSize.X + Spacing) + Spacing) / 2;
            foreach (var item in row)
            {
                Put(item, new(left, top), item.PreferredSize);
                left += item.PreferredSize.X + Spacing;
            }
            top += FindHeight(row) + Spacing;
        }
    }

    private static float FindHeight(Stagenode[] row) => row.Max(static item => item.PreferredSize.Y);
}
