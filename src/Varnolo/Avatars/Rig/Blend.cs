using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The poses of one node at ratios from 0 to 1. Poses in between are interpolated.</summary>
public sealed class Blend(Stagenode affected, BlendEnd origin)
{
    public Blend(Stagenode affected) : this(affected, new(affected)) { }

    public Stagenode Affected { get; } = affected;

    /// <summary>The node's pose at rest.</summary>
    public BlendEnd Origin { get; private set; } = origin;

    /// <summary>Always the same as <see cref="Origin"/>.</summary>
    public BlendEnd LastOrigin { get; private set; } = origin;

    public OvrinaU.DictumFB BlendEnds { get; init; } = new();
    public BlendAffect Affects { get; init; } = BlendAffect.All;
    public string Path { get; init; } = "";

    public static void Optimize() => OvrinaU.DictumFB.Optimize = true;

    public static void Deoptimize() => OvrinaU.DictumFB.Optimize = false;

    public static float NegativeDistance(float value) => -Math.Min(value, 0);

    public static float PositiveDistance(float value) => Math.Max(value, 0);

    public BlendEnd GetBlendEnd(float ratio)
    {
        if (BlendEnds.ContainsKey(ratio)) return BlendEnds.Get(ratio);
        if (BlendEnds.Keys.Count == 0) return BlendEnd.Normal;
        if (BlendEnds.Keys is [var only]) return BlendEnds.Get(only);
        var left = GetLeftBlendEndRatio(ratio, fallback: true);
        var right = GetRightBlendEndRatio(ratio, fallback: true);
        var progress = left == right ? 0 : (ratio - left) / (right - left);
        return BlendEnd.Lerp(BlendEnds.Get(left), BlendEnds.Get(right), progress);
    }

    /// <summary>
    /// Returns the nearest key below the ratio, or 0 if there is none. If there is no pose at 0 and <paramref name="fallback"/> is true, returns the nearest
    /// key above the ratio instead.
    /// </summary>
    public float GetLeftBlendEndRatio(float ratio, bool fallback)
    {
        var nearest = 0f;
        foreach (var key in BlendEnds.Keys)
            if (key < ratio && key > nearest) nearest = key;
        if (BlendEnds.ContainsKey(nearest) || !fallback) return nearest;
        return GetRightBlendEndRatio(ratio, fallback: false);
    }

    /// <summary>Like <see cref="GetLeftBlendEndRatio"/>, but for the nearest key that isn't below the ratio, or 1.</summary>
    public float GetRightBlendEndRatio(float ratio, bool fallback)
    {
        var nearest = 1f;
        foreach (var key in BlendEnds.Keys)
            if (key >= ratio && key < nearest) nearest = key;
        if (BlendEnds.ContainsKey(nearest) || !fallback) return nearest;
        return GetLeftBlendEndRatio(ratio, fallback: false);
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

    public void DisplayBlend(float ratio) => GetBlended(Origin, ratio).Apply(Affected);

    /// <summary>Applies the blend on top of the node's current pose.</summary>
    public void DisplayBlendAdditive(float ratio) => GetBlended(new(Affected), ratio).Apply(Affected);

    public void DisplayOrigin() => Origin.Apply(Affected);

    public void SetBlendEnd(float ratio, BlendEnd pose)
    {
        if (HasKeyAt(ratio)) Clear(ratio);
        BlendEnds.Add(ratio, pose);
    }

    public bool HasKeyAt(float ratio) => BlendEnds.ContainsKey(ratio);

    public void Clear(float ratio) => BlendEnds.Remove(ratio);

    public List<float> GetRatios() => [.. BlendEnds.Keys];

    public void SetCurrentTransformAsDefaultTransform()
    {
        LastOrigin = new(Affected);
        Origin = LastOrigin;
    }
}
