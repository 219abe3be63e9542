using Levels.Journey;

namespace Bench.Levels;

/// <summary>The rules that levels should follow. All values are in percent unless noted otherwise.</summary>
static class LevelRules
{
    private const double MinSeconds = 30, MinSprintSeconds = 15, MaxShortRounds = 8, MaxFirstMove = 35, MaxFarEnds = 50;

    /// <summary>The maximum percentage of rounds that a good player wins by their second turn.</summary>
    private const double MaxQuickWins = 50, MaxSprintQuickWins = 75;

    /// <summary>
    /// The maximum percentage of rounds that a good player can win with a few sows, or that end before their second turn. The opponent must never be
    /// able to win before the player's first.
    /// </summary>
    private const double MaxEarlyEnds = 50;

    private const double EarlyEndPenalty = 30, OpponentWinPenalty = 40;

    /// <summary>Returns the allowed range for a regular player's win rate.</summary>
    public static (int Least, int Most) GetWins(Level level) => level switch
    {
        { Number: < 7 } => (90, 100),
        { Number: < 10 } => (55, 95),
        { Number: 10 } => (45, 80),
        { IsBoss: true } => (45, 60),
        _ => (55, 85),
    };

    /// <summary>Returns how far a win rate is outside the range of <see cref="GetWins"/>.</summary>
    public static double GetMiss(Level level, double wins)
    {
        var (least, most) = GetWins(level);
        return Math.Max(0, Math.Max(least - wins, wins - most));
    }

    /// <summary>Returns the total penalty for a level's faults, such as rounds that end too early or with too large a lead.</summary>
    public static double GetPrice(Level level, LevelReport report, LevelReport good) => GetFaults(level, report, good).Sum(static fault => fault.Price);

    /// <param name="good">The level's results for a good player.</param>
    public static IEnumerable<(string Fault, double Price)> GetFaults(Level level, LevelReport report, LevelReport good)
    {
        var isSprint = level.Chapter.Id == "sprint";
        var minSeconds = isSprint ? MinSprintSeconds : MinSeconds;
        var maxQuickWins = isSprint ? MaxSprintQuickWins : MaxQuickWins;
        if (report.Seconds < minSeconds) yield return ($"a round takes only {report.Seconds:F0} s", minSeconds - report.Seconds);
        if (good.QuickWins > maxQuickWins)
            yield return ($"a good player wins {good.QuickWins:F0} % of its rounds by their second turn", (good.QuickWins - maxQuickWins) / 2);
        if (report.ShortRounds > MaxShortRounds)
            yield return ($"{report.ShortRounds:F0} % of its rounds end before both sides have moved twice", report.ShortRounds - MaxShortRounds);
        if (good.EarlyEnds > MaxEarlyEnds)
            yield return ($"a round ends before a good player's second turn in {good.EarlyEnds:F0} % of the cases", EarlyEndPenalty);
        if (report.OpponentSows is { } sows)
            yield return ($"the opponent can win a round with {sows} sows before the player has moved", OpponentWinPenalty);
        if (report.FirstMoveAdvantage > MaxFirstMove)
            yield return ($"the first move is worth {report.FirstMoveAdvantage:F0} percentage points", (report.FirstMoveAdvantage - MaxFirstMove) / 2);
        if (report.FarEnds > MaxFarEnds)
            yield return ($"{report.FarEnds:F0} % of its rounds end twelve or more stones apart", (report.FarEnds - MaxFarEnds) / 2);
    }
}
