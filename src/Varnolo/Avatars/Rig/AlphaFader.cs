using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Fades in the shape on its node as two other nodes move apart vertically.</summary>
public sealed class AlphaFader(Stagenode transform1, Stagenode transform2) : RigStagelet
{
    /// <summary>How much the opacity increases per scene unit.</summary>
    public float Multiplier { get; init; } = 1;

    /// <summary>The distance up to which the shape stays invisible, in tenths of a scene unit.</summary>
    public float Threshold { get; init; } = 1;

    /// <summary>Added to the distance, for nodes that aren't at the same height at first.</summary>
    public float Offset { get; init; }

    protected override void Update()
    {
        if (Node.Get<AvatarShape>() is not { } shape) return;
        var distance = Math.Abs(transform1.WorldPosition.Y - transform2.WorldPosition.Y + Offset);
        var invisibleDistance = Threshold / 10;
        shape.Color = shape.Color with { A = Math.Clamp(Multiplier * (distance - invisibleDistance), 0, 1) };
    }
}
