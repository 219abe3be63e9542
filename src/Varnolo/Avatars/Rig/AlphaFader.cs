using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Fades the shape on its node according to the difference in height between two other nodes.</summary>
public sealed class AlphaFader(Stagenode transform1, Stagenode transform2) : RigStagelet
{
    public float Multiplier { get; init; } = 1;

    /// <summary>The distance up to which the shape stays invisible, in tenths of a scene unit.</summary>
    public float Threshold { get; init; } = 1;

    public float Offset { get; init; }

    protected override void Update()
    {
        if (Node.Get<AvatarShape>() is not { } shape) return;
        var distance = Math.Abs(transform1.WorldPosition.Y - transform2.WorldPosition.Y + Offset);
        shape.Color = shape.Color with { A = Math.Clamp(Multiplier * (distance - Threshold / 10), 0, 1) };
    }
}
