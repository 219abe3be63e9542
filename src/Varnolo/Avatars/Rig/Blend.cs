using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The poses of one node at ratios from 0 to 1, each a <see cref="BlendEnd"/>. Poses in between are interpolated.</summary>
public sealed class Blend(Stagenode affected, BlendEnd origin)
{
    public Blend(Stagenode affected) : this(affected, new(affected)) { }

    /// <summary>The node that the blend moves.</summary>
    public Stagenode Affected { get; } = affected;

    /// <summary>The node's pose at rest.</summary>
    public BlendEnd Origin { get; internal set; } = origin;

    /// <summary>The poses and their ratios, in any order.</summary>
    public IReadOnlyList<(float Ratio, BlendEnd Pose)> Poses { get; set; } = [];

    /// <summary>Which parts of the node's pose the blend changes.</summary>
    public BlendAffect Affects { get; init; } = BlendAffect.All;

    /// <summary>Returns the pose at a ratio. Below the first pose and above the last one, nothing changes.</summary>
    public BlendEnd GetBlendEnd(float ratio)
    {
        (float Ratio, BlendEnd Pose)? nearestBelow = null, nearestAbove = null;
        // Don't use foreach, which would allocate memory for every node in every frame.
        for (var i = 0; i < Poses.Count; i++)
        {
            var other = Poses[i];
            if (other.Ratio.Equals(ratio)) return other.Pose;
            if (other.Ratio < ratio)
            {
                if (nearestBelow == null || other.Ratio > nearestBelow.Value.Ratio) nearestBelow = other;
            }
            else if (nearestAbove == null || other.Ratio < nearestAbove.Value.Ratio) nearestAbove = other;
        }
        if (nearestBelow is not { } below) return nearestAbove is { } first ? first.Pose : BlendEnd.Normal;
        if (nearestAbove is not { } above) return below.Pose;
        return BlendEnd.Lerp(below.Pose, above.Pose, (ratio - below.Ratio) / (above.Ratio - below.Ratio));
    }

    /// <summary>Returns a pose changed by the blend's pose at this ratio.</summary>
    public BlendEnd GetBlended(BlendEnd from, float ratio)
    {
        var end = GetBlendEnd(ratio);
        return new(
            Affects.HasFlag(BlendAffect.Location) ? from.Location + end.Location : from.Location,
            Affects.HasFlag(BlendAffect.Rotation) ? from.Rotation * end.Rotation : from.Rotation,
            Affects.HasFlag(BlendAffect.Scale) ? from.Scale * end.Scale : from.Scale);
    }
}
