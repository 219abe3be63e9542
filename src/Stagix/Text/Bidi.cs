using System.Text;

namespace Stagix;

/// <summary>
/// The order in which pieces of a line stand when some of them run from right to left: enough of the full algorithm
/// for names, numbers and sentences in a game.
/// </summary>
internal static class Bidi
{
    private enum Kind : byte { Neutral, Left, Right, Number, Separator, Sign }

    /// <summary>The embedding level of every cluster of a paragraph: odd ones run from right to left.</summary>
    public static byte[] Levels(IReadOnlyList<string> clusters)
    {
        var kinds = new Kind[clusters.Count];
        for (var i = 0; i < kinds.Length; i++) kinds[i] = Of(clusters[i]);
        if (Array.IndexOf(kinds, Kind.Right) < 0) return new byte[kinds.Length];

        var main = Array.Find(kinds, static kind => kind is Kind.Left or Kind.Right);
        JoinNumbers(kinds);
        ResolveNumbers(kinds, main);
        ResolveNeutrals(kinds, main);
        return Array.ConvertAll(kinds, kind => (byte)(kind == Kind.Right ? 1 : kind == Kind.Left && main == Kind.Left ? 0 : 2));
    }

    /// <summary>The indices of pieces from left to right.</summary>
    public static int[] Order(IReadOnlyList<int> levels)
    {
        int[] order = [.. Enumerable.Range(0, levels.Count)];
        for (var level = levels.DefaultIfEmpty().Max(); level > 0; level--)
            for (var start = 0; start < order.Length; start++)
            {
                var end = start;
                while (end < order.Length && levels[order[end]] >= level) end++;
                if (end == start) continue;
                Array.Reverse(order, start, end - start);
                start = end;
            }
        return order;
    }

    private static Kind Of(string cluster) => cluster.Base() switch
    {
        >= '0' and <= '9' or >= 0x0660 and <= 0x0669 or >= 0x06F0 and <= 0x06F9 => Kind.Number,
        >= 0x0590 and <= 0x08FF or >= 0xFB1D and <= 0xFDFF or >= 0xFE70 and <= 0xFEFE or >= 0x10800 and <= 0x10FFF or >= 0x1E800 and <= 0x1EFFF or 0x200F => Kind.Right,
        '.' or ',' or ':' or '/' or '+' or '-' or 0xA0 => Kind.Separator,
        '%' or '#' or '$' or '€' or '£' or '¥' or '°' => Kind.Sign,
        0x200E => Kind.Left,
        var character when Rune.IsLetter(new(character)) => Kind.Left,
        _ => Kind.Neutral,
    };

    // "1,250", "7:30" and "50%" are one number each.
    private static void JoinNumbers(Kind[] kinds)
    {
        for (var i = 0; i < kinds.Length; i++)
        {
            var (before, after) = (i > 0 ? kinds[i - 1] : Kind.Neutral, i + 1 < kinds.Length ? kinds[i + 1] : Kind.Neutral);
            kinds[i] = kinds[i] switch
            {
                Kind.Separator => before == Kind.Number && after == Kind.Number ? Kind.Number : Kind.Neutral,
                Kind.Sign => before == Kind.Number || after == Kind.Number ? Kind.Number : Kind.Neutral,
                var kind => kind,
            };
        }
    }

    // A number belongs to the text that it follows.
    private static void ResolveNumbers(Kind[] kinds, Kind main)
    {
        var before = main;
        for (var i = 0; i < kinds.Length; i++)
            if (kinds[i] is Kind.Left or Kind.Right) before = kinds[i];
            else if (kinds[i] == Kind.Number && before == Kind.Left) kinds[i] = Kind.Left;
    }

    // Spaces and marks go with their neighbours when both agree, else with the paragraph.
    private static void ResolveNeutrals(Kind[] kinds, Kind main)
    {
        for (var start = 0; start < kinds.Length; start++)
        {
            if (kinds[start] != Kind.Neutral) continue;
            var end = start;
            while (end < kinds.Length && kinds[end] == Kind.Neutral) end++;
            var before = start > 0 ? Side(kinds[start - 1]) : main;
            var after = end < kinds.Length ? Side(kinds[end]) : main;
            Array.Fill(kinds, before == after ? before : main, start, end - start);
            start = end;
        }

        static Kind Side(Kind kind) => kind == Kind.Number ? Kind.Right : kind;
    }
}
