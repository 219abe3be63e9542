using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Controls all nodes that take part in one motion, such as a smile, with a single ratio from 0 to 1. Each piece has its own blenders, which are linked to
/// those of the avatar by their names: "Propagate Smile" copies the ratio of "Smile".
/// </summary>
public sealed partial class Blender(string name = "Blender") : RigStagelet
{
    public const string HorizontalDimensionKeyword = "Horizontal", VerticalDimensionKeyword = "Vertical";

    /// <summary>Lets clips animate the ratio.</summary>
    public static readonly ClipProperty RatioProperty = new(
        static node => node.Get<Blender>()?.Ratio ?? 0, static (node, value) => node.Get<Blender>()?.Ratio = value);

    private string _lastName = "";
    private float _shownRatio = float.NaN;

    public string Name { get; set; } = name;
    public List<Blend> Blends { get; init; } = [];
    public float Ratio { get; set; } = .5f;

    /// <summary>The manager of the set that this blender belongs to.</summary>
    public BlendManager? BlendManager { get; internal set; }

    /// <summary>Whether the blender moves its nodes. Only avatar editors change this.</summary>
    public bool DisplayBlended { get; set; } = true;

    /// <summary>The beginning of the name of a linked blender.</summary>
    public string PropagationKeyword { get; init; } = "Propagate ";

    /// <summary>The blender that this one is linked to, if any.</summary>
    public Blender? Propagator { get; private set; }

    /// <summary>Reverses the link: this blender then sets the other one's ratio instead of copying it.</summary>
    public bool ActivePropagator { get; set; }

    /// <summary>Whether the ratio has changed since it was last applied.</summary>
    internal bool HasMoved => Ratio != _shownRatio || (Propagator != null && !ActivePropagator && Propagator.Ratio != Ratio);

    public void UpdateBlender()
    {
        if (!DisplayBlended) return;
        PropagateBlendValue();
        DisplayBlendTransforms();
    }

    /// <summary>Copies the ratio between this blender and the linked one.</summary>
    public void PropagateBlendValue()
    {
        CheckIsPropagator();
        if (Propagator == null) return;
        if (ActivePropagator) Propagator.Ratio = Ratio;
        else Ratio = Propagator.Ratio;
    }

    /// <summary>Moves all nodes to their poses at the current ratio.</summary>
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

    /// <summary>Returns all nodes to their poses at rest.</summary>
    public void DisplayDefaultTransforms()
    {
        foreach (var blend in Blends) blend.DisplayOrigin();
    }

    /// <summary>Whether the name links this blender to another one.</summary>
    public bool IsPropagated() => Name.StartsWith(PropagationKeyword, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether the name links this blender to the given one.</summary>
    public bool IsPropagator(Blender? other) =>
        other != null
        && Name.Replace(PropagationKeyword, "", StringComparison.OrdinalIgnoreCase).Equals(other.Name, StringComparison.InvariantCultureIgnoreCase);

    /// <summary>Searches the avatar for the blender that this one is linked to.</summary>
    public Blender? GetPropagationBlender() => IsPropagated() ? GetBlendControl()?.AllBelow<Blender>().FirstOrDefault(IsPropagator) : null;

    /// <summary>Finds the linked blender again, for example after a piece has been replaced.</summary>
    public void UpdatePropagationBlender() => Propagator = GetPropagationBlender();

    /// <summary>Updates the link and the node's name if this blender has been renamed.</summary>
    public void CheckIsPropagator()
    {
        if (Name == _lastName) return;
        UpdatePropagationBlender();
        _lastName = Name;
        Node.Name = Name;
    }

    /// <summary>Returns the avatar's node, or the top of the tree if there is no avatar.</summary>
    public Stagenode? GetBlendControl()
    {
        var ancestor = Node.Parent;
        while (ancestor is { Parent: { } parent } && ancestor.Get<AvatarControl>() == null) ancestor = parent;
        return ancestor;
    }

    /// <summary>Removes blends whose node has been deleted. That only happens in avatar editors, so the game skips this search.</summary>
    public void CheckAndDestroyNullAffectBlends()
    {
        var isGame = OvrinaU.DictumFB.Optimize;
        if (!isGame) Blends.RemoveAll(static blend => blend.Affected.IsDestroyed);
    }

    protected override void OnCreated()
    {
        foreach (var manager in OvrinaU.GetComponentsInParents<BlendManager>(Node)) manager.UpdateBlenders();
        UpdatePropagationBlender();
    }
}
