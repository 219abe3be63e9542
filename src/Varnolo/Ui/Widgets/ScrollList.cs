using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A list of any length. Only the rows that can be seen exist: one that leaves at an end comes back at the other, so
/// <paramref name="fill"/> must set everything that differs between rows.
/// </summary>
/// <param name="build">Builds one row, <paramref name="rowHeight"/> high and as wide as the list.</param>
/// <param name="fill">Gives a row the contents of an index.</param>
public sealed class ScrollList<TRow>(float rowHeight, Func<TRow> build, Action<TRow, int> fill) : Widget where TRow : Stagelet
{
    // Shadows reach beyond their rows, and the view must not cut them.
    private const float Gap = Grid.Gap / 2, Bleed = Grid.Margin;

    private readonly List<(TRow Row, Stagenode Node, int Index)> _rows = [];
    private readonly Stagenode _content = new("Content");
    private ScrollView _view = null!;

    public int Count
    {
        get;
        set
        {
            field = value;
            if (IsOnNode) Refill();
        }
    }

    public override Vector2 PreferredSize => new(1080 - 2 * Grid.Margin, Grid.Bar - Grid.Top - Grid.Gap);

    private float Step => rowHeight + Gap;

    /// <summary>Fills all rows anew, because what they show has changed.</summary>
    public void Refill()
    {
        _content.Size = new(Node.Size.X + 2 * Bleed, Math.Max(0, Count * Step + Gap));
        for (var i = 0; i < _rows.Count; i++) _rows[i] = _rows[i] with { Index = -1 };
        Arrange();
    }

    /// <summary>Glides to a row.</summary>
    public void ScrollTo(int index)
    {
        var way = Count * Step + Gap - Node.Size.Y;
        _view.ScrollTo(new(0, way <= 0 ? 1 : 1 - Math.Clamp(index * Step / way, 0, 1)));
    }

    protected override void Build()
    {
        _content.Size = new(Node.Size.X + 2 * Bleed, Node.Size.Y);
        _view = new() { Content = _content, Scrolled = _ => Arrange() };
        Node.Add(new Stagenode("View", Rect.Around(0, 0, Node.Size.X + 2 * Bleed, Node.Size.Y)) { new Mask(), _view, _content });
        Refill();
    }

    private void Arrange()
    {
        // Where the view's upper edge lies on the content.
        var top = _content.Position.Y + _content.Rect.YMax - Node.Rect.YMax;
        var first = Math.Max(0, (int)(top / Step));
        var visible = (int)(Node.Size.Y / Step) + 2;
        while (_rows.Count < Math.Min(visible, Count)) AddRow();

        for (var index = first; index < first + _rows.Count; index++)
        {
            var i = index % _rows.Count;
            var (row, node, last) = _rows[i];
            node.Active = index < Count;
            if (last == index || index >= Count) continue;
            _rows[i] = (row, node, index);
            node.AnchoredPosition = new(0, -Gap - index * Step);
            fill(row, index);
        }
    }

    private void AddRow()
    {
        var row = build();
        var node = new Stagenode("Row") { row };
        (node.Anchor, node.Pivot, node.Size) = (new(.5f, 1), new(.5f, 1), new(Node.Size.X, rowHeight));
        _rows.Add((row, node, -1));
        _content.Add(node);
    }
}
