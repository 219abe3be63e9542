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

    /// <summary>The poses by ratio.</summary>
    public OvrinaU.DictumFB BlendEnds { get; init; } = new();

    /// <summary>Which parts of the node's pose the blend changes.</summary>
    public BlendAffect Affects { get; init; } = BlendAffect.All;

    /// <summary>Tells all blends that their poses no longer change. Only for the game, because avatar editors couldn't save changed poses then.</summary>
    public static void Optimize() => OvrinaU.DictumFB.Optimize = true;

    /// <summary>Returns the pose at a ratio. Below the first pose and above the last one, nothing changes.</summary>
    public BlendEnd GetBlendEnd(float ratio)
    {
        OvrinaU.DictumPairFB? nearestBelow = null, nearestAbove = null;
        foreach (var pair in BlendEnds.Pairs)
        {
            if (pair.Key.Equals(ratio)) return pair.Value;
            if (pair.Key < ratio)
            {
                if (nearestBelow == null || pair.Key > nearestBelow.Value.Key) nearestBelow = pair;
            }
            else if (nearestAbove == null || pair.Key < nearestAbove.Value.Key) nearestAbove = pair;
        }
        if (nearestBelow is not { } below) return nearestAbove is { } first ? first.Value : BlendEnd.Normal;
        if (nearestAbove is not { } above) return below.Value;
        return BlendEnd.Lerp(below.Value, above.Value, (ratio - below.Key) / (above.Key - below.Key));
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

    /// <summary>Moves the node from its pose at rest.</summary>
    public void DisplayBlend(float ratio) => GetBlended(Origin, ratio).Apply(Affected);

    /// <summary>Moves the node from its current pose, which another blend has set.</summary>
    public void DisplayBlendAdditive(float ratio) => GetBlended(new(Affected), ratio).Apply(Affected);

    /// <summary>Returns the node to its pose at rest.</summary>
    public void DisplayOrigin() => Origin.Apply(Affected);
}
