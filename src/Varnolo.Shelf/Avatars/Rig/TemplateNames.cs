namespace Varnolo.Avatars.Rig;

/// <summary>The names by which avatar editors call members that have to do with templates, or "stagemolds".</summary>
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

    extension(Blend blend)
    {
        /// <summary>Returns the ratio of the nearest pose below the given ratio, or 0 if there is none.</summary>
        /// <param name="fallback">Whether to return the nearest one above instead if there is no pose at 0 either.</param>
        public float GetLeftBlendEndRatio(float ratio, bool fallback)
        {
            var left = FindRatioBelow(blend, ratio);
            return fallback && !blend.HasKeyAt(left) ? FindRatioFrom(blend, ratio) : left;
        }

        /// <summary>Returns the ratio of the nearest pose at or above the given ratio, or 1 if there is none.</summary>
        /// <param name="fallback">Whether to return the nearest one below instead if there is no pose at 1 either.</param>
        public float GetRightBlendEndRatio(float ratio, bool fallback)
        {
            var right = FindRatioFrom(blend, ratio);
            return fallback && !blend.HasKeyAt(right) ? FindRatioBelow(blend, ratio) : right;
        }
    }

    private static float FindRatioBelow(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key < ratio).Append(0).Max();

    private static float FindRatioFrom(Blend blend, float ratio) => blend.BlendEnds.Keys.Where(key => key >= ratio).Append(1).Min();
}
