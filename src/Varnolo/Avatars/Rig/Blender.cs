using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Controls all nodes that take part in one motion, such as a smile, with a single ratio from 0 to 1. A blender named
/// "Propagate Smile" applies the ratio of the avatar's blender "Smile" to its own piece.
/// </summary>
public sealed class Blender(string name = "Blender") : RigStagelet
{
    public const string HorizontalDimensionKeyword = "Horizontal", VerticalDimensionKeyword = "Vertical";

    /// <summary>Lets clips animate the ratio.</summary>
    public static readonly ClipProperty RatioProperty = new(
        static node => node.Get<Blender>()?.Ratio ?? 0, static (node, value) => node.Get<Blender>()?.Ratio = value);

    private string _lastName = "";
    private float _shownRatio = float.NaN;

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

    public string Name { get; set; } = name;
    public List<Blend> Blends { get; init; } = [];
    public float Ratio { get; set; } = .5f;
    public int SelectedBlend { get; set; }
    public BlendManager? BlendManager { get; internal set; }
    public bool DisplayBlended { get; set; } = true;

    /// <summary>Whether this blender sets the linked blender's ratio instead of copying it.</summary>
    public bool ActivePropagator { get; set; }

    public List<Blender> DisabledSiblings { get; } = [];
    public string PropagationKeyword { get; init; } = "Propagate ";

    /// <summary>The linked blender.</summary>
    public Blender? Propagator { get; private set; }
    public Blender2D? Pair { get; private set; }

    /// <summary>Whether the ratio has changed since it was last applied.</summary>
    internal bool HasMoved => Ratio != _shownRatio || (Propagator != null && !ActivePropagator && Propagator.Ratio != Ratio);

    public void UpdateBlender()
    {
        if (!DisplayBlended) return;
        PropagateBlendValue();
        DisplayBlendTransforms();
    }

    public void PropagateBlendValue()
    {
        CheckIsPropagator();
        if (Propagator == null) return;
        if (ActivePropagator) Propagator.Ratio = Ratio;
        else Ratio = Propagator.Ratio;
    }

    public void DisplayBlendTransforms()
    {
        CheckAndDestroyNullAffectBlends();
        foreach (var blend in Blends) DisplayBlendTransform(blend);
        _shownRatio = Ratio;
    }

    /// <summary>Applies a blend. In each pass, a node's first blend starts from the rest pose, and later ones add to it.</summary>
    public void DisplayBlendTransform(Blend blend)
    {
        if (BlendManager?.BlendSet is not { } set) return;
        if (set.IsOverriden(blend))
        {
            blend.DisplayBlendAdditive(Ratio);
            return;
        }
        blend.DisplayBlend(Ratio);
        set.Override(blend);
    }

    public Blender? GetPropagationBlender() => IsPropagated() ? GetBlendControl()?.AllBelow<Blender>().FirstOrDefault(IsPropagator) : null;

    /// <summary>Whether the name says that this blender is linked to another one.</summary>
    public bool IsPropagated() => Name.StartsWith(PropagationKeyword, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether this blender's name links it to the other one.</summary>
    public bool IsPropagator(Blender? other) =>
        other != null
        && Name.Replace(PropagationKeyword, "", StringComparison.OrdinalIgnoreCase).Equals(other.Name, StringComparison.InvariantCultureIgnoreCase);

    /// <summary>Finds the linked blender again if this one has been renamed.</summary>
    public void CheckIsPropagator()
    {
        if (Name == _lastName) return;
        UpdatePropagationBlender();
        _lastName = Name;
        Node.Name = Name;
    }

    public void UpdatePropagationBlender() => Propagator = GetPropagationBlender();

    /// <summary>Returns the avatar's node, or the top of the tree if there is no avatar.</summary>
    public Stagenode? GetBlendControl()
    {
        var ancestor = Node.Parent;
        while (ancestor is { Parent: { } parent } && ancestor.Get<AvatarControl>() == null) ancestor = parent;
        return ancestor;
    }

    /// <summary>Finds the blender for the other dimension by its name, and stores both as <see cref="Pair"/>.</summary>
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

    public void UpdateView() => BlendManager?.BlendSet?.UpdateBlenderSetWithDisplay();

    public void DisplayDefaultTransforms()
    {
        foreach (var blend in Blends) blend.DisplayOrigin();
    }

    public void SetCurrentTransformsAsDefaultTransforms()
    {
        foreach (var blend in Blends) blend.SetCurrentTransformAsDefaultTransform();
    }

    public List<float> GetAllRatios() => [.. Blends.SelectMany(static blend => blend.GetRatios()).Distinct()];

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

    /// <summary>Removes blends whose node has been destroyed, unless blends are optimised for the game.</summary>
    public void CheckAndDestroyNullAffectBlends()
    {
        if (!OvrinaU.DictumFB.Optimize) Blends.RemoveAll(static blend => blend.Affected.IsDestroyed);
    }

    protected override void OnCreated()
    {
        foreach (var manager in OvrinaU.GetComponentsInParents<BlendManager>(Node)) manager.UpdateBlenders();
        UpdatePropagationBlender();
    }
}
