using System.Globalization;
using System.Text;

namespace Stagix;

/// <summary>Clusters: what a reader takes for one character, whatever it is made of.</summary>
internal static class Clusters
{
    /// <summary>The character on which the others of the cluster sit.</summary>
    public static int Base(this string cluster) =>
        Rune.TryGetRuneAt(cluster, 0, out var rune) ? rune.Value : Rune.ReplacementChar.Value;

    /// <summary>Where the cluster at this index ends.</summary>
    public static int After(string text, int index) =>
        index >= text.Length ? text.Length : index + StringInfo.GetNextTextElementLength(text, index);

    /// <summary>Where the cluster that ends at this index begins.</summary>
    public static int Before(string text, int index)
    {
        var start = 0;
        for (var next = After(text, start); next < index; next = After(text, start)) start = next;
        return start;
    }

    /// <summary>As much of the text as fits into so many characters without cutting through a cluster.</summary>
    public static string Shorten(string text, int length)
    {
        if (text.Length <= length) return text;
        var end = 0;
        for (var next = After(text, end); next <= length; next = After(text, next)) end = next;
        return text[..end];
    }
}
