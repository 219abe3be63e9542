using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A list of any length. Only visible rows exist. Rows that leave at one end are reused at
/// the other, so <paramref name="fill"/> must set everything that differs between rows.
/// </summary>
/// <param name="build">Builds one row, <paramref name="rowHeight"/> high and as wide as the list.</param>
/// <param name="fill">Fills a row with the contents of an index.</param>
public sealed class ScrollList<TRow>(float rowHeight, Func<TRow> build, Action<TRow, int> fill) : Widget where TRow : Stagelet
{
    private sealed class Rows(Action<TRow, int> fill) : LayoutRecycler<int>
    {
        protected override void OnBindElement(int index, int element, Stagenode instance) => fill(instance.Get<TRow>()!, index);
    }

    // Bleed leaves room for the shadows beside the rows, which the view would otherwise clip.
    private const float Gap = Grid.Gap / 2, Bleed = Grid.Margin;

    private Rows? _rows;

    public int Count
    {
        get;
        set
        {
            field = value;
            Refill();
        }
    }

    public override Vector2 PreferredSize => new(Grid.Width, Grid.Bar - Grid.Top - Grid.Gap);

    /// <summary>The row that is in the middle when the list opens.</summary>
    public int InitialIndex { get; init; }

    /// <summary>How much of the list's lower end is behind something else in wide windows. The last row can be scrolled out from behind it.</summary>
    public float CoveredHeight { get; init; }

    /// <summary>Fills all rows again after their contents have changed.</summary>
    public void Refill()
    {
        if (_rows == null) return;
        _rows.Elements = [.. Enumerable.Range(0, Count)];
        _rows.Refresh();
    }

    /// <summary>Scrolls smoothly to a row.</summary>
    public void ScrollTo(int index) => _rows?.SmoothScrollToIndex(index, .5f);

    protected override void Start()
    {
        if (InitialIndex > 0) _rows!.ScrollToIndex(InitialIndex, .5f);
    }

    protected override void Build()
    {
        var width = Node.Size.X;
        // The list may change its height, but the rows stay at its upper edge.
        var content = new Stagenode("Content", Rect.Around(0, 0, width + 2 * Bleed, Node.Size.Y)) { Anchor = new(.5f, 1) };
        _rows = new(fill)
        {
            Axis = LayoutUtility.Axis.Vertical, Spacing = Gap, Elements = [.. Enumerable.Range(0, Count)],
            ElementStagemold = new(() => new("Row", Rect.Around(0, 0, width, rowHeight)) { build() }),
        };
        var scroll = new ScrollView { Content = content };
        var view = new Stagenode("View") { new Mask(), content, scroll, new ScrollKeys(scroll), new EndSpace(_rows, CoveredHeight), _rows }.Fill();
        view.SizeDelta = new(2 * Bleed, 0);
        Node.Add(view);
    }

    /// <summary>Leaves space before the first and after the last row.</summary>
    private sealed class EndSpace(Rows rows, float coveredHeight) : Layout
    {
        private float Bottom => Gap + (Stage.View.Visible.IsWide ? coveredHeight : 0);

        protected override void OnEnable()
        {
            base.OnEnable();
            // Lists that open at one of their rows need the space before the end of the frame.
            Arrange();
        }

        protected override void AddToHash(ref HashCode hash) => hash.Add(Bottom);

        protected override void Arrange()
        {
            rows.Padding = new(Gap, Bottom);
            rows.Refresh();
        }
    }
}
