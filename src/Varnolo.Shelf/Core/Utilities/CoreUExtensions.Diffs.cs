namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Not implemented yet: should return the lines that differ, but always returns an empty list.</summary>
        public static List<CoreU.Diff> GetDiffs(string text1, string text2, params char[] separators) => [];
    }
}
