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
        Resolve(clusters, start: 0, end: clusters.Count, outerLevel: 0, levels);
        return levels;
    }

    /// <summary>
    /// Sets the levels from start to end. An isolated part counts as one neutral character in the surrounding text. Its content is a separate paragraph.
    /// </summary>
    private static void Resolve(IReadOnlyList<string> clusters, int start, int end, int outerLevel, byte[] levels)
    {
        var (kinds, isolates) = FindKinds(clusters, start, end);
        // Text without letters runs from left to right.
        var firstLetter = Array.Find(kinds, static kind => kind is Kind.Left or Kind.Right);
        var baseDirection = firstLetter == Kind.Right ? Kind.Right : Kind.Left;
        // Odd levels run from right to left, so a paragraph with the other direction is one level higher than the text around it.
        var outerDirection = IsRightToLeft(outerLevel) ? Kind.Right : Kind.Left;
        var level = baseDirection == outerDirection ? outerLevel : outerLevel + 1;
        if (kinds.Contains(Kind.Right))
        {
            JoinNumbers(kinds);
            ResolveNumbers(kinds, baseDirection);
            ResolveNeutrals(kinds, baseDirection);
        }
        else Array.Fill(kinds, Kind.Left);
        for (var i = 0; i < kinds.Length; i++) levels[start + i] = (byte)GetLevel(kinds[i], level);
        foreach (var (contentStart, contentEnd) in isolates)
        {
            var surroundingLevel = levels[contentStart - 1];
            Resolve(clusters, contentStart, contentEnd, surroundingLevel, levels);
        }
    }

    /// <summary>Returns the kinds of the clusters from start to end, and where the content of isolated parts starts and ends.</summary>
    private static (Kind[] Kinds, List<(int Start, int End)> Isolates) FindKinds(IReadOnlyList<string> clusters, int start, int end)
    {
        var kinds = new Kind[end - start];
        Array.Fill(kinds, Kind.Neutral);
        var isolates = new List<(int Start, int End)>();
        var index = start;
        while (index < end)
        {
            kinds[index - start] = GetKind(clusters[index]);
            var isIsolate = clusters[index].Base() == FirstStrongIsolate;
            index++;
            if (!isIsolate) continue;

            // Skip the content, which stays neutral here.
            var contentStart = index;
            while (index < end && clusters[index].Base() != PopIsolate) index++;
            isolates.Add((contentStart, index));
        }
        return (kinds, isolates);
    }

    public static bool IsRightToLeft(int level) => level % 2 == 1;

    /// <summary>Returns the level of a cluster in a paragraph of the given level. Numbers in right-to-left text run from left to right.</summary>
    private static int GetLevel(Kind kind, int paragraphLevel) => kind switch
    {
        Kind.Right => IsRightToLeft(paragraphLevel) ? paragraphLevel : paragraphLevel + 1,
        Kind.Left => IsRightToLeft(paragraphLevel) ? paragraphLevel + 1 : paragraphLevel,
        // All other kinds have been resolved, so this is a number.
        _ => IsRightToLeft(paragraphLevel) ? paragraphLevel + 1 : paragraphLevel + 2,
    };

    /// <summary>Returns the indices of the parts from left to right.</summary>
    public static int[] Order(IReadOnlyList<int> levels)
    {
        int[] order = [.. Enumerable.Range(0, levels.Count)];
        // Reverse every sequence of the highest level, then every sequence of that level or the next lower one, and so on.
        for (var level = levels.DefaultIfEmpty().Max(); level > 0; level--)
        {
            var start = 0;
            while (start < order.Length)
            {
                var end = start;
                while (end < order.Length && levels[order[end]] >= level) end++;
                Array.Reverse(order, start, end - start);
                // The part that ended the sequence has a lower level.
                start = end + 1;
            }
        }
        return order;
    }

    private static Kind GetKind(string cluster) => cluster.Base() switch
    {
        >= '0' and <= '9' or >= 0x0660 and <= 0x0669 or >= 0x06F0 and <= 0x06F9 => Kind.Number,
        // The Arabic decimal and thousands separators.
        0x066B or 0x066C => Kind.Separator,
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
        var direction = baseDirection;
        foreach (ref var kind in kinds.AsSpan())
        {
            if (kind is Kind.Left or Kind.Right) direction = kind;
            else if (kind == Kind.Number && direction == Kind.Left) kind = Kind.Left;
        }
    }

    // Spaces and punctuation take the direction of their neighbours if both agree, otherwise that of the paragraph.
    private static void ResolveNeutrals(Kind[] kinds, Kind baseDirection)
    {
        var start = Array.IndexOf(kinds, Kind.Neutral);
        while (start >= 0)
        {
            var end = start;
            while (end < kinds.Length && kinds[end] == Kind.Neutral) end++;
            var before = start > 0 ? GetDirection(kinds[start - 1]) : baseDirection;
            var after = end < kinds.Length ? GetDirection(kinds[end]) : baseDirection;
            Array.Fill(kinds, before == after ? before : baseDirection, start, end - start);
            start = Array.IndexOf(kinds, Kind.Neutral, end);
        }

        // Only numbers in right-to-left text are left.
        static Kind GetDirection(Kind kind) => kind == Kind.Number ? Kind.Right : kind;
    }
}
