namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="RenderIndexSet"/> that the game doesn't use.</summary>
internal static class RenderIndexSetExtensions
{
    extension(RenderIndexSet renderIndexSet)
    {
        /// <summary>Returns the lowest and the highest sorting order of the space, as limits for a slider in avatar editors.</summary>
        public (float Low, float High) GetSortingIndexRange(string space)
        {
            var index = renderIndexSet.GetSortingIndex(space);
            return (index - renderIndexSet.IndexInterval / 2, index + renderIndexSet.IndexInterval / 2 - 1);
        }
    }
}
