using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Keeps its node at its parent's position, but within a viewport. At the edge, an arrow points towards the parent.</summary>
internal sealed class ViewportLimiter : Stagelet
{
    private const float MinArrowDistance = .01f, MinAxisDistance = .1f;

    public required Stagenode Viewport { get; init; }
    public required Stagenode DirectionPanel { get; init; }

    /// <summary>The distance from the node to its arrow, in scene units.</summary>
    public float OffsetAmount { get; init; }

    protected override void LateUpdate()
    {
        if (Node.Parent is not { } parent) return;
        Span<Vector2> corners = stackalloc Vector2[4];
        Viewport.GetWorldCorners(corners);
        var min = corners[0];
        var max = corners[0];
        foreach (var corner in corners)
        {
            min = Vector2.Min(min, corner);
            max = Vector2.Max(max, corner);
        }

        Node.WorldPosition = Vector2.Clamp(parent.WorldPosition, min, max);
        var offset = Node.WorldPosition - parent.WorldPosition;
        DirectionPanel.Active = offset.Length() > MinArrowDistance;
        var direction = new Vector2(
            Math.Abs(offset.X) < MinAxisDistance ? 0 : MathF.Sign(offset.X),
            Math.Abs(offset.Y) < MinAxisDistance ? 0 : MathF.Sign(offset.Y));
        DirectionPanel.WorldPosition = Node.WorldPosition - OffsetAmount * direction;
        if (direction != default) DirectionPanel.WorldRotation = float.RadiansToDegrees(MathF.Atan2(-direction.X, direction.Y));
    }
}
