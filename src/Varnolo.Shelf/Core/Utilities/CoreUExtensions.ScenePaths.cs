using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Returns the node or component at a path in the active scene, or null if there is none. Throws if the path itself is null.</summary>
        public static Stageobject? GetByScenePath(string? path) => CoreU.GetByScenePath(path, CoreU.ActiveRoots);
    }
}
