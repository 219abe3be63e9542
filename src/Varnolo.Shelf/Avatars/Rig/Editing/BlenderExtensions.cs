using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="Blender"/> that the game doesn't use.</summary>
internal static partial class BlenderExtensions
{
    extension(Blender blender)
    {
        public Blend? GetBlendOf(Stagenode node) => blender.Blends.Find(blend => blend.Affected == node);

        /// <summary>Moves the avatar to the poses of all blenders in the set, to show the result of a change.</summary>
        public void UpdateView() => blender.BlendManager?.BlendSet?.UpdateBlenderSetWithDisplay();

        public void SetCurrentTransformsAsDefaultTransforms()
        {
            foreach (var blend in blender.Blends) blend.SetCurrentTransformAsDefaultTransform();
        }

        public List<float> GetAllRatios() => [.. blender.Blends.SelectMany(static blend => blend.GetRatios()).Distinct()];

        /// <summary>Disables all other blenders of the set, so that only this one moves the avatar.</summary>
        public void DisableSiblingBlenders()
        {
            foreach (var sibling in blender.BlendManager?.BlendSet?.GetBlenders() ?? [])
            {
                if (sibling == blender || !sibling.Enabled) continue;
                sibling.Enabled = false;
                blender.DisabledSiblings.Add(sibling);
            }
        }

        /// <summary>Enables all blenders that <c>DisableSiblingBlenders</c> has ever disabled.</summary>
        public void EnableSiblings()
        {
            foreach (var sibling in blender.DisabledSiblings) sibling.Enabled = true;
        }
    }
}
