using System.Globalization;
using System.Text;

namespace Stagix;

/// <summary>Finds clusters in a text. A cluster is what readers see as one character, even if it consists of several.</summary>
internal static class Clusters
{
    /// <summary>Returns the first character of the cluster, which the others are combined with.</summary>
    public static int Base(this string cluster) =>
        Rune.TryGetRuneAt(cluster, 0, out var rune) ? rune.Value : Rune.ReplacementChar.Value;

    /// <summary>Returns the end of the cluster at this index.</summary>
    public static int After(string text, int index) =>
        index >= text.Length ? text.Length : index + StringInfo.GetNextTextElementLength(text, index);

    /// <summary>Returns the start of the cluster that ends at this index.</summary>
    public static int Before(string text, int index)
    {
        var start = 0;
        for (var next = After(text, start); next < index; next = After(text, start)) start = next;
        return start;
    }

    /// <summary>Shortens the text to a number of characters without splitting a cluster.</summary>
    public static string Shorten(string text, int length)
    {
        if (text.Length <= length) return text;
        var end = 0;
        for (var next = After(text, end); next <= length; next = After(text, next)) end = next;
        return text[..end];
    }
}
