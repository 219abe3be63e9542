using System.Numerics;

namespace Stagix;

/// <summary>
/// Shows part of a larger child node. This content follows the pointer, glides on when released and springs back if pulled beyond its ends. Initially, its top
/// left corner is visible.
/// </summary>
public sealed class ScrollView : Layout, IPointerDrag, IPointerWheel
{
    /// <summary>How far one step of the mouse wheel scrolls, in canvas pixels.</summary>
    private const float WheelStep = 180;

    /// <summary>How fast the content moves to its new position after a step of the wheel. See <see cref="ApproachRate"/>.</summary>
    private const float WheelRate = 14;

    /// <summary>The distance from its target at which approaching content jumps there, in canvas pixels.</summary>
    private const float ArrivalDistance = .5f;

    // How quickly the speed adapts to the pointer's. It is fast enough for a short flick, and for the content to stop if the player pauses before releasing it.
    private const float FollowRate = 22;

    /// <summary>If the content glides faster than this, a press only stops it. In canvas pixels per second.</summary>
    public const float FastGlide = 250;

    /// <summary>The position that the content would have without resistance, relative to the pointer that drags it.</summary>
    private Vector2 _grabOffset;
    private Vector2 _lastDragPosition;

    /// <summary>Where the content is moving by itself, or null if it is dragged, glides freely or is at rest.</summary>
    private Vector2? _target;
    private float _approachRate;
    private (Rect, Rect) _lastSizes;
    private Rect _window;

    /// <summary>The scroll position from before the window was resized, during the frame that adapts to it. Otherwise null.</summary>
    private Vector2? _positionToKeep;
    private bool _isDragged;

    public required Stagenode Content { get; set; }
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content keeps gliding when released.</summary>
    public bool HasInertia { get; set; } = true;

    /// <summary>The fraction of its speed that gliding content keeps after a second, from 0 to 1.</summary>
    public float Slide { get; set; } = .135f;

    /// <summary>How fast the content moves to the target of <see cref="ScrollTo"/>.</summary>
    public float ApproachRate { get; set; } = WheelRate;

    /// <summary>Whether the content is moving to a target, rather than gliding freely.</summary>
    public bool IsApproaching => _target != null;

    /// <summary>Whether the content can move beyond its ends, for lists that manage their ends themselves.</summary>
    public bool IsUnbounded { get; set; }

    /// <summary>The speed of the content, in canvas pixels per second. If it is set, the content no longer moves to its target.</summary>
    public Vector2 Velocity
    {
        get;
        set
        {
            field = value;
            _target = null;
        }
    }

    /// <summary>Called when the content first appears, and once per frame if it has moved or changed its size for any reason.</summary>
    public Action<Vector2>? Scrolled { get; set; }

    /// <summary>The scroll position: 0 at the lower left end of the content, 1 at the upper right end.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            var (low, high) = Limits;
            var position = Content.Position;
            return new Vector2(Share(position.X, low.X, high.X, fallback: 0), Share(position.Y, low.Y, high.Y, fallback: 1));
        }
        set
        {
            _target = null;
            MoveTo(PositionAt(value));
        }
    }

    /// <summary>The lowest and highest position that the content can have.</summary>
    private (Vector2 Low, Vector2 High) Limits
    {
        get
        {
            var view = Node.Rect;
            var content = Content.Rect;
            // The content's position when it is scrolled to each of its ends.
            var xAtLeftEnd = view.XMin - content.XMin;
            var xAtRightEnd = view.XMax - content.XMax;
            var yAtTopEnd = view.YMax - content.YMax;
            var yAtBottomEnd = view.YMin - content.YMin;

            // Content that is smaller than the view can't move. It stays at the left and at the top.
            if (xAtRightEnd > xAtLeftEnd) xAtRightEnd = xAtLeftEnd;
            if (yAtBottomEnd < yAtTopEnd) yAtBottomEnd = yAtTopEnd;
            // Content moves to the left to show its right end, and down to show its top.
            return (Low: new Vector2(xAtRightEnd, yAtTopEnd), High: new Vector2(xAtLeftEnd, yAtBottomEnd));
        }
    }

    public void StopMovement() => Velocity = default;

    /// <summary>Glides to a normalised position. A touch stops the movement.</summary>
    public void ScrollTo(Vector2 position) => BeginApproach(PositionAt(position), ApproachRate);

    /// <summary>
    /// Scrolls by a distance from the current target or, if there is none, the current position. Stops at the ends unless
    /// <see cref="IsUnbounded"/> is set.
    /// </summary>
    public void ScrollBy(Vector2 distance)
    {
        var start = _target ?? Content.Position;
        BeginApproach(Clamp(start + distance), WheelRate);
    }

    /// <summary>Called for each press, which stops the content. Returns true if it was gliding fast: the press then has no other effect.</summary>
    public bool TakesPress(Pointer pointer)
    {
        var wasFast = Velocity.Length() > FastGlide;
        StopMovement();
        return wasFast;
    }

    public void OnDragBegin(Pointer pointer)
    {
        var inside = Clamp(Content.Position);
        var pulledPosition = inside + Unstretch(Content.Position - inside);
        _grabOffset = pulledPosition - Node.ToLocal(pointer.Position);
        _isDragged = true;
        _lastDragPosition = Content.Position;
    }

    public void OnDrag(Pointer pointer)
    {
        if (!_isDragged) return;
        var pulledPosition = _grabOffset + Node.ToLocal(pointer.Position);
        var inside = Clamp(pulledPosition);
        MoveTo(inside + Stretch(pulledPosition - inside));
    }

    public void OnDragEnd(Pointer pointer) => _isDragged = false;

    public void OnWheel(Pointer pointer, Vector2 steps)
    {
        // A vertical wheel also scrolls content that only moves sideways.
        var turnsSideways = !Vertical && steps.X == 0;
        var direction = new Vector2(turnsSideways ? steps.Y : -steps.X, -steps.Y);
        ScrollBy(direction * WheelStep);
    }

    protected override void Awake()
    {
        // Keep the beginning of the content in place when it grows, unless the caller has chosen another pivot.
        var pivot = Content.Pivot;
        if (Horizontal && pivot.X == .5f) pivot.X = 0;
        if (Vertical && pivot.Y == .5f) pivot.Y = 1;
        Content.Pivot = pivot;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _window = Stage.View.Visible;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _isDragged = false;
        StopMovement();
    }

    protected override void LateUpdate()
    {
        // The content is still arranged for the previous window.
        _positionToKeep = Stage.View.Visible == _window ? null : NormalizedPosition;
        _window = Stage.View.Visible;
        var seconds = Stage.Clock.UnscaledDelta;
        if (seconds <= 0) return;
        if (_isDragged) MeasureDrag(seconds);
        else if (_target != null) Approach(_target.Value, seconds);
        else Glide(seconds);
    }

    /// <summary>Measures how fast the player moves the content, so that it continues at that speed when released.</summary>
    private void MeasureDrag(float seconds)
    {
        var position = Content.Position;
        var dragVelocity = (position - _lastDragPosition) / seconds;
        Velocity = HasInertia ? Vector2.Lerp(Velocity, dragVelocity, 1 - MathF.Exp(-FollowRate * seconds)) : default;
        _lastDragPosition = position;
    }

    private void BeginApproach(Vector2 target, float rate)
    {
        StopMovement();
        _target = Restrict(target);
        _approachRate = rate;
    }

    private void Approach(Vector2 target, float seconds)
    {
        var position = Vector2.Lerp(target, Content.Position, MathF.Exp(-_approachRate * seconds));
        if (Vector2.Distance(position, target) < ArrivalDistance)
        {
            position = target;
            _target = null;
        }
        MoveTo(position);
    }

    private void Glide(float seconds)
    {
        var position = Content.Position;
        var (low, high) = IsUnbounded ? (new(float.MinValue), new(float.MaxValue)) : Limits;
        var (x, speedX) = ScrollAxis.Advance(position.X, Velocity.X, low.X, high.X, Slide, seconds);
        var (y, speedY) = ScrollAxis.Advance(position.Y, Velocity.Y, low.Y, high.Y, Slide, seconds);
        Velocity = new Vector2(Horizontal ? speedX : 0, Vertical ? speedY : 0);
        MoveTo(new Vector2(x, y));
    }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Node.Rect);
        hash.Add(Content.Rect);
        hash.Add(Content.Position);
    }

    protected override void Arrange()
    {
        var sizes = (Node.Rect, Content.Rect);
        if (sizes != _lastSizes && !_isDragged)
        {
            if (_positionToKeep is { } position) NormalizedPosition = position;
            else ReturnInside();
        }
        _lastSizes = sizes;
        Scrolled?.Invoke(NormalizedPosition);
    }

    /// <summary>Moves content immediately if a change of size has left it beyond its end. It only springs back after being pulled.</summary>
    private void ReturnInside()
    {
        var inside = Clamp(Content.Position);
        if (inside == Content.Position) return;
        StopMovement();
        MoveTo(inside);
    }

    private void MoveTo(Vector2 position)
    {
        var restricted = Restrict(position);
        if (restricted != Content.Position) Content.Position = restricted;
    }

    /// <summary>Returns the position that the content can reach by moving only in the directions in which it scrolls.</summary>
    private Vector2 Restrict(Vector2 position) => new(Horizontal ? position.X : Content.Position.X, Vertical ? position.Y : Content.Position.Y);

    private Vector2 PositionAt(Vector2 normalized)
    {
        var (low, high) = Limits;
        return high + (low - high) * normalized;
    }

    private Vector2 Clamp(Vector2 position)
    {
        var (low, high) = Limits;
        return IsUnbounded ? position : Vector2.Clamp(position, low, high);
    }

    private Vector2 Stretch(Vector2 pull) => new(ScrollAxis.Stretch(pull.X, Node.Size.X), ScrollAxis.Stretch(pull.Y, Node.Size.Y));

    private Vector2 Unstretch(Vector2 distance) => new(ScrollAxis.Unstretch(distance.X, Node.Size.X), ScrollAxis.Unstretch(distance.Y, Node.Size.Y));

    /// <summary>Returns how far a position is from the high end to the low one, from 0 to 1.</summary>
    /// <param name="fallback">Returned if the content can't move.</param>
    private static float Share(float position, float low, float high, float fallback)
    {
        var range = high - low;
        return range < .5f ? fallback : (high - position) / range;
    }
}
