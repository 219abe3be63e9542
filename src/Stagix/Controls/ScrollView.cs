using System.Numerics;

namespace Stagix;

/// <summary>
/// Shows a part of something larger. The content, a node below this one, follows the pointer, glides on when it is
/// let go and springs back from beyond its ends.
/// </summary>
public sealed class ScrollView : Stagelet, IPointerDown, IPointerDrag, IPointerWheel
{
    private const float Friction = .135f;
    private const float Spring = 14;
    private const float WheelStep = 160;
    private const float Rest = 8;

    private Vector2 _grip, _lastPosition;
    private bool _isHeld;

    public required Stagenode Content { get; init; }
    public bool Horizontal { get; init; }
    public bool Vertical { get; init; } = true;

    /// <summary>In canvas pixels a second.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>Raised whenever the content has moved.</summary>
    public Action<Vector2>? Scrolled { get; set; }

    /// <summary>0 at the lower left end of the content, 1 at the upper right one.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            var (low, high) = Limits;
            return new(Share(Content.Position.X, low.X, high.X), Share(Content.Position.Y, low.Y, high.Y));
        }
        set
        {
            var (low, high) = Limits;
            MoveTo(high + (low - high) * value);
        }
    }

    // The places of the content's pivot at which its upper right or its lower left end touches the view's.
    private (Vector2 Low, Vector2 High) Limits
    {
        get
        {
            var (view, content) = (Node.Rect, Content.Rect);
            var low = new Vector2(view.XMax - content.XMax, view.YMax - content.YMax);
            var high = new Vector2(view.XMin - content.XMin, view.YMin - content.YMin);

            // Content that is smaller than the view stays at its upper left.
            return (Vector2.Min(low, new(high.X, low.Y)), Vector2.Max(high, new(high.X, low.Y)));
        }
    }

    public void StopMovement() => Velocity = default;

    public void OnPointerDown(Pointer pointer) => StopMovement();

    public void OnDragBegin(Pointer pointer) => (_isHeld, _grip) = (true, Content.Position - Node.ToLocal(pointer.Position));

    public void OnDrag(Pointer pointer)
    {
        if (!_isHeld) return;
        var wanted = _grip + Node.ToLocal(pointer.Position);
        var inside = Clamp(wanted);
        MoveTo(inside + (wanted - inside) * .45f);
    }

    public void OnDragEnd(Pointer pointer) => _isHeld = false;

    public void OnWheel(Pointer pointer, Vector2 steps)
    {
        StopMovement();
        MoveTo(Clamp(Content.Position + new Vector2(steps.X, -steps.Y) * WheelStep));
    }

    protected override void OnEnable() => _lastPosition = Content.Position;

    protected override void LateUpdate()
    {
        var seconds = Stage.Clock.UnscaledDelta;
        if (seconds <= 0) return;
        if (_isHeld)
        {
            Velocity = Vector2.Lerp(Velocity, (Content.Position - _lastPosition) / seconds, Math.Min(1, seconds * 12));
            _lastPosition = Content.Position;
            return;
        }

        var outside = Content.Position - Clamp(Content.Position);
        if (outside != default)
        {
            Velocity = default;
            MoveTo(Content.Position - (outside.Length() < .5f ? outside : outside * Math.Min(1, seconds * Spring)));
        }
        else if (Velocity != default)
        {
            Velocity *= MathF.Pow(Friction, seconds);
            if (Velocity.Length() < Rest) Velocity = default;
            MoveTo(Content.Position + Velocity * seconds);
        }
        _lastPosition = Content.Position;
    }

    private void MoveTo(Vector2 position)
    {
        var before = Content.Position;
        Content.Position = new(Horizontal ? position.X : before.X, Vertical ? position.Y : before.Y);
        if (Content.Position != before) Scrolled?.Invoke(NormalizedPosition);
    }

    private Vector2 Clamp(Vector2 position)
    {
        var (low, high) = Limits;
        return Vector2.Clamp(position, low, high);
    }

    private static float Share(float value, float low, float high) => high - low < .5f ? 1 : (high - value) / (high - low);
}
