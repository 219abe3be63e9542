namespace Varnolo.Core.Utilities;

/// <summary>Cuts and comparisons of texts. A cut at a marker that is not there leaves the text whole.</summary>
public static partial class CoreExtensions
{
    /// <summary>What follows the first marker; with <paramref name="include"/>, the marker too.</summary>
    public static string From(this string value, string from, bool include = false) => value.From(from, value.Length, include);

    /// <summary>The same, with the marker looked for among the first characters only.</summary>
    public static string From(this string value, string from, int count, bool include = false) =>
        value.CutBefore(value.IndexOf(from, 0, Math.Min(count, value.Length), StringComparison.Ordinal), from, include);

    public static string FromLast(this string value, string from, bool include = false) =>
        value.CutBefore(value.LastIndexOf(from, StringComparison.Ordinal), from, include);

    /// <summary>What precedes the first marker; with <paramref name="include"/>, the marker too.</summary>
    public static string To(this string value, string to, bool include = false) => value.To(to, value.Length, include);

    public static string To(this string value, string to, int count, bool include = false) =>
        value.CutAfter(value.IndexOf(to, 0, Math.Min(count, value.Length), StringComparison.Ordinal), to, include);

    public static string ToLast(this string value, string to, bool include = false) =>
        value.CutAfter(value.LastIndexOf(to, StringComparison.Ordinal), to, include);

    public static string Concatenate(this IEnumerable<string?> list, string concatenator) => string.Join(concatenator, list);

    /// <summary>The first position at which two texts differ, or −1 when they are equal.</summary>
    public static int Different(this string str, string compareString) =>
        str == compareString ? -1 : str.AsSpan().CommonPrefixLength(compareString);

    /// <summary>The last separator up to the first difference, or −1: where the differing piece of a path begins.</summary>
    public static int Different(this string str, string compareString, string separator)
    {
        var position = str.Different(compareString);
        return position < 0 ? -1 : str.AsSpan(0, Math.Min(position + 1, str.Length)).LastIndexOf(separator);
    }

    /// <summary>Cuts a longer text to this length and marks the cut behind it.</summary>
    public static string Ellipsis(this string str, int length, string ellipsis = "...") =>
        str.Length > length ? str[..length] + ellipsis : str;

    private static string CutBefore(this string value, int position, string marker, bool include) =>
        position < 0 ? value : value[(include ? position : position + marker.Length)..];

    private static string CutAfter(this string value, int position, string marker, bool include) =>
        position < 0 ? value : value[..(include ? position + marker.Length : position)];
}
