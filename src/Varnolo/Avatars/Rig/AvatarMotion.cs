using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Moves the nodes of an avatar: first the blenders pose them, and then attached nodes, such as a hat, follow the others.</summary>
internal sealed class AvatarMotion(Stagenode avatar)
{
    // Found in the node tree when they're needed, and forgotten when a piece has changed.
    private BlenderSet[]? _blenderSets;
    private Attach[]? _attaches;

    private BlenderSet[] BlenderSets => _blenderSets ??= [.. avatar.AllBelow<BlenderSet>()];
    private Attach[] Attaches => _attaches ??= [.. avatar.AllBelow<Attach>()];

    /// <summary>Called when a piece has been added or removed.</summary>
    public void Invalidate()
    {
        _blenderSets = null;
        _attaches = null;
    }

    /// <summary>Shows the pose that the blenders determine.</summary>
    public void Pose()
    {
        foreach (var set in BlenderSets) set.Pose();
        MoveAttachedNodes();
    }

    /// <summary>Shows the new pose if a blender has changed, and returns whether one has. Called once per frame.</summary>
    public bool PoseIfChanged()
    {
        var hasChanged = false;
        foreach (var set in BlenderSets)
            if (set.PoseIfNeeded()) hasChanged = true;
        if (hasChanged) MoveAttachedNodes();
        return hasChanged;
    }

    /// <summary>Shows the avatar at rest, whatever the blenders say.</summary>
    public void PoseAtRest()
    {
        foreach (var blender in BlenderSets.SelectMany(static set => set.Blenders)) blender.PoseAtRest();
        MoveAttachedNodes();
    }

    private void MoveAttachedNodes()
    {
        foreach (var attach in Attaches) attach.SyncedForFrame = false;
        foreach (var attach in Attaches)
            if (!attach.SyncedForFrame) attach.SyncWithInfluencers();
    }
}
