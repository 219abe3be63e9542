namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    public static string Concatenate(this IEnumerable<string?> list, string concatenator) => string.Join(concatenator, list);

    /// <summary>Shortens a string that exceeds the length, and appends the ellipsis to it.</summary>
    public static string Ellipsis(this string str, int length, string ellipsis = "...") =>
        str.Length > length ? str[..length] + ellipsis : str;
}
