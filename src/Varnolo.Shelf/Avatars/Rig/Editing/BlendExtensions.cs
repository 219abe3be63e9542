namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="Blend"/> that the game doesn't use.</summary>
internal static partial class BlendExtensions
{
    extension(Blend blend)
    {
        /// <summary>Sets the pose at this ratio, and replaces the previous one.</summary>
        public void SetBlendEnd(float ratio, BlendEnd pose)
        {
            if (blend.HasKeyAt(ratio)) blend.Clear(ratio);
            blend.BlendEnds.Add(ratio, pose);
        }

        /// <summary>Removes the pose at this ratio.</summary>
        public void Clear(float ratio) => blend.BlendEnds.Remove(ratio);

        public List<float> GetRatios() => [.. blend.BlendEnds.Keys];

        /// <summary>Makes all blends read their poses from the original list again. Reverses <see cref="Optimize"/>.</summary>
        public static void Deoptimize() => OvrinaU.DictumFB.Optimize = false;

        // Arithmetic for any number:

        /// <summary>Returns how far a value is below 0, or 0 if it isn't.</summary>
        public static float NegativeDistance(float value) => -Math.Min(value, 0);

        /// <summary>Returns how far a value is above 0, or 0 if it isn't.</summary>
        public static float PositiveDistance(float value) => Math.Max(value, 0);
    }
}
