using Stagix;

namespace Varnolo.Avatars.Rig;

// Changes the poses of a node. Only for avatar editors, which aren't part of this repository: the game just plays blends.
public sealed partial class Blend
{
    /// <summary>The same as <see cref="Origin"/>.</summary>
    public BlendEnd LastOrigin => Origin;

    /// <summary>The path of the node, stored with the blend.</summary>
    public string Path { get; init; } = "";

    /// <summary>Reverses <see cref="Optimize"/>.</summary>
    public static void Deoptimize() => OvrinaU.DictumFB.Optimize = false;

    /// <summary>Returns how far a value is below 0, or 0 if it isn't.</summary>
    public static float NegativeDistance(float value) => -Math.Min(value, 0);

    /// <summary>Returns how far a value is above 0, or 0 if it isn't.</summary>
    public static float PositiveDistance(float value) => Math.Max(value, 0);

    public void SetBlendEnd(float ratio, BlendEnd pose)
    {
        if (HasKeyAt(ratio)) Clear(ratio);
        BlendEnds.Add(ratio, pose);
    }

    /// <summary>Removes the pose at this ratio.</summary>
    public void Clear(float ratio) => BlendEnds.Remove(ratio);

    public List<float> GetRatios() => [.. BlendEnds.Keys];

    public void SetCurrentTransformAsDefaultTransform() => Origin = new(Affected);
}

// Changes a single blender. Only for avatar editors.
public sealed partial class Blender
{
    /// <summary>The index of the blend that's selected in the editor.</summary>
    public int SelectedBlend { get; set; }

    public List<Blender> DisabledSiblings { get; } = [];

    /// <summary>The pair that this blender belongs to, once <see cref="GetBlender2D"/> has found it.</summary>
    public Blender2D? Pair { get; private set; }

    /// <summary>Two blenders that together control a two-dimensional movement.</summary>
    public sealed record Blender2D(Blender Horizontal, Blender Vertical)
    {
        /// <summary>Returns the other blender of the pair, or null if this one isn't part of it.</summary>
        public Blender? Other(Blender blender)
        {
            if (blender == Horizontal) return Vertical;
            return blender == Vertical ? Horizontal : null;
        }
    }

    /// <summary>Pairs this blender with the one for the other dimension, for example "Gaze Horizontal" with "Gaze Vertical".</summary>
    public Blender2D? GetBlender2D()
    {
        var isHorizontal = Name.Contains(HorizontalDimensionKeyword);
        if (!isHorizontal && !Name.Contains(VerticalDimensionKeyword)) return null;
        var dimension = isHorizontal ? HorizontalDimensionKeyword : VerticalDimensionKeyword;
        var otherDimension = isHorizontal ? VerticalDimensionKeyword : HorizontalDimensionKeyword;
        var partnerName = $"{Name.Replace(dimension, "").Trim()} {otherDimension}";
        if (BlendManager?.BlendSet?.Blenders.Find(blender => blender.Name == partnerName) is not { } partner) return null;
        Pair = isHorizontal ? new(this, partner) : new(partner, this);
        return Pair;
    }

    public Blend? GetBlendOf(Stagenode node) => Blends.Find(blend => blend.Affected == node);

    /// <summary>Shows the result of a change.</summary>
    public void UpdateView() => BlendManager?.BlendSet?.UpdateBlenderSetWithDisplay();

    public void SetCurrentTransformsAsDefaultTransforms()
    {
        foreach (var blend in Blends) blend.SetCurrentTransformAsDefaultTransform();
    }

    public List<float> GetAllRatios() => [.. Blends.SelectMany(static blend => blend.GetRatios()).Distinct()];

    /// <summary>Disables all other blenders of the set, so that only this one moves the avatar.</summary>
    public void DisableSiblingBlenders()
    {
        foreach (var sibling in BlendManager?.BlendSet?.GetBlenders() ?? [])
        {
            if (sibling == this || !sibling.Enabled) continue;
            sibling.Enabled = false;
            DisabledSiblings.Add(sibling);
        }
    }

    public void EnableSiblings()
    {
        foreach (var sibling in DisabledSiblings) sibling.Enabled = true;
    }
}

// Lists, adds and pauses blenders. Only for avatar editors.
public sealed partial class BlenderSet
{
    /// <summary>Returns the blenders that aren't linked to another one.</summary>
    public Blender[] GetDisplayBlenders() => [.. GetBlenders().Where(static blender => !blender.CopiesOther)];

    /// <summary>Applies all blenders, including those that are paused. Doesn't copy ratios between linked blenders.</summary>
    public void UpdateBlenderSetWithDisplay()
    {
        MovedNodes.Clear();
        foreach (var blender in GetBlenders()) blender.DisplayBlendTransforms();
    }

    /// <summary>Pauses all blenders and shows the avatar at rest.</summary>
    public void DisableBlenders()
    {
        foreach (var blender in GetBlenders())
        {
            blender.DisplayBlended = false;
            blender.DisplayDefaultTransforms();
        }
    }

    public void EnableBlenders()
    {
        foreach (var blender in GetBlenders()) blender.DisplayBlended = true;
        UpdateBlenderSetWithDisplay();
    }

    /// <summary>Adds an empty blender on a new node.</summary>
    public void AddBlender()
    {
        var node = new Stagenode();
        Node.Add(node);
        node.Name = $"Blender {Node.Children.Count}";
        node.Add(new Blender { Name = node.Name });
        CreateAll(node);
        UpdateBlenders();
    }
}
