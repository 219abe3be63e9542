using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>
/// Resizes the content of the scroll view above it to fit the children of a group, and can fade or shrink them near the view's edges.
/// </summary>
internal sealed class LayoutSizer : Stagelet
{
    /// <summary>A child's value depending on its distance from the view's edge, where the value is <see cref="Low"/>.</summary>
    /// <param name="ProgressPerUnit">How much of the transition takes place within one scene unit.</param>
    public sealed record EdgeEffect(float ProgressPerUnit = 1, float Low = 0, float High = 1, float Power = .5f)
    {
        internal float At(float distance)
        {
            var progress = Math.Clamp(distance * ProgressPerUnit, 0, 1);
            var value = Math.Clamp(float.Lerp(Low, High, progress), 0, 1);
            return MathF.Pow(value, Power);
        }
    }

    private ScrollView _view = null!;
    private bool _needsUpdate;

    public float ExtraSpacing { get; set; }
    public Axis Axis { get; init; } = Axis.Vertical;
    public EdgeEffect? Fade { get; init; }
    public EdgeEffect? Scale { get; init; }
    public required LayoutGroup Layout { get; init; }

    protected override void Awake()
    {
        _view = this.GetComponentInParents<ScrollView>() ?? throw new InvalidOperationException($"[LayoutSizer] '{Node.Name}' is not in a scroll view");
        _view.Scrolled += OnScroll;
    }

    protected override void OnEnable() => _needsUpdate = true;

    protected override void OnChildrenChanged() => _needsUpdate = true;

    protected override void OnDestroy() => _view.Scrolled -= OnScroll;

    protected override void LateUpdate()
    {
        if (!_needsUpdate || Layout.Node.Children.Count == 0) return;
        _needsUpdate = false;
        Layout.Rebuild();
        var length = Layout.Node.Children.Max(GetDistanceToEnd);
        _view.Content.Size = SetAxis(Axis, _view.Content.Size, length + ExtraSpacing);
        UpdateEdge();
    }

    /// <summary>Returns the distance from the upper left corner, where the content starts, to the far end of a child.</summary>
    private float GetDistanceToEnd(Stagenode child)
    {
        var area = Layout.Node.Rect;
        return Axis == Axis.Vertical
            ? area.YMax - (child.Position.Y + child.Rect.YMin)
            : child.Position.X + child.Rect.XMax - area.XMin;
    }

    private void OnScroll(Vector2 position) => UpdateEdge();

    private void UpdateEdge()
    {
        if (Fade == null && Scale == null) return;
        var view = _view.Node.GetWorldBounds();
        foreach (var child in Layout.Node.Children)
        {
            // Measure the child at full size, because the current scale would change its distance from the edge.
            if (Scale != null) child.Scale = Vector2.One;
            var bounds = child.GetWorldBounds();
            var distance = Axis == Axis.Vertical
                ? Math.Min(view.YMax - bounds.YMax, bounds.YMin - view.YMin)
                : Math.Min(view.XMax - bounds.XMax, bounds.XMin - view.XMin);
            if (Fade != null) (child.Get<Group>() ?? child.Add<Group>()).Alpha = Fade.At(distance);
            if (Scale != null) child.Scale = new(Scale.At(distance));
        }
    }
}
