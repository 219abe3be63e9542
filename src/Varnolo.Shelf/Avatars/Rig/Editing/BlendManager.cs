using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Lets an avatar editor find the blenders below its node. Editors add it themselves, because the game's avatars don't contain one.</summary>
public sealed class BlendManager : RigStagelet
{
    public BlenderSet? BlendSet => Node.GetBelow<BlenderSet>();

    /// <summary>Whether there are blenders that don't copy the ratio of another one.</summary>
    public bool HasBlenders() => BlendSet?.GetBlenders().Any(static blender => !blender.CopiesOther) == true;
}
