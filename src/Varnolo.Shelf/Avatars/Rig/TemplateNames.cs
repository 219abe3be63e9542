namespace Varnolo.Avatars.Rig;

/// <summary>Second names for members that have to do with templates, which they call "stagemolds", and a search for the poses next to a ratio.</summary>
public static class TemplateNames
{
    extension(AvatarPiece piece)
    {
        public AvatarPiece? Stagemold => piece.Template;
    }

    extension(AvatarControl avatar)
    {
        public IReadOnlyList<AvatarComponent> AvatarComponentStagemolds => avatar.Templates;
        public void RemoveComponentStagemold(AvatarComponent template) => avatar.RemoveComponent(template);

        /// <summary>Whether the component stays on the avatar because another one requires it.</summary>
        public bool HasDependencyProtection(AvatarComponent component) => avatar.IsRequired(component);
    }

    extension(RenderIndexSet set)
    {
        /// <summary>Throws an exception that names the unknown space.</summary>
        public void HandleUnfoundSpace(string space) => throw new ArgumentException($"Unimplemented space: {space}");
    }

    // A blend has poses at some ratios from 0 to 1. These find the two between which a ratio lies.
    extension(Blend blend)
    {
        /// <summary>Returns the ratio of the nearest pose below the given ratio, or 0 if there is none.</summary>
        /// <param name="fallback">Whether to return the ratio of the nearest pose above instead if there is no pose at 0.</param>
        public float GetLeftBlendEndRatio(float ratio, bool fallback)
        {
            var left = FindRatioBelow(blend, ratio);
            if (blend.HasKeyAt(left) || !fallback) return left;
            return FindRatioFrom(blend, ratio);
        }

        /// <summary>Returns the ratio of the nearest pose at or above the given ratio, or 1 if there is none.</summary>
        /// <param name="fallback">Whether to return the ratio of the nearest pose below instead if there is no pose at 1.</param>
        public float GetRightBlendEndRatio(float ratio, bool fallback)
        {
            var right = FindRatioFrom(blend, ratio);
            if (blend.HasKeyAt(right) || !fallback) return right;
            return FindRatioBelow(blend, ratio);
        }
    }

    private static float FindRatioBelow(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key < ratio).Append(0).Max();

    private static float FindRatioFrom(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key >= ratio).Append(1).Min();
}
