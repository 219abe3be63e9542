using Varnolo.Match.Engine;

namespace Varnolo.Tracking.Game;

/// <summary>Statistics about one side in a match.</summary>
internal sealed class PlayerMatchStatistics
{
    /// <summary>The side's perk, or an empty string. The only perk is <see cref="BoostType.TakeOne"/>.</summary>
    public string PerkEquipped { get; set; } = "";
    public int PerkActivatedCount { get; set; }

    /// <summary>The number of times each boost was used, in the order of first use.</summary>
    public OrderedDictionary<string, int> BoostUsageCounts { get; } = [];

    public int MoveCount { get; set; }
    public int CaptureCount { get; set; }
    public int ExtraMoveCount { get; set; }

    /// <summary>The highest number of moves and boosts in one turn.</summary>
    public int MaxConsecutiveMoves { get; set; }

    /// <summary>Returns how often each boost was used, for example "Swap:2,TakeOne:1".</summary>
    public string GetBoostsActivatedString() => string.Join(',', BoostUsageCounts.Select(static boost => $"{boost.Key}:{boost.Value}"));

    /// <summary>Adds one of this side's turns to the statistics.</summary>
    internal void Count(TurnData turn)
    {
        var consecutiveMoves = 0;
        foreach (var move in turn.Moves)
        {
            var isOwn = move.MovePlayed.MoveData?.PlayerId == turn.TurnPlayerId;
            switch (move.MoveType)
            {
                case MoveType.Sow when isOwn:
                    MoveCount++;
                    consecutiveMoves++;
                    break;
                case MoveType.Boost when isOwn:
                    Count(MatchDataAnalyzer.GetBoostTypeFromMove(move));
                    consecutiveMoves++;
                    break;
                // The rest follows from the moves above.
                case MoveType.Capture:
                    CaptureCount++;
                    break;
                case MoveType.ExtraMove:
                    ExtraMoveCount++;
                    break;
            }
        }
        MaxConsecutiveMoves = Math.Max(MaxConsecutiveMoves, consecutiveMoves);
    }

    private void Count(string boostType)
    {
        if (boostType.Length == 0) return;
        var isPerk = boostType == BoostType.TakeOne;
        if (isPerk) PerkActivatedCount++;
        BoostUsageCounts[boostType] = BoostUsageCounts.GetValueOrDefault(boostType) + 1;
    }
}
