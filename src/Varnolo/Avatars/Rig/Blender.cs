using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Controls all nodes of a piece that take part in one motion, such as a smile, with a single ratio from 0 to 1. The avatar itself has a blender for each motion.
/// Those of its pieces copy the ratio of the one that their name refers to: "Propagate Smile" copies that of "Smile".
/// </summary>
public sealed partial class Blender(string name = "Blender") : RigStagelet
{
    /// <summary>Lets clips animate the ratio.</summary>
    public static readonly ClipProperty RatioProperty = new(
        static node => node.Get<Blender>()?.Ratio ?? 0, static (node, value) => node.Get<Blender>()?.Ratio = value);

    private string _lastName = "";
    private float _shownRatio = float.NaN;

    public string Name { get; set; } = name;
    public List<Blend> Blends { get; init; } = [];
    public float Ratio { get; set; } = .5f;

    /// <summary>Whether the blender moves its nodes. Only avatar editors change this.</summary>
    public bool DisplayBlended { get; set; } = true;

    /// <summary>The beginning of the name of a blender that copies another one's ratio.</summary>
    public string PropagationKeyword { get; init; } = "Propagate ";

    /// <summary>The blender whose ratio this one copies, if any.</summary>
    internal Blender? Source { get; private set; }

    /// <summary>Whether this blender sets the ratio of its source instead of copying it. Only avatar editors use this.</summary>
    internal bool SetsSource { get; set; }

    /// <summary>The set that this blender belongs to.</summary>
    internal BlenderSet? Set => Node.GetAbove<BlenderSet>();

    /// <summary>Whether the blender's name says that it copies another one's ratio.</summary>
    internal bool CopiesOther => Name.StartsWith(PropagationKeyword, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether the ratio has changed since it was last applied.</summary>
    internal bool HasMoved
    {
        get
        {
            if (Ratio != _shownRatio) return true;
            var copiedBlender = SetsSource ? null : Source;
            return copiedBlender != null && copiedBlender.Ratio != Ratio;
        }
    }

    public void UpdateBlender()
    {
        if (!DisplayBlended) return;
        ApplyNewName();
        CopyRatio();
        DisplayBlendTransforms();
    }

    /// <summary>Moves all nodes to their poses at the current ratio.</summary>
    public void DisplayBlendTransforms()
    {
        RemoveBlendsWithoutNode();
        foreach (var blend in Blends) DisplayBlendTransform(blend);
        _shownRatio = Ratio;
    }

    /// <summary>Moves the node of one blend. The first blend that moves a node in a pass starts from its pose at rest, and the others add to that.</summary>
    public void DisplayBlendTransform(Blend blend)
    {
        if (Set is not { } set) return;
        var isFirst = set.MovedNodes.Add(blend.Affected);
        if (isFirst) blend.DisplayBlend(Ratio);
        else blend.DisplayBlendAdditive(Ratio);
    }

    /// <summary>Returns all nodes to their poses at rest.</summary>
    public void DisplayDefaultTransforms()
    {
        foreach (var blend in Blends) blend.DisplayOrigin();
    }

    /// <summary>Finds the source again, for example after a piece has been replaced.</summary>
    internal void UpdateSource() => Source = FindSource();

    /// <summary>Searches the avatar for the blender that the name refers to.</summary>
    internal Blender? FindSource() => CopiesOther ? FindAvatarNode()?.AllBelow<Blender>().FirstOrDefault(RefersTo) : null;

    /// <summary>Whether this blender's name refers to the other one, as "Propagate Smile" does to "Smile".</summary>
    internal bool RefersTo(Blender other)
    {
        var sourceName = Name.Replace(PropagationKeyword, "", StringComparison.OrdinalIgnoreCase);
        return sourceName.Equals(other.Name, StringComparison.InvariantCultureIgnoreCase);
    }

    /// <summary>If the blender has been renamed, finds its new source and renames its node.</summary>
    internal void ApplyNewName()
    {
        if (Name == _lastName) return;
        UpdateSource();
        _lastName = Name;
        Node.Name = Name;
    }

    /// <summary>Gives this blender and its source the same ratio.</summary>
    internal void CopyRatio()
    {
        if (Source == null) return;
        if (SetsSource) Source.Ratio = Ratio;
        else Ratio = Source.Ratio;
    }

    /// <summary>Returns the avatar's node, or the top of the tree if there is no avatar.</summary>
    internal Stagenode? FindAvatarNode()
    {
        var ancestor = Node.Parent;
        while (ancestor is { Parent: { } parent } && ancestor.Get<AvatarControl>() == null) ancestor = parent;
        return ancestor;
    }

    /// <summary>Removes blends whose node has been deleted. That only happens in avatar editors, so the game skips this search.</summary>
    internal void RemoveBlendsWithoutNode()
    {
        if (!OvrinaU.DictumFB.Optimize) Blends.RemoveAll(static blend => blend.Affected.IsDestroyed);
    }

    protected override void OnCreated() => UpdateSource();
}
