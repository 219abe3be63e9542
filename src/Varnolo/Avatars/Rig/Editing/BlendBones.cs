using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The root of all nodes that blends move, called bones. Avatar editors, which aren't part of this repository, hide them while the user sets poses.
/// </summary>
internal sealed class BlendBones : RigStagelet
{
    private readonly HashSet<Stagenode> _hidden = [];

    /// <summary>Whether <see cref="HideBones"/> has an effect.</summary>
    public bool HideBonesOnKeyframing { get; set; } = true;

    public IReadOnlySet<Stagenode> HiddenBones => _hidden;

    public void HideBones()
    {
        if (HideBonesOnKeyframing) _hidden.UnionWith(Node.SelfAndBelow().Where(node => node != Node));
    }

    public void ShowBones() => _hidden.ExceptWith(Node.SelfAndBelow());
}
