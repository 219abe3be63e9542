using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Moves, rotates, scales and fades its node depending on the position of the scroll view above it.</summary>
internal sealed class CustomScrollable : Stagelet
{
    /// <summary>Interpolates between two values. The curve maps the scroll position to a fraction from 0 (bottom) to 1 (top).</summary>
    public sealed record Interpolator<T>(T Bottom, T Top, Curve? Interpolation = null, float Offset = 0)
    {
        internal float GetFraction(float progress) => Math.Clamp((Interpolation ?? Curve.Linear).Evaluate(Offset + progress), 0, 1);
    }

    private ScrollView _view = null!;

    /// <summary>How far the animation extends beyond the start and end of the scroll range, as fractions of that range.</summary>
    public Vector2 Padding { get; init; }
    public Interpolator<Vector2>? Position { get; init; }
    public Interpolator<float>? Rotation { get; init; }
    public Interpolator<Vector2>? Scale { get; init; }
    public Interpolator<float>? Alpha { get; init; }

    protected override void Awake()
    {
        _view = this.GetComponentInParents<ScrollView>() ?? throw new InvalidOperationException($"[CustomScrollable] '{Node.Name}' is not in a scroll view");
        _view.Scrolled += Scroll;
    }

    protected override void OnDestroy() => _view.Scrolled -= Scroll;

    private void Scroll(Vector2 position)
    {
        // A vertical view starts at the top, but its normalised position is counted from the bottom.
        var scrolled = _view.Vertical ? 1 - GetNormalizedPosition(_view, Axis.Vertical) : GetNormalizedPosition(_view, Axis.Horizontal);
        var progress = (Padding.X + scrolled) / (Padding.X + 1 + Padding.Y);
        if (Position is { } place) Node.AnchoredPosition = Vector2.Lerp(place.Bottom, place.Top, place.GetFraction(progress));
        if (Scale is { } scale) Node.Scale = Vector2.Lerp(scale.Bottom, scale.Top, scale.GetFraction(progress));
        if (Rotation is { } rotation) Node.WorldRotation = Mathfx.Clerp(rotation.Bottom, rotation.Top, rotation.GetFraction(progress));
        if (Alpha is { } alpha) ClipProperty.Alpha.Set(Node, float.Lerp(alpha.Bottom, alpha.Top, alpha.GetFraction(progress)));
    }
}
