using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>
/// A scrollable grid with four tiles in a row. If the order changes, the tiles slide to their new positions. In wide windows, tiles that needn't scroll are in the
/// middle, and larger if there are few.
/// </summary>
sealed class TileGrid : Widget
{
    /// <summary>The top edge on the canvas. It leaves some room for tags on the upper edges of the tiles.</summary>
    public const float Top = 984;

    private const int Columns = 4;
    private const float RowStep = 328, TopEdge = 40;

    /// <summary>The height of a tile, which is that of a <see cref="Card"/>.</summary>
    private const float TileHeight = 296;

    /// <summary>How fast tiles approach their new positions. The remaining distance shrinks by a factor of e in 1/16 of a second.</summary>
    private const float GlideRate = 16;

    private readonly Stagenode _content = new("Content");
    private readonly ScrollView _scroll;
    private readonly Dictionary<Stagenode, Vector2> _places = [];
    private bool _areTilesMoving;

    public TileGrid() => _scroll = new() { Content = _content };

    /// <summary>The minimum number of rows to leave room for, even if they are empty.</summary>
    public int Rows { get; init; } = 2;

    public override Vector2 PreferredSize => new(Canvas.Width, Grid.Bar - Top);

    /// <summary>Returns the part of a page with the tiles. In wide windows, it is below the <see cref="TabRow"/>.</summary>
    public static Stagenode BelowTabs(Stagenode tiles) => PagePart.TopRight(Top - 104, tiles);

    public void Clear()
    {
        foreach (var child in _content.Children.ToArray()) child.Destroy();
        _places.Clear();
    }

    /// <param name="stagelets">The components that handle taps on the card. Without any, the card is disabled.</param>
    public void Add(string name, Card card, params ReadOnlySpan<Stagelet> stagelets)
    {
        var tile = new Stagenode(name) { card };
        tile.Add(new Button { IsInteractable = stagelets.Length > 0 });
        foreach (var stagelet in stagelets) tile.Add(stagelet);
        // Positions are relative to the upper edge, because the height of the content changes.
        tile.Anchor = new(.5f, 1);
        tile.Size = card.PreferredSize;
        _content.Add(tile);
    }

    /// <summary>Returns how many places are free if the grid contains this number of tiles.</summary>
    public int CountFree(int tiles)
    {
        var filledRows = (tiles + Columns - 1) / Columns;
        return Math.Max(Rows, filledRows) * Columns - tiles;
    }

    /// <summary>Puts new tiles in their places, and scrolls to the top. Call this once after all tiles have been added.</summary>
    /// <param name="cards">The cards on the tiles, in order.</param>
    public void Arrange(IReadOnlyList<Card> cards)
    {
        AssignPlaces(cards);
        foreach (var card in cards) card.Node.AnchoredPosition = _places[card.Node];
        _areTilesMoving = false;
        var places = cards.Count + CountFree(cards.Count);
        _content.Size = new(Node.Size.X, TopEdge + places / Columns * RowStep);
        _scroll.Enabled = places > Columns * Rows;
        _scroll.NormalizedPosition = Vector2.One;
    }

    /// <summary>Lets the tiles slide to their places in a new order.</summary>
    public void Rearrange(IReadOnlyList<Card> cards)
    {
        AssignPlaces(cards);
        _areTilesMoving = true;
    }

    private void AssignPlaces(IReadOnlyList<Card> cards)
    {
        for (var i = 0; i < cards.Count; i++) _places[cards[i].Node] = PlaceOf(i);
    }

    /// <summary>Moves the tiles towards their positions. Must be called every frame.</summary>
    public void Advance()
    {
        if (!_areTilesMoving) return;
        _areTilesMoving = false;
        foreach (var (tile, place) in _places)
        {
            var next = Vector2.Lerp(place, tile.AnchoredPosition, MathF.Exp(-GlideRate * Stage.Clock.UnscaledDelta));
            var hasArrived = Vector2.Distance(next, place) < .5f;
            tile.AnchoredPosition = hasArrived ? place : next;
            _areTilesMoving |= !hasArrived;
        }
    }

    protected override void Build()
    {
        Node.Add(new Mask());
        Node.Add(new ReachesBar());
        _content.Size = Node.Size;
        _content.Anchor = new(.5f, 1);
        _content.Add(new RtlLayout());
        Node.Add(new Stagenode("Visible") { new FillsSpace(this), _content }.Fill());
        Node.Add(new RtlLayout());
        Node.Add(_scroll);
        Node.Add(new ScrollKeys(_scroll));
    }

    private static Vector2 PlaceOf(int index)
    {
        var (left, width) = Grid.Column(index % Columns, Columns);
        return new(left + width / 2 - Canvas.Width / 2, -TopEdge - index / Columns * RowStep - TileHeight / 2);
    }

    /// <summary>Centres the tiles in wide windows, and enlarges them up to the width of the grid. Tiles that scroll stay at the top.</summary>
    private sealed class FillsSpace(TileGrid grid) : WideLayout
    {
        private const float MaxScale = 1.35f;

        protected override WidePlace FindPlace(Rect wideWindow)
        {
            var count = grid._places.Count;
            if (count == 0 || grid._scroll.Enabled) return WidePlace.OnCanvas;
            var (first, last) = (PlaceOf(0), PlaceOf(count - 1));
            var right = PlaceOf(Math.Min(count, Columns) - 1).X;
            var middle = new Vector2(first.X + right, first.Y + last.Y + grid.Node.Size.Y) / 2;
            var width = right - first.X + Grid.Column(0, Columns).Width;
            return new(From: middle, To: default, Math.Min(MaxScale, Grid.Width / width));
        }
    }
}
