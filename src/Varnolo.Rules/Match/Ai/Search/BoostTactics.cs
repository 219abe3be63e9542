using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>
/// Decides whether a bot uses a boost before it sows, and on which pit. However well it plays, it strikes where the
/// other side feels it: at its piles, and at the pits from which it would move again.
/// </summary>
internal static class BoostTactics
{
    private const int LeastBurnt = 5, ExtraMoveWorth = 3;

    /// <param name="firstPit">Where the bot's own pits begin.</param>
    /// <param name="eagerness">What using a boost is worth to the bot by itself, in stones.</param>
    /// <param name="leastGain">The stones that a boost must gain.</param>
    public static bool TryChoose(
        ReadOnlySpan<int> board, int firstPit, List<UsableBoost> boosts, float eagerness, float leastGain, out UsableBoost chosen, out int target)
    {
        chosen = default;
        target = -1;
        var best = leastGain - eagerness;
        foreach (var boost in boosts)
        {
            if (board[firstPit + 6] < boost.Cost) continue;
            var first = boost.GetFirstTarget(firstPit);
            for (var pit = first; pit < first + 6; pit++)
            {
                var gain = GetGain(board, boost.Event, pit, first);
                if (gain <= 0 || gain < best || gain == best && target >= 0) continue;
                best = gain;
                chosen = boost;
                target = pit;
            }
        }
        return target >= 0;
    }

    /// <param name="first">Where the side begins that the pit lies on.</param>
    private static int GetGain(ReadOnlySpan<int> board, TurnEvents boost, int pit, int first)
    {
        var stones = board[pit];
        var distance = first + 6 - pit;
        return boost switch
        {
            TurnEvents.Incinerate => stones >= LeastBurnt ? stones : 0,

            // The farthest pit is pushed over to the bot's own side.
            TurnEvents.BackOne when pit == first => stones,
            TurnEvents.BackOne => stones == distance && board[pit - 1] + stones != distance + 1 ? ExtraMoveWorth : 0,
            TurnEvents.Swap => board[BoardStateOperations.GetOppositeSlotIndex(pit)] - stones,
            TurnEvents.TakeOne => stones == distance + 1 ? ExtraMoveWorth : 0,
            _ => 0,
        };
    }
}
