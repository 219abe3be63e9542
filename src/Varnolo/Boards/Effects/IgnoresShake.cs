using System.Numerics;
using Stagix;

namespace Varnolo.Boards.Effects;

/// <summary>Keeps its node still while a parent shakes, so that numbers stay readable.</summary>
internal sealed class IgnoresShake : Stagelet
{
    protected override void LateUpdate()
    {
        var shake = Vector2.Zero;
        for (var above = Node.Parent; above != null; above = above.Parent) shake += above.DrawOffset;
        Node.DrawOffset = -shake;
    }
}
