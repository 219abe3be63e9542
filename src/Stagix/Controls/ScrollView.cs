using System.Numerics;

namespace Stagix;

/// <summary>
/// Shows part of a larger child node. This content follows the pointer, glides on when released and springs back if pulled beyond its ends. Initially, its top
/// left corner is visible.
/// </summary>
public sealed class ScrollView : Layout, IPointerDrag, IPointerWheel
{
    private const float WheelStep = 180;
    private const float WheelRate = 14;

    // How quickly the speed adapts to the pointer's. It is fast enough for a short flick, and for the content to stop if the player pauses before releasing it.
    private const float FollowRate = 22;

    /// <summary>If the content glides faster than this, a press only stops it. In canvas pixels per second.</summary>
    public const float FastGlide = 250;

    private Vector2 _grabOffset, _lastDragPosition;
    private Vector2? _target;
    private float _approachRate;
    private (Rect, Rect) _lastSizes;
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

    /// <summary>The speed of the content, in canvas pixels per second.</summary>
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
            return new(Share(Content.Position.X, low.X, high.X, 0), Share(Content.Position.Y, low.Y, high.Y, 1));
        }
        set
        {
            _target = null;
            MoveTo(PositionAt(value));
        }
    }

    // The positions of the content's pivot at both ends. Low aligns the upper right corners of the content and the view, High the lower left ones.
    private (Vector2 Low, Vector2 High) Limits
    {
        get
        {
            var view = Node.Rect;
            var content = Content.Rect;
            var low = new Vector2(view.XMax - content.XMax, view.YMax - content.YMax);
            var high = new Vector2(view.XMin - content.XMin, view.YMin - content.YMin);

            // Content that is smaller than the view stays at its upper left.
            return (Vector2.Min(low, new(high.X, low.Y)), Vector2.Max(high, new(high.X, low.Y)));
        }
    }

    public void StopMovement() => Velocity = default;

    /// <summary>Glides to a normalised position. A touch stops the movement.</summary>
    public void ScrollTo(Vector2 position)
    {
        Velocity = default;
        _target = PositionAt(position);
        _approachRate = ApproachRate;
    }

    /// <summary>
    /// Scrolls by a distance from the current target or, if there is none, the current position. Stops at the ends unless
    /// <see cref="IsUnbounded"/> is set.
    /// </summary>
    public void ScrollBy(Vector2 distance)
    {
        var target = Clamp((_target ?? Content.Position) + distance);
        StopMovement();
        _target = target;
        _approachRate = WheelRate;
    }

    public bool TakesPress(Pointer pointer)
    {
        var wasFast = Velocity.Length() > FastGlide;
        StopMovement();
        return wasFast;
    }

    public void OnDragBegin(Pointer pointer)
    {
        var inside = Clamp(Content.Position);
        _grabOffset = inside + Unstretch(Content.Position - inside) - Node.ToLocal(pointer.Position);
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
        var direction = new Vector2(Vertical || steps.X != 0 ? -steps.X : steps.Y, -steps.Y);
        ScrollBy(direction * WheelStep);
    }

    protected override void Awake()
    {
        // Keep the beginning of the content in place when it grows.
        var pivot = Content.Pivot;
        Content.Pivot = new(Horizontal && pivot.X == .5f ? 0 : pivot.X, Vertical && pivot.Y == .5f ? 1 : pivot.Y);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _isDragged = false;
        StopMovement();
    }

    protected override void LateUpdate()
    {
        var seconds = Stage.Clock.UnscaledDelta;
        if (seconds <= 0) return;
        var position = Content.Position;
        if (_isDragged)
        {
            Velocity = HasInertia ? Vector2.Lerp(Velocity, (position - _lastDragPosition) / seconds, 1 - MathF.Exp(-FollowRate * seconds)) : default;
            _lastDragPosition = position;
        }
        else if (_target is { } target)
        {
            position = Vector2.Lerp(target, position, MathF.Exp(-_approachRate * seconds));
            if (Vector2.Distance(position, target) < .5f)
            {
                position = target;
                _target = null;
            }
            MoveTo(position);
        }
        else
        {
            var (low, high) = IsUnbounded ? (new(float.MinValue), new(float.MaxValue)) : Limits;
            var (x, speedX) = ScrollAxis.Advance(position.X, Velocity.X, low.X, high.X, Slide, seconds);
            var (y, speedY) = ScrollAxis.Advance(position.Y, Velocity.Y, low.Y, high.Y, Slide, seconds);
            Velocity = new(Horizontal ? speedX : 0, Vertical ? speedY : 0);
            MoveTo(new(x, y));
        }
    }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Node.Rect);
        hash.Add(Content.Rect);
        hash.Add(Content.Position);
    }

    protected override void Arrange()
    {
        // If a change of size has left the content beyond its end, move it back immediately. It only springs back after being pulled.
        var sizes = (Node.Rect, Content.Rect);
        if (sizes != _lastSizes && !_isDragged && Clamp(Content.Position) is var inside && inside != Content.Position)
        {
            StopMovement();
            MoveTo(inside);
        }
        _lastSizes = sizes;
        Scrolled?.Invoke(NormalizedPosition);
    }

    private void MoveTo(Vector2 position)
    {
        var before = Content.Position;
        position = new(Horizontal ? position.X : before.X, Vertical ? position.Y : before.Y);
        if (position != before) Content.Position = position;
    }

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

    private static float Share(float value, float low, float high, float fallback) =>
        high - low < .5f ? fallback : (high - value) / (high - low);
}
