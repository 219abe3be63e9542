namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Always returns an empty list, because the comparison of texts isn't implemented yet.</summary>
        public static List<CoreU.Diff> GetDiffs(string text1, string text2, params char[] separators) => [];
    }
}
