using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Remembers the poses of nodes, so that an avatar editor can restore them or find out how the user has moved the nodes.</summary>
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

    /// <summary>Remembers the poses of all nodes below the parent, except those that their own components move.</summary>
    public void Record(Stagenode parent, bool excludeItself = true)
    {
        Clear();
        foreach (var node in parent.SelfAndBelow())
        {
            if (excludeItself && node == parent) continue;
            var isMoved = node.Get<Attach>()?.DoNotRecord() == true || node.GetAll<AntiRecorder>().Any(static component => component.DoNotRecord());
            if (!isMoved) RecordedStagenodes[node] = new BlendEnd(node);
        }
    }

    public void Clear() => RecordedStagenodes.Clear();

    public BlendEnd GetSavedBlend(Stagenode node) => RecordedStagenodes[node];

    public void Restore()
    {
        foreach (var (node, pose) in RecordedStagenodes) pose.Apply(node);
    }

    /// <summary>Returns whether a node has moved since it was recorded, and how.</summary>
    public bool ReadStagenodeChanges(Stagenode node, out BlendEnd difference)
    {
        difference = BlendEnd.Normal;
        return BlendEnd.BeDifferenceValue(ref difference, node, from: RecordedStagenodes[node], LocationError, RotationError, ScaleError);
    }
}
