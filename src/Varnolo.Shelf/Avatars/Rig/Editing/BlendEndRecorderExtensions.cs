using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Remembers the poses of nodes, to restore them or to find out how the nodes have moved since. The game doesn't use this.</summary>
internal static class BlendEndRecorderExtensions
{
    extension(BlendEndRecorder recorder)
    {
        /// <summary>Remembers the poses of all nodes below the parent, except those with a component that forbids it.</summary>
        public void Record(Stagenode parent, bool excludeItself = true)
        {
            recorder.Clear();
            foreach (var node in parent.SelfAndBelow())
            {
                if (excludeItself && node == parent) continue;
                var isForbidden = node.GetAll<BlendEndRecorder.AntiRecorder>().Any(static component => component.DoNotRecord());
                if (isForbidden) continue;
                recorder.RecordedStagenodes[node] = new(node);
            }
        }

        public void Clear() => recorder.RecordedStagenodes.Clear();

        public BlendEnd GetSavedBlend(Stagenode node) => recorder.RecordedStagenodes[node];

        public void Restore()
        {
            foreach (var (node, pose) in recorder.RecordedStagenodes) pose.Apply(node);
        }

        /// <summary>Calculates how a node has moved since it was recorded, and returns whether it has.</summary>
        public bool ReadStagenodeChanges(Stagenode node, out BlendEnd difference)
        {
            difference = BlendEnd.Normal;
            var recordedPose = recorder.RecordedStagenodes[node];
            // Sets the difference, and ignores changes that are smaller than the recorder's limits.
            return BlendEnd.BeDifferenceValue(ref difference, node, recordedPose, recorder.LocationError, recorder.RotationError, recorder.ScaleError);
        }
    }
}
