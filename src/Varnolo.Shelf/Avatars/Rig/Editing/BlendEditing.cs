using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>Changes the poses of a blend. Only avatar editors do that.</summary>
internal static class BlendEditing
{
    extension(Blend blend)
    {
        /// <summary>The path of the node that the blend moves.</summary>
        public string Path => CoreU.GetStagenodePath(blend.Affected);

        public void SetCurrentTransformAsDefaultTransform() => blend.Origin = new(blend.Affected);

        /// <summary>The poses by ratio, for changing them.</summary>
        public OvrinaU.DictumFB BlendEnds
        {
            get
            {
                if (blend.Poses is OvrinaU.DictumFB existing) return existing;
                var editable = new OvrinaU.DictumFB(blend.Poses);
                blend.Poses = editable;
                return editable;
            }
            set => blend.Poses = value;
        }

        /// <summary>Sets the pose at this ratio, and replaces the previous one.</summary>
        public void SetBlendEnd(float ratio, BlendEnd pose) => blend.BlendEnds.Add(ratio, pose);

        /// <summary>Removes the pose at this ratio.</summary>
        public void Clear(float ratio) => blend.BlendEnds.Remove(ratio);

        /// <summary>Returns all ratios with a pose.</summary>
        public List<float> GetRatios() => [.. blend.BlendEnds.Keys];

        public bool HasKeyAt(float ratio) => blend.BlendEnds.ContainsKey(ratio);

        /// <summary>Returns the nearest ratio with a pose below the given one, or 0 if there is none.</summary>
        /// <param name="fallback">Whether to return the nearest ratio above instead if there is no pose at 0.</param>
        public float GetLeftBlendEndRatio(float ratio, bool fallback)
        {
            var left = FindRatioBelow(blend, ratio);
            var mustFallBack = fallback && !blend.HasKeyAt(left);
            return mustFallBack ? FindRatioFrom(blend, ratio) : left;
        }

        /// <summary>Returns the nearest ratio with a pose at or above the given one, or 1 if there is none.</summary>
        /// <param name="fallback">Whether to return the nearest ratio below instead if there is no pose at 1.</param>
        public float GetRightBlendEndRatio(float ratio, bool fallback)
        {
            var right = FindRatioFrom(blend, ratio);
            var mustFallBack = fallback && !blend.HasKeyAt(right);
            return mustFallBack ? FindRatioBelow(blend, ratio) : right;
        }

        /// <summary>Tells all blends that their poses no longer change. Only for a running game, because changed poses can't be saved then.</summary>
        public static void Optimize() => OvrinaU.DictumFB.Optimize = true;

        /// <summary>Tells all blends that their poses can change again.</summary>
        public static void Deoptimize() => OvrinaU.DictumFB.Optimize = false;

        /// <summary>Returns how far a value is below 0, or 0 if it isn't.</summary>
        public static float NegativeDistance(float value) => -Math.Min(value, 0);

        /// <summary>Returns how far a value is above 0, or 0 if it isn't.</summary>
        public static float PositiveDistance(float value) => Math.Max(value, 0);
    }

    private static float FindRatioBelow(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key < ratio).Append(0).Max();

    private static float FindRatioFrom(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key >= ratio).Append(1).Min();
}
