using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A part of a page. In a wide window, it is larger and usually fills the left or right half. Otherwise, it stays where it is on the canvas, above or below
/// other parts. Its parent needs an <see cref="RtlLayout"/>.
/// </summary>
internal sealed class PagePart : Layout
{
    /// <summary>The scale at which a page that isn't divided into halves fits between the wallet and the navigation bar.</summary>
    public const float MaxWholeScale = 1.3f;

    private const float MaxHalfScale = 1.5f, Gap = 2 * Grid.Margin, Middle = (Grid.Top + Grid.Bar) / 2;

    /// <summary>−1 for the left half, 1 for the right one, 0 for the whole window.</summary>
    private readonly int _side;
    private readonly float _from, _to;
    private float? _wideScale;

    /// <param name="from">A height on the canvas.</param>
    /// <param name="to">Where this height is in a wide window.</param>
    private PagePart(int side, float from, float to) => (_side, _from, _to) = (side, from, to);

    /// <param name="middle">The height on the canvas that is in the middle of a wide window.</param>
    public static Stagenode Left(float middle, params IEnumerable<Stagenode> contents) => Build(new(side: -1, middle, Middle), contents);

    /// <inheritdoc cref="Left"/>
    public static Stagenode Right(float middle, params IEnumerable<Stagenode> contents) => Build(new(side: 1, middle, Middle), contents);

    /// <summary>Returns a part that has a wide window for itself. It is a little smaller than two halves.</summary>
    /// <inheritdoc cref="Left"/>
    public static Stagenode Whole(float middle, params IEnumerable<Stagenode> contents) => Build(new(side: 0, middle, Middle), contents);

    /// <summary>Returns a part that begins at the top of a wide window, so that there is more room below.</summary>
    /// <param name="top">The height on the canvas that is at the top.</param>
    public static Stagenode TopLeft(float top, params IEnumerable<Stagenode> contents) => Build(new(side: -1, top, Grid.Top), contents);

    /// <inheritdoc cref="TopLeft"/>
    public static Stagenode TopRight(float top, params IEnumerable<Stagenode> contents) => Build(new(side: 1, top, Grid.Top), contents);

    /// <summary>Paints art in advance in the size that it will have in a part.</summary>
    public static Stagenode PaintAhead(params IEnumerable<Stagenode> art)
    {
        var ahead = Curtain.PaintAhead(art);
        ahead.ArtScale = FindScale(Stage.Current.View.Visible) ?? 1;
        return ahead;
    }

    /// <summary>Returns the scale at which two halves fit into a window, or null if it isn't wide.</summary>
    public static float? FindScale(Rect window, float max = MaxHalfScale) =>
        Grid.IsWide(window) ? Math.Min(max, (window.Width - 2 * Gap) / (2 * Grid.Width)) : null;

    /// <summary>Returns how much further down something can reach in a wide window.</summary>
    /// <param name="bottom">Its lower edge on the canvas.</param>
    public float FindRoomBelow(float bottom) => _wideScale is { } scale ? (Grid.Bar - _to) / scale - (bottom - _from) : 0;

    protected override void AddToHash(ref HashCode hash) => hash.Add(Stage.View.Visible);

    protected override void Arrange()
    {
        _wideScale = FindScale(Stage.View.Visible, _side == 0 ? MaxWholeScale : MaxHalfScale);
        var scale = _wideScale ?? 1;
        var x = (Grid.Width * scale + Gap) / 2;
        var y = Canvas.Height / 2 - _to - (Canvas.Height / 2 - _from) * scale;
        Node.AnchoredPosition = _wideScale == null ? default : new(_side * x, y);
        Node.Scale = new(scale);
        Node.ArtScale = scale;
    }

    private static Stagenode Build(PagePart part, IEnumerable<Stagenode> contents)
    {
        var name = part._side switch { < 0 => "Left", 0 => "Whole", > 0 => "Right" };
        return new Stagenode(name) { part, new RtlLayout(), contents }.Fill();
    }
}

/// <summary>Makes its node in a <see cref="PagePart"/> reach the navigation bar in wide windows.</summary>
/// <param name="bottom">The node's lower edge on the canvas.</param>
internal sealed class ReachesBar(float bottom = Grid.Bar) : Layout
{
    private float _offset;

    private float RoomBelow => Node.GetAbove<PagePart>()?.FindRoomBelow(bottom) ?? 0;

    protected override void Awake() => _offset = Node.OffsetMin.Y;

    protected override void AddToHash(ref HashCode hash) => hash.Add(RoomBelow);

    protected override void Arrange() => Node.OffsetMin = Node.OffsetMin with { Y = _offset - RoomBelow };
}
