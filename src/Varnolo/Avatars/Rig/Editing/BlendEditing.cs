namespace Varnolo.Avatars.Rig;

// Changes the poses of a node. Only for avatar editors, which aren't part of this repository: the game just plays blends.
public sealed partial class Blend
{
    /// <summary>The path of the node, stored with the blend.</summary>
    public string Path { get; init; } = "";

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

    /// <summary>
    /// Finds the blender for the other dimension, such as "Gaze Vertical" for "Gaze Horizontal", and stores both in <see cref="Pair"/>. Returns null if there
    /// is none.
    /// </summary>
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
}
