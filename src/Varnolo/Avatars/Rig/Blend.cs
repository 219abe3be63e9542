using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The poses of one node at ratios from 0 to 1. Poses in between are interpolated.</summary>
public sealed partial class Blend(Stagenode affected, BlendEnd origin)
{
    public Blend(Stagenode affected) : this(affected, new(affected)) { }

    public Stagenode Affected { get; } = affected;

    /// <summary>The node's pose at rest.</summary>
    public BlendEnd Origin { get; private set; } = origin;

    /// <summary>The poses by ratio.</summary>
    public OvrinaU.DictumFB BlendEnds { get; init; } = new();

    public BlendAffect Affects { get; init; } = BlendAffect.All;

    /// <summary>Speeds up all blends for the game. Editors need the slower form, which can be saved.</summary>
    public static void Optimize() => OvrinaU.DictumFB.Optimize = true;

    public BlendEnd GetBlendEnd(float ratio)
    {
        if (HasKeyAt(ratio)) return BlendEnds.Get(ratio);
        if (BlendEnds.Keys.Count == 0) return BlendEnd.Normal;
        if (BlendEnds.Keys is [var only]) return BlendEnds.Get(only);
        var left = GetLeftBlendEndRatio(ratio, fallback: true);
        var right = GetRightBlendEndRatio(ratio, fallback: true);
        // Below the first pose and above the last one, both are the same.
        var progress = left == right ? 0 : (ratio - left) / (right - left);
        return BlendEnd.Lerp(BlendEnds.Get(left), BlendEnds.Get(right), progress);
    }

    /// <summary>Returns the ratio of the nearest pose below the given ratio, or 0 if there is none.</summary>
    /// <param name="fallback">Whether to return the nearest one above instead if there is no pose at 0 either.</param>
    public float GetLeftBlendEndRatio(float ratio, bool fallback)
    {
        var left = FindRatioBelow(ratio);
        return fallback && !HasKeyAt(left) ? FindRatioFrom(ratio) : left;
    }

    /// <summary>Returns the ratio of the nearest pose at or above the given ratio, or 1 if there is none.</summary>
    /// <param name="fallback">Whether to return the nearest one below instead if there is no pose at 1 either.</param>
    public float GetRightBlendEndRatio(float ratio, bool fallback)
    {
        var right = FindRatioFrom(ratio);
        return fallback && !HasKeyAt(right) ? FindRatioBelow(ratio) : right;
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

    private float FindRatioBelow(float ratio)
    {
        var nearest = 0f;
        foreach (var key in BlendEnds.Keys)
            if (key < ratio && key > nearest) nearest = key;
        return nearest;
    }

    private float FindRatioFrom(float ratio)
    {
        var nearest = 1f;
        foreach (var key in BlendEnds.Keys)
            if (key >= ratio && key < nearest) nearest = key;
        return nearest;
    }
}
