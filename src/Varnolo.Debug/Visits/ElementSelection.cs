using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Lets a tester select elements that must be present during a replay. Meanwhile the game runs extremely slowly and doesn't receive
/// any presses, and the tester's input isn't recorded.
/// </summary>
internal sealed class ElementSelection : IDisposable
{
    private const float TimeScale = .02f, MaxRelativeDistance = .05f;

    private static readonly Vector2 MarkSize = new(40);

    private readonly Stage _stage;
    private readonly Action<UITestConfirm> _record;
    private readonly float _originalScale;
    private readonly List<Rect> _boxes = [];

    public ElementSelection(Stage stage, Action<UITestConfirm> record)
    {
        _stage = stage;
        _record = record;
        _originalScale = stage.Clock.Scale;
        stage.Clock.Scale = _originalScale * TimeScale;
        Navigator.IsSuspended = true;
        // End when a scene is unloaded, because the selected elements disappear with it.
        stage.Scenes.Unloaded += OnUnloaded;
    }

    public bool IsOver { get; private set; }

    public void Dispose()
    {
        if (IsOver) return;
        IsOver = true;
        _stage.Clock.Scale = _originalScale;
        Navigator.IsSuspended = false;
        _stage.Scenes.Unloaded -= OnUnloaded;
    }

    /// <summary>Selects the pressed element. Returns true for input that must not reach the game.</summary>
    public bool TakeInput(InputReport report)
    {
        if (report.Kind == InputKind.Press) Choose(report.Position);
        return report.Kind is InputKind.Press or InputKind.Wheel;
    }

    public void Draw(DrawList list)
    {
        foreach (var box in _boxes) list.Sprite(ProbexResources.View, box, Color.White);
    }

    /// <summary>Records a check that the elements at this position are present, and marks one of them on the screen.</summary>
    private void Choose(Vector2 world)
    {
        var check = UITestConfirm.OnRecord(_stage, world);
        _record(check);
        // Mark the largest element at this position that fits into the window and isn't marked yet. If there is none, mark just the position.
        var window = _stage.View.Visible.Size;
        var largest = _stage.Input.FindNodes(world)
            .Select(BoxOf)
            .Where(box => box.Width <= window.X && box.Height <= window.Y && !_boxes.Exists(other => IsAlike(box, other, window)))
            .OrderByDescending(static box => box.Size.LengthSquared())
            .FirstOrDefault();
        _boxes.Add(largest.Width > 0 ? largest : Rect.Around(world * Canvas.PixelsPerUnit, MarkSize));
    }

    /// <summary>Whether two boxes are at almost the same place and have almost the same size.</summary>
    private static bool IsAlike(Rect a, Rect b, Vector2 window)
    {
        var lowDistance = Vector2.Distance(new(a.XMin, a.YMin), new(b.XMin, b.YMin));
        var highDistance = Vector2.Distance(new(a.XMax, a.YMax), new(b.XMax, b.YMax));
        return (lowDistance + highDistance) / window.Length() < MaxRelativeDistance;
    }

    private static Rect BoxOf(Stagenode node)
    {
        var low = node.ToWorld(new(node.Rect.XMin, node.Rect.YMin)) * Canvas.PixelsPerUnit;
        var high = node.ToWorld(new(node.Rect.XMax, node.Rect.YMax)) * Canvas.PixelsPerUnit;
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private void OnUnloaded(Scene scene) => Dispose();
}
