using System.Numerics;
using Stagix;

namespace Varnolo.Boards.Effects;

/// <summary>Keeps its node still while a parent shakes, so that numbers stay readable.</summary>
internal sealed class IgnoresShake : Stagelet
{
    protected override void LateUpdate()
    {
        var shake = Vector2.Zero;
        for (var ancestor = Node.Parent; ancestor != null; ancestor = ancestor.Parent) shake += ancestor.DrawOffset;
        Node.DrawOffset = -shake;
    }
}
