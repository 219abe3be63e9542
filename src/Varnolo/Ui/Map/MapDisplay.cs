using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Map;

/// <summary>The whole map: the scenery, the strip of islands that scrolls in front of it, and the marker for the next goal.</summary>
internal sealed partial class MapDisplay : Stagelet
{
    private const float NextGoalMargin = 240;

    private readonly Scenery _scenery = new();
    private readonly Stagenode _strip;
    private readonly ScrollView _view;
    private readonly Scroller _scroller;
    private readonly Picture _face = new();

    /// <summary>The number of seconds until the map scrolls to the next goal, or null if no scroll is pending.</summary>
    private float? _scrollDelay;

    public MapDisplay(NodeReferences references)
    {
        References = references;
        Pool = new(references);
        Marker = new(OpenNextGoal, references.OpenStarChest);
        Face = new("Face", Rect.Around(0, 0, MapPositions.FaceSize, MapPositions.FaceSize)) { _face };
        WonAnimation = new(this);
        Portal = new(references);
        var portal = Portal.Build();
        portal.Anchor = new(0, .5f);
        portal.AnchoredPosition = MapPositions.Portal;
        _strip = new Stagenode("Strip", Rect.Around(0, -8, MapPositions.Length, 1400))
        {
            Marker.Light,
            portal,
            new Stagenode("Segments", Rect.Around(0, 0, MapPositions.Length, 1400)) { Pool },
            Marker.Build(),
            Face,
        };
        _strip.SnapsToPixels = true;
        _strip.Anchor = new(0, .5f);
        _strip.Pivot = new(0, .5f);
        // Positions on the strip are relative to the middle of its left edge.
        Face.Anchor = new(0, .5f);
        Marker.Light.Anchor = new(0, .5f);
        Marker.Node.Anchor = new(0, .5f);
        _view = new() { Content = _strip, Horizontal = true, Vertical = false, ApproachRate = 6, Scrolled = _ => OnScrolled() };
        _scroller = new(_view);
    }

    public NodeReferences References { get; }
    public NodesPool Pool { get; }
    public NextGoalMarker Marker { get; }

    /// <summary>The player's face beside the next level.</summary>
    public Stagenode Face { get; }

    public LevelWonAnimation WonAnimation { get; }

    public PortalDisplay Portal { get; }

    public Sprite? Portrait { get => _face.Sprite; set => _face.Sprite = value; }

    private float ViewLeft => -_strip.AnchoredPosition.X;

    /// <summary>The width of the view, in the strip's coordinates.</summary>
    private float ViewWidth => ToStripWidth(Stage.View.Visible.Width);

    /// <summary>The centre of the view, as a position on the strip.</summary>
    private float ViewCenter => ViewLeft + ViewWidth / 2;

    private NextGoal Next => NextGoal.Of(References.Progress);

    public Stagenode Build() => new("Map")
    {
        this,
        new Stagenode("Scenery") { _scenery }.Fill(),
        AtMapScale(new("View") { _view, _scroller, _strip }),
        new TapSparks().Build(),
        AtMapScale(new("Flight") { WonAnimation }),
        new Stagenode("Painted ahead") { new MapArtPreloader(() => (int)MapPositions.SegmentAt(ViewCenter)) }.Fill(),
    };

    /// <summary>Updates the map after the saved progress has changed.</summary>
    public void Refresh()
    {
        Pool.LevelStateChanged();
        ShowCurrentState();
    }

    public SagaNode? NodeOn(int level) => Pool.GetNodeOnLevel(level).Data;

    /// <summary>Converts a position on the strip to world coordinates.</summary>
    public Vector2 WorldOf(Vector2 position) => _strip.ToWorld(position);

    /// <summary>Centres the view on a position on the strip, without an animation.</summary>
    public void CenterOn(float x)
    {
        _view.StopMovement();
        _strip.AnchoredPosition = _strip.AnchoredPosition with { X = -FindViewLeft(x, ViewWidth) };
    }

    /// <summary>Scrolls to the next goal, or jumps there if it is far away.</summary>
    /// <param name="delay">How long to wait first, in seconds.</param>
    public void SmoothScrollToCurrentMapNode(float delay = 0)
    {
        if (delay > 0)
        {
            _scrollDelay = delay;
            return;
        }
        // Only levels near the view have a node. The portal is right behind the last level.
        var level = Math.Min(Next.Level, MapPositions.MaxLevel);
        if (NodeOn(level) == null) CenterOn(Next.Place.X);
        else _scroller.SmoothScrollTo(Marker.Node);
    }

    /// <summary>Lowers the next level's island, as if under the weight of the player's face.</summary>
    /// <param name="depth">In canvas pixels.</param>
    internal void Dip(float depth)
    {
        Pool.Dip = depth;
        Marker.Node.DrawOffset = new Vector2(0, -depth) / Canvas.PixelsPerUnit;
    }

    /// <summary>Shows the current state, undoing any changes made by an animation.</summary>
    internal void ShowCurrentState()
    {
        for (var level = Pool.CurrentMin; level <= Pool.CurrentMax; level++) NodeOn(level)?.Graphics.PreviousLook = null;
        Pool.Light(LitRoad.Of(References.Progress));
        Marker.MoveTo(Next);
        Face.AnchoredPosition = MapPositions.FaceOf(Next);
        Portal.UpdateDisplay();
    }

    protected override void Start()
    {
        CenterOn(Next.Place.X);
        ShowCurrentState();
    }

    protected override void OnEnable() => AdaptToWindow();

    protected override void LateUpdate() => AdaptToWindow();

    protected override void Update()
    {
        // Cancel the scroll if the player touches the map.
        if (Stage.Input.Pointer.IsDown) _scrollDelay = null;
        if (_scrollDelay == null) return;
        _scrollDelay -= Stage.Clock.UnscaledDelta;
        if (_scrollDelay > 0) return;
        _scrollDelay = null;
        SmoothScrollToCurrentMapNode();
    }

    /// <summary>Makes the map as large as the window. Unlike <see cref="FillsWindow"/>, this lets the map slide with its menu.</summary>
    private void AdaptToWindow()
    {
        var windowSize = Stage.View.Visible.Size;
        var previousSize = Node.Size;
        if (windowSize == previousSize) return;
        Node.Size = windowSize;
        if (windowSize.X != previousSize.X) RestoreCenter(previousViewWidth: ToStripWidth(previousSize.X));
    }

    /// <summary>Returns the left edge of a view that is centred on a position, or as near to it as the ends of the map allow.</summary>
    private static float FindViewLeft(float center, float viewWidth) => Math.Clamp(center - viewWidth / 2, 0, MapPositions.Length - viewWidth);

    /// <summary>Centres the view on the same position as before the window was resized, unless that would hide the next goal.</summary>
    private void RestoreCenter(float previousViewWidth)
    {
        // Near the ends of the map, the next goal wasn't in the middle although the view was centred on it.
        if (Math.Abs(ViewLeft - FindViewLeft(Next.Place.X, previousViewWidth)) < 1)
        {
            CenterOn(Next.Place.X);
            return;
        }
        var center = ViewLeft + previousViewWidth / 2;
        var wasNextVisible = Math.Abs(Next.Place.X - center) < previousViewWidth / 2;
        CenterOn(wasNextVisible ? KeepNextVisible(center) : center);
    }

    /// <summary>Converts a width in the window to the strip's coordinates. The map is drawn smaller, so more of the strip is visible.</summary>
    private static float ToStripWidth(float windowWidth) => windowWidth / MapPositions.Scale;

    /// <summary>Returns the nearest centre of the view at which the next goal is visible, with a margin.</summary>
    private float KeepNextVisible(float center)
    {
        var maxDistance = ViewWidth / 2 - NextGoalMargin;
        return Math.Clamp(center, Next.Place.X - maxDistance, Next.Place.X + maxDistance);
    }

    /// <summary>Makes a node fill the window at the scale of the map.</summary>
    internal static Stagenode AtMapScale(Stagenode node)
    {
        // The map is drawn smaller, so the node must be larger than the window. It extends by the same amount on all sides.
        const float sizeInWindows = 1 / MapPositions.Scale;
        const float overhang = (sizeInWindows - 1) / 2;
        node.Fill();
        node.AnchorMin = new(-overhang);
        node.AnchorMax = new(1 + overhang);
        node.Scale = new(MapPositions.Scale);
        node.ArtScale = MapPositions.Scale;
        return node;
    }

    private void OpenNextGoal()
    {
        if (Next.IsPortal) Portal.OnTapPortal();
        else if (Next.IsChest) References.OpenChest(Next.Level);
        else References.OpenLevel(Next.Level);
    }

    private void OnScrolled()
    {
        Pool.MapMovedTo(ViewLeft, ViewWidth);
        _scenery.Show(ViewCenter);
    }
}
