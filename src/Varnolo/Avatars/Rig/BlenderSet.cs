using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The blenders of one piece, in order. Several can move the same node, so each pass combines them again from the rest pose.</summary>
public sealed class BlenderSet : RigStagelet
{
    public List<Blender> Blenders { get; } = [];

    /// <summary>In how many of the next frames to move the nodes even if no blender has changed.</summary>
    public int UpdateSteps { get; set; }

    /// <summary>The nodes that blenders have already moved in this pass.</summary>
    internal HashSet<Stagenode> MovedNodes { get; } = [];

    /// <summary>Searches the tree for blenders, including new ones that <see cref="Blenders"/> doesn't contain yet.</summary>
    public Blender[] GetBlenders() => [.. Node.AllBelow<Blender>()];

    /// <summary>Moves all nodes as the blenders determine. This is called a pass.</summary>
    internal void Pose()
    {
        MovedNodes.Clear();
        for (var i = 0; i < Blenders.Count; i++)
        {
            var blender = Blenders[i];
            if (!blender.DisplayBlended) continue;
            blender.ApplyNewName();
            blender.CopyRatio();
            blender.Pose(MovedNodes);
        }
    }

    /// <summary>Makes a pass if necessary, and returns whether it did. Called once per frame.</summary>
    internal bool PoseIfNeeded()
    {
        var isRequested = UpdateSteps > 0;
        if (isRequested) UpdateSteps--;
        var hasMoved = Enabled && Blenders.Exists(static blender => blender.HasMoved);
        if (!isRequested && !hasMoved) return false;
        Pose();
        return true;
    }

    /// <summary>Fills <see cref="Blenders"/> again after a blender has been added or removed.</summary>
    internal void FindBlenders()
    {
        Blenders.Clear();
        Blenders.AddRange(GetBlenders());
    }

    /// <summary>Lets all blenders find the ones whose ratio they copy, after pieces have changed.</summary>
    internal void UpdateSources()
    {
        foreach (var blender in GetBlenders()) blender.UpdateSource();
    }

    protected override void OnCreated() => FindBlenders();
}
