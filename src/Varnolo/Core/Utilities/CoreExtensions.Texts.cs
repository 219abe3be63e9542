namespace Varnolo.Core.Utilities;

/// <summary>Cuts and compares strings. If the marker for a cut isn't found, the whole string is returned.</summary>
public static partial class CoreExtensions
{
    /// <summary>Returns the text after the first marker, or the whole text if there is none.</summary>
    /// <param name="include">Whether to return the marker, too.</param>
    public static string From(this string value, string from, bool include = false) => value.From(from, value.Length, include);

    /// <summary>Like the other overload, but only searches the first <paramref name="count"/> characters for the marker.</summary>
    public static string From(this string value, string from, int count, bool include = false) =>
        value.CutBefore(value.IndexOf(from, 0, Math.Min(count, value.Length), StringComparison.Ordinal), from, include);

    /// <summary>Returns the text after the last marker, or the whole text if there is none.</summary>

    public static string FromLast(this string value, string from, bool include = false) =>
        value.CutBefore(value.LastIndexOf(from, StringComparison.Ordinal), from, include);

    /// <summary>Returns the text before the first marker, or the whole text if there is none.</summary>
    /// <param name="include">Whether to return the marker, too.</param>
    public static string To(this string value, string to, bool include = false) => value.To(to, value.Length, include);

    /// <summary>Like the other overload, but only searches the first <paramref name="count"/> characters for the marker.</summary>
    public static string To(this string value, string to, int count, bool include = false) =>
        value.CutAfter(value.IndexOf(to, 0, Math.Min(count, value.Length), StringComparison.Ordinal), to, include);

    /// <summary>Returns the text before the last marker, or the whole text if there is none.</summary>

    public static string ToLast(this string value, string to, bool include = false) =>
        value.CutAfter(value.LastIndexOf(to, StringComparison.Ordinal), to, include);

    /// <summary>Finds the first difference. Returns its index, or −1 if the strings are equal. For "a/b/c" and "a/b/d", this is 4.</summary>
    public static int Different(this string str, string compareString) =>
        str == compareString ? -1 : str.AsSpan().CommonPrefixLength(compareString);

    /// <summary>
    /// Returns the index of the separator before the first part that differs, or −1 if there is none. For "a/b/c" and "a/b/d", separated by "/", this is 3.
    /// </summary>
    public static int Different(this string str, string compareString, string separator)
    {
        var firstDifference = str.Different(compareString);
        if (firstDifference < 0) return -1;
        // Include the different character itself, because it may be the separator.
        var searchedLength = Math.Min(firstDifference + 1, str.Length);
        return str.AsSpan(0, searchedLength).LastIndexOf(separator);
    }

    /// <summary>Removes everything before the marker at this position, and the marker too unless it should be included.</summary>
    private static string CutBefore(this string value, int position, string marker, bool include)
    {
        if (position < 0) return value;
        return include ? value[position..] : value[(position + marker.Length)..];
    }

    /// <summary>Removes everything after the marker at this position, and the marker too unless it should be included.</summary>
    private static string CutAfter(this string value, int position, string marker, bool include)
    {
        if (position < 0) return value;
        return include ? value[..(position + marker.Length)] : value[..position];
    }
}
