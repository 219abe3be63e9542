using Stagix;

namespace Varnolo.Avatars.Rig;

// Only for avatar editors, which aren't part of this repository.
public sealed partial class Blender
{
    public const string HorizontalDimensionKeyword = "Horizontal", VerticalDimensionKeyword = "Vertical";

    /// <summary>The set that this blender belongs to.</summary>
    internal BlenderSet? Set => Node.GetAbove<BlenderSet>();

    /// <summary>The index of the blend that's selected in the editor.</summary>
    public int SelectedBlend { get; set; }

    /// <summary>The blenders that have been disabled so that only this one moves the avatar.</summary>
    public List<Blender> DisabledSiblings { get; } = [];

    /// <summary>The pair that <see cref="GetBlender2D"/> found last.</summary>
    public Blender2D? Pair { get; private set; }

    /// <summary>Returns the pair that this blender belongs to: "Gaze Horizontal" and "Gaze Vertical", for example. Returns null if there is none.</summary>
    public Blender2D? GetBlender2D()
    {
        var pair = FindPair();
        if (pair != null) Pair = pair;
        return pair;
    }

    private Blender2D? FindPair()
    {
        if (Name.Contains(HorizontalDimensionKeyword))
            return FindPartner(HorizontalDimensionKeyword, VerticalDimensionKeyword) is { } vertical ? new(this, vertical) : null;
        if (Name.Contains(VerticalDimensionKeyword))
            return FindPartner(VerticalDimensionKeyword, HorizontalDimensionKeyword) is { } horizontal ? new(horizontal, this) : null;
        return null;
    }

    private Blender? FindPartner(string ownDimension, string otherDimension)
    {
        var partnerName = $"{Name.Replace(ownDimension, "").Trim()} {otherDimension}";
        return Set?.Blenders.Find(blender => blender.Name == partnerName);
    }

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
}
