using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>A board as plain stone counts: the player's own pits and store, then the opponent's.</summary>
public sealed class HintTableState(IReadOnlyList<int> slots)
{
    private const int Store = BoardStateData.PlayerStore;
    private const int FirstLevelWithExtraMoves = 2, FirstLevelWithCaptures = 3;

    private readonly ushort[] _slots = [.. slots.Take(BoardStateData.SlotCount).Select(static count => (ushort)count)];

    /// <summary>
    /// Returns the pit with the best score, from 0 to 5. Of equally good pits, it's the one nearest to the store. Returns −1 if all pits are empty, or if the
    /// store is empty and would stay so.
    /// </summary>
    public int FindBestPit(int level)
    {
        var bestScore = 0;
        var bestPit = -1;
        for (var pit = Store - 1; pit >= 0; pit--)
        {
            var score = ScoreMove(pit, level);
            if (score <= bestScore) continue;
            bestScore = score;
            bestPit = pit;
        }
        return bestPit;
    }

    /// <summary>Returns how many stones the store would hold after sowing this pit, or 0 if the pit is empty.</summary>
    /// <param name="level">From 2 on, an extra move counts as two more stones. From 3 on, captures count.</param>
    public int ScoreMove(int moveIndex, int level)
    {
        var count = _slots[moveIndex];
        if (count == 0) return 0;
        var store = _slots[Store];
        var end = (moveIndex + count) % BoardStateData.SlotCount;

        // Beyond the store are the opponent's pits. On its way there, the sow has left one stone in the store.
        if (end > Store) return store + 1;
        if (end == Store)
        {
            var gain = level >= FirstLevelWithExtraMoves ? 3 : 1;
            return store + gain;
        }
        // The sow ends in one of the player's own pits. If it went around the board, it also left a stone in the store, which this quick estimate ignores.
        var opposite = _slots[BoardStateOperations.GetOppositeSlotIndex(end)];
        var captures = level >= FirstLevelWithCaptures && _slots[end] == 0 && opposite > 0;
        return captures ? store + opposite + 1 : store;
    }
}

/// <summary>Suggests a pit by looking one move ahead. Fast, but not always right.</summary>
public static class HintScore
{
    /// <summary>Returns a pit from 0 to 5, or −1 if there is nothing to suggest.</summary>
    public static int GetBestMoveIndex(IReadOnlyList<int> slotCounts, int level) => new HintTableState(slotCounts).FindBestPit(level);
}
