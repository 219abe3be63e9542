using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The poses of one node at ratios from 0 to 1, each a <see cref="BlendEnd"/>. Poses in between are interpolated.</summary>
public sealed partial class Blend(Stagenode affected, BlendEnd origin)
{
    public Blend(Stagenode affected) : this(affected, new(affected)) { }

    /// <summary>The node that the blend moves.</summary>
    public Stagenode Affected { get; } = affected;

    /// <summary>The node's pose at rest.</summary>
    public BlendEnd Origin { get; private set; } = origin;

    /// <summary>The poses by ratio.</summary>
    public OvrinaU.DictumFB BlendEnds { get; init; } = new();

    /// <summary>Which parts of the node's pose the blend changes.</summary>
    public BlendAffect Affects { get; init; } = BlendAffect.All;

    /// <summary>Makes all blends look up their poses faster. Only for the game, because avatar editors couldn't save changed poses then.</summary>
    public static void Optimize() => OvrinaU.DictumFB.Optimize = true;

    internal static bool IsOptimized => OvrinaU.DictumFB.Optimize;

    /// <summary>Returns the pose at a ratio. Below the first pose and above the last one, nothing changes.</summary>
    public BlendEnd GetBlendEnd(float ratio)
    {
        if (HasKeyAt(ratio)) return BlendEnds.Get(ratio);

        float? nearestBelow = null, nearestAbove = null;
        foreach (var key in BlendEnds.Keys)
        {
            if (key < ratio) nearestBelow = Math.Max(key, nearestBelow ?? key);
            else nearestAbove = Math.Min(key, nearestAbove ?? key);
        }
        if (nearestBelow is not { } below) return nearestAbove is { } first ? BlendEnds.Get(first) : BlendEnd.Normal;
        if (nearestAbove is not { } above) return BlendEnds.Get(below);
        return BlendEnd.Lerp(BlendEnds.Get(below), BlendEnds.Get(above), (ratio - below) / (above - below));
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

    public bool HasKeyAt(float ratio) => BlendEnds.ContainsKey(ratio);
}
