using System.Text;

namespace Stagix;

/// <summary>
/// Puts the parts of a line in their visual order if some of them run from right to left. Implements as much of the Unicode algorithm as the names, numbers and
/// sentences of a game need.
/// </summary>
internal static class Bidi
{
    private enum Kind : byte { Neutral, Left, Right, Number, Separator, Sign }

    private const int FirstStrongIsolate = 0x2068, PopIsolate = 0x2069;

    /// <summary>Returns the embedding level of every cluster of a paragraph. Odd levels run from right to left.</summary>
    public static byte[] Levels(IReadOnlyList<string> clusters)
    {
        var levels = new byte[clusters.Count];
        Resolve(clusters, 0, clusters.Count, 0, levels);
        return levels;
    }

    /// <summary>
    /// Sets the levels from start to end. An isolated part counts as one neutral character in the surrounding text. Its content is a separate paragraph.
    /// </summary>
    private static void Resolve(IReadOnlyList<string> clusters, int start, int end, int outerLevel, byte[] levels)
    {
        var kinds = new Kind[end - start];
        List<(int Start, int End)>? isolates = null;
        for (var i = start; i < end; i++)
        {
            kinds[i - start] = GetKind(clusters[i]);
            if (clusters[i].Base() != FirstStrongIsolate) continue;
            var close = i + 1;
            while (close < end && clusters[close].Base() != PopIsolate) close++;
            (isolates ??= []).Add((i + 1, close));
            i = close - 1;
        }

        var baseDirection = Array.Find(kinds, static kind => kind is Kind.Left or Kind.Right);
        // The outer level if it has the paragraph's direction, otherwise the next higher one.
        var level = outerLevel + (outerLevel % 2 == (baseDirection == Kind.Right ? 1 : 0) ? 0 : 1);
        if (Array.IndexOf(kinds, Kind.Right) >= 0)
        {
            JoinNumbers(kinds);
            ResolveNumbers(kinds, baseDirection);
            ResolveNeutrals(kinds, baseDirection);
        }
        else Array.Fill(kinds, Kind.Left);
        for (var i = 0; i < kinds.Length; i++)
            levels[start + i] = (byte)(level + (kinds[i], level % 2) switch { (Kind.Right, 1) or (Kind.Left, 0) => 0, (Kind.Number, 0) => 2, _ => 1 });
        foreach (var (first, last) in isolates ?? []) Resolve(clusters, first, last, levels[first - 1], levels);
    }

    /// <summary>Returns the indices of the parts from left to right.</summary>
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

    private static Kind GetKind(string cluster) => cluster.Base() switch
    {
        >= '0' and <= '9' or >= 0x0660 and <= 0x0669 or >= 0x06F0 and <= 0x06F9 => Kind.Number,
        >= 0x0590 and <= 0x08FF
            or >= 0xFB1D and <= 0xFDFF
            or >= 0xFE70 and <= 0xFEFE
            or >= 0x10800 and <= 0x10FFF
            or >= 0x1E800 and <= 0x1EFFF
            or 0x200F => Kind.Right,
        '.' or ',' or ':' or '/' or '-' or 0xA0 => Kind.Separator,
        '%' or '+' or '#' or '$' or '€' or '£' or '¥' or '°' => Kind.Sign,
        0x200E => Kind.Left,
        var character when Rune.IsLetter(new(character)) => Kind.Left,
        _ => Kind.Neutral,
    };

    // "1,250", "7:30", "50%" and "+5" are one number each.
    private static void JoinNumbers(Kind[] kinds)
    {
        for (var i = 0; i < kinds.Length; i++)
        {
            var before = i > 0 ? kinds[i - 1] : Kind.Neutral;
            var after = i + 1 < kinds.Length ? kinds[i + 1] : Kind.Neutral;
            kinds[i] = kinds[i] switch
            {
                Kind.Separator => before == Kind.Number && after == Kind.Number ? Kind.Number : Kind.Neutral,
                Kind.Sign => before == Kind.Number || after == Kind.Number ? Kind.Number : Kind.Neutral,
                var kind => kind,
            };
        }
    }

    // Numbers after left-to-right text become part of it. After right-to-left text they stay separate, because their digits still run from left to right.
    private static void ResolveNumbers(Kind[] kinds, Kind baseDirection)
    {
        var before = baseDirection;
        for (var i = 0; i < kinds.Length; i++)
            if (kinds[i] is Kind.Left or Kind.Right) before = kinds[i];
            else if (kinds[i] == Kind.Number && before == Kind.Left) kinds[i] = Kind.Left;
    }

    // Spaces and punctuation take the direction of their neighbours if both agree, otherwise that of the paragraph.
    private static void ResolveNeutrals(Kind[] kinds, Kind baseDirection)
    {
        for (var start = 0; start < kinds.Length; start++)
        {
            if (kinds[start] != Kind.Neutral) continue;
            var end = start;
            while (end < kinds.Length && kinds[end] == Kind.Neutral) end++;
            var before = start > 0 ? Side(kinds[start - 1]) : baseDirection;
            var after = end < kinds.Length ? Side(kinds[end]) : baseDirection;
            Array.Fill(kinds, before == after ? before : baseDirection, start, end - start);
            start = end;
        }

        static Kind Side(Kind kind) => kind == Kind.Number ? Kind.Right : kind;
    }
}
