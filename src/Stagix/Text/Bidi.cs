namespace Stagix;

/// <summary>
/// The order in which pieces of a line stand when some of them run from right to left: enough of the full algorithm
/// for names, numbers and sentences in a game.
/// </summary>
internal static class Bidi
{
    public enum Direction { Neutral, Left, Right, Number }

    public static Direction Of(string cluster) => char.ConvertToUtf32(cluster, 0) switch
    {
        >= 0x0660 and <= 0x0669 or >= '0' and <= '9' => Direction.Number,
        >= 0x0590 and <= 0x08FF or >= 0xFB1D and <= 0xFDFF or >= 0xFE70 and <= 0xFEFF or >= 0x10800 and <= 0x10FFF or >= 0x1E800 and <= 0x1EFFF => Direction.Right,
        var character when System.Text.Rune.IsLetter(new(character)) => Direction.Left,
        _ => Direction.Neutral,
    };

    /// <summary>The embedding level of every piece: odd ones run from right to left.</summary>
    public static int[] Levels(IReadOnlyList<Direction> pieces)
    {
        var isRightToLeft = pieces.FirstOrDefault(static piece => piece is Direction.Left or Direction.Right) == Direction.Right;
        var levels = new int[pieces.Count];
        var before = isRightToLeft ? Direction.Right : Direction.Left;
        for (var i = 0; i < pieces.Count; i++)
        {
            var direction = pieces[i];
            if (direction == Direction.Neutral) direction = before == NextStrong(pieces, i) ? before : isRightToLeft ? Direction.Right : Direction.Left;
            levels[i] = (direction, isRightToLeft) switch
            {
                (Direction.Right, _) => 1,
                (Direction.Number, _) when before == Direction.Right => 2,
                (_, true) => 2,
                _ => 0,
            };
            if (pieces[i] is Direction.Left or Direction.Right) before = pieces[i];
        }
        return levels;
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

    private static Direction NextStrong(IReadOnlyList<Direction> pieces, int from)
    {
        for (; from < pieces.Count; from++)
            if (pieces[from] is Direction.Left or Direction.Right) return pieces[from];
        return Direction.Neutral;
    }
}
