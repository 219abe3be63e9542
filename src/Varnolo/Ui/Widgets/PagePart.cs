using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A part of a page. In a wide window, it usually fills the left or right half, and is larger unless the window is nearly square. Otherwise, it stays where it
/// is on the canvas, above or below other parts. Its parent needs an <see cref="RtlLayout"/>.
/// </summary>
internal sealed class PagePart : WideLayout
{
    /// <summary>The largest scale of something that has the whole width of a wide window, such as a bar.</summary>
    public const float WholeScale = 1.3f;

    private const float MaxHalfScale = 1.5f, Gap = 2 * Grid.Margin, Middle = (Grid.Top + Grid.Bar) / 2;

    /// <summary>−1 for the left half, 1 for the right one, 0 for the whole window.</summary>
    private readonly int _side;
    private readonly float _from, _to, _maxScale;

    /// <param name="from">A height on the canvas.</param>
    /// <param name="to">Where this height is in a wide window.</param>
    private PagePart(int side, float from, float to, float maxScale) => (_side, _from, _to, _maxScale) = (side, from, to, maxScale);

    /// <param name="middle">The height on the canvas that is in the middle of a wide window.</param>
    public static Stagenode Left(float middle, params IEnumerable<Stagenode> contents) => Build("Left", new(side: -1, middle, Middle, MaxHalfScale), contents);

    /// <inheritdoc cref="Left"/>
    public static Stagenode Right(float middle, params IEnumerable<Stagenode> contents) => Build("Right", new(side: 1, middle, Middle, MaxHalfScale), contents);

    /// <summary>Returns a part that has a wide window for itself. It is smaller than halves, so that more fits between the bars.</summary>
    /// <inheritdoc cref="Left"/>
    public static Stagenode Whole(float middle, params IEnumerable<Stagenode> contents) =>
        Build("Whole", new(side: 0, middle, Middle, maxScale: 1.2f), contents);

    /// <summary>Returns a part that begins at the top of a wide window, so that there is more room below.</summary>
    /// <param name="top">The height on the canvas that is at the top.</param>
    public static Stagenode TopLeft(float top, params IEnumerable<Stagenode> contents) => Build("Left", new(side: -1, top, Grid.Top, MaxHalfScale), contents);

    /// <inheritdoc cref="TopLeft"/>
    public static Stagenode TopRight(float top, params IEnumerable<Stagenode> contents) => Build("Right", new(side: 1, top, Grid.Top, MaxHalfScale), contents);

    /// <summary>Returns a part for a long list. It fills the right half down to the navigation bar, and shows at least as much as on the canvas.</summary>
    /// <param name="top">The upper edge of the list on the canvas.</param>
    /// <param name="bottom">The lower edge of the list on the canvas.</param>
    public static Stagenode FullRight(float top, float bottom, params IEnumerable<Stagenode> contents) =>
        Build("Right", new(side: 1, top, to: 0, maxScale: Math.Min(MaxHalfScale, Grid.Bar / (bottom - top))), contents);

    /// <summary>Returns a layout for a node that has the whole width of a wide window, such as a bar.</summary>
    /// <param name="height">A height on the canvas that stays where it is.</param>
    public static PagePart Around(float height) => new(side: 0, height, height, WholeScale);

    /// <summary>Paints art in advance in the size that it will have in a half.</summary>
    public static Stagenode PaintAhead(params IEnumerable<Stagenode> art)
    {
        var ahead = Curtain.PaintAhead(art);
        var window = Stage.Current.View.Visible;
        ahead.ArtScale = window.IsWide ? FindScaleOfHalves(window) : 1;
        return ahead;
    }

    /// <summary>The height on the canvas that the window shows at the navigation bar.</summary>
    public float BarOnCanvas => _from + (Grid.Bar - _to) / Place.Scale;

    protected override WidePlace FindPlace(Rect wideWindow)
    {
        var scaleOfHalves = FindScaleOfHalves(wideWindow);
        var scale = Math.Min(_maxScale, scaleOfHalves);
        var x = _side * (Grid.Width * scaleOfHalves + Gap) / 2;
        return new(From: new(0, Canvas.Height / 2 - _from), To: new(x, Canvas.Height / 2 - _to), scale);
    }

    private static float FindScaleOfHalves(Rect wideWindow) => Math.Min(MaxHalfScale, (wideWindow.Width - 2 * Gap) / (2 * Grid.Width));

    private static Stagenode Build(string name, PagePart part, IEnumerable<Stagenode> contents) =>
        new Stagenode(name) { part, new RtlLayout(), contents }.Fill();
}

/// <summary>Makes its node in a <see cref="PagePart"/> reach the navigation bar in wide windows.</summary>
/// <param name="bottom">The node's lower edge on the canvas.</param>
internal sealed class ReachesBar(float bottom = Grid.Bar) : Layout
{
    /// <summary>How much of such a node the open menu's raised button covers.</summary>
    public const float RaisedButton = 40;

    private float _offset;

    private float RoomBelow => Stage.View.Visible.IsWide && Node.GetAbove<PagePart>() is { } part ? part.BarOnCanvas - bottom : 0;

    protected override void Awake() => _offset = Node.OffsetMin.Y;

    protected override void OnEnable()
    {
        base.OnEnable();
        // Lists that open at one of their rows need the height before the end of the frame.
        Arrange();
    }

    protected override void AddToHash(ref HashCode hash) => hash.Add(RoomBelow);

    protected override void Arrange() => Node.OffsetMin = Node.OffsetMin with { Y = _offset - RoomBelow };
}
