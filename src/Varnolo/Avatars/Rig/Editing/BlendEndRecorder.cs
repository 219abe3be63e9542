using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Records the poses of a whole node tree, to find out what the user has moved and to undo it. Only for avatar editors, which aren't part of this repository.
/// </summary>
internal sealed class BlendEndRecorder : Stageasset
{
    /// <summary>The smallest distance that counts as a change.</summary>
    public float LocationError { get; set; } = .001f;

    /// <summary>The smallest rotation that counts as a change, in degrees.</summary>
    public float RotationError { get; set; } = .01f;

    /// <summary>The smallest scaling that counts as a change.</summary>
    public float ScaleError { get; set; } = .00001f;

    public Dictionary<Stagenode, BlendEnd> RecordedStagenodes { get; } = [];

    /// <summary>Implemented by components that move their node themselves, so that its pose must not be recorded.</summary>
    public interface AntiRecorder
    {
        bool DoNotRecord();
    }

    public void Record(Stagenode parent, bool excludeItself = true)
    {
        Clear();
        foreach (var node in parent.SelfAndBelow())
        {
            if (excludeItself && node == parent) continue;
            if (node.GetAll<AntiRecorder>().Any(static component => component.DoNotRecord())) continue;
            RecordedStagenodes[node] = new(node);
        }
    }

    public void Clear() => RecordedStagenodes.Clear();

    public BlendEnd GetSavedBlend(Stagenode node) => RecordedStagenodes[node];

    public void Restore()
    {
        foreach (var (node, pose) in RecordedStagenodes) pose.Apply(node);
    }

    /// <summary>Calculates how a node has moved since it was recorded, and returns whether it has.</summary>
    public bool ReadStagenodeChanges(Stagenode node, out BlendEnd difference)
    {
        difference = BlendEnd.Normal;
        return BlendEnd.BeDifferenceValue(ref difference, node, RecordedStagenodes[node], LocationError, RotationError, ScaleError);
    }
}
