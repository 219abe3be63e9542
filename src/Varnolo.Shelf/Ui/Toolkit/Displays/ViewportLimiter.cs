using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Keeps its node at its parent's position, but within a viewport. At the edge, an arrow points towards the parent.</summary>
internal sealed class ViewportLimiter : Stagelet
{
    private const float Apart = .01f, Aside = .1f;

    public required Stagenode Viewport { get; init; }
    public required Stagenode DirectionPanel { get; init; }

    /// <summary>The distance from the node to its arrow, in scene units.</summary>
    public float OffsetAmount { get; init; }

    protected override void LateUpdate()
    {
        if (Node.Parent is not { } parent) return;
        Span<Vector2> corners = stackalloc Vector2[4];
        Viewport.GetWorldCorners(corners);
        var least = corners[0];
        var most = corners[0];
        foreach (var corner in corners)
        {
            least = Vector2.Min(least, corner);
            most = Vector2.Max(most, corner);
        }

        Node.WorldPosition = Vector2.Clamp(parent.WorldPosition, least, most);
        var way = Node.WorldPosition - parent.WorldPosition;
        DirectionPanel.Active = way.Length() > Apart;
        var direction = new Vector2(Math.Abs(way.X) < Aside ? 0 : MathF.Sign(way.X), Math.Abs(way.Y) < Aside ? 0 : MathF.Sign(way.Y));
        DirectionPanel.WorldPosition = Node.WorldPosition - OffsetAmount * direction;
        if (direction != default) DirectionPanel.WorldRotation = float.RadiansToDegrees(MathF.Atan2(-direction.X, direction.Y));
    }
}
