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

    /// <summary>Whether the nodes don't show the current ratio yet.</summary>
    internal bool HasMoved => Ratio != _shownRatio || HasSourceMoved;

    /// <summary>Moves all nodes to their poses at the current ratio.</summary>
    /// <param name="movedNodes">The nodes that other blenders have already moved in this pass. This one adds its own.</param>
    internal void Pose(HashSet<Stagenode> movedNodes)
    {
        foreach (var blend in Blends) Pose(blend, movedNodes);
        _shownRatio = Ratio;
    }

    /// <summary>Moves the node of one blend.</summary>
    internal void Pose(Blend blend, HashSet<Stagenode> movedNodes)
    {
        // The first blender that moves a node in a pass starts from its pose at rest, and the others add to that.
        var isFirst = movedNodes.Add(blend.Affected);
        var start = isFirst ? blend.Origin : new BlendEnd(blend.Affected);
        blend.GetBlended(start, Ratio).Apply(blend.Affected);
    }

    /// <summary>Returns all nodes to their poses at rest.</summary>
    internal void PoseAtRest()
    {
        foreach (var blend in Blends) blend.Origin.Apply(blend.Affected);
    }
}
