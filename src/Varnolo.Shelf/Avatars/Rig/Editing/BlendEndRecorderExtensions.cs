using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="BlendEndRecorder"/> that the game doesn't use.</summary>
internal static class BlendEndRecorderExtensions
{
    extension(BlendEndRecorder recorder)
    {
        public void Record(Stagenode parent, bool excludeItself = true)
        {
            recorder.Clear();
            foreach (var node in parent.SelfAndBelow())
            {
                if (excludeItself && node == parent) continue;
                if (node.GetAll<BlendEndRecorder.AntiRecorder>().Any(static component => component.DoNotRecord())) continue;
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
            return BlendEnd.BeDifferenceValue(
                ref difference, node, recorder.RecordedStagenodes[node], recorder.LocationError, recorder.RotationError, recorder.ScaleError);
        }
    }
}
