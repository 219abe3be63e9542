using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Moves all nodes of a piece that take part in one motion, such as a smile. The ratio, from 0 to 1, determines their poses.
/// </summary>
public sealed partial class Blender(string name = "Blender") : RigStagelet
{
    /// <summary>Lets clips animate the ratio.</summary>
    public static readonly ClipProperty RatioProperty = new(
        static node => node.Get<Blender>()?.Ratio ?? 0, static (node, value) => node.Get<Blender>()?.Ratio = value);

    private float _shownRatio = float.NaN;

    public string Name { get; set; } = name;
    public List<Blend> Blends { get; init; } = [];
    public float Ratio { get; set; } = .5f;

    /// <summary>Whether the blender moves its nodes. Only avatar editors change this.</summary>
    public bool DisplayBlended { get; set; } = true;

    /// <summary>The set that this blender belongs to.</summary>
    internal BlenderSet? Set => Node.GetAbove<BlenderSet>();

    /// <summary>Whether the nodes don't show the current ratio yet.</summary>
    internal bool HasMoved => Ratio != _shownRatio || HasSourceMoved;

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

    /// <summary>Removes blends whose node has been deleted. That only happens in avatar editors, so the game skips this search.</summary>
    internal void RemoveBlendsWithoutNode()
    {
        if (!OvrinaU.DictumFB.Optimize) Blends.RemoveAll(static blend => blend.Affected.IsDestroyed);
    }
}
