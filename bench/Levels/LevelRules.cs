using Levels.Journey;

namespace Bench.Levels;

/// <summary>The rules that levels should keep. All values are in percent unless noted otherwise.</summary>
static class LevelRules
{
    private const double LeastSeconds = 30, LeastSprintSeconds = 15, MaxAmbushes = 8, MaxFirstMove = 35, MaxFarEnds = 50;

    /// <summary>The maximum share of rounds that a good player wins by their second turn.</summary>
    private const double MaxRushes = 50, MaxSprintRushes = 75;

    /// <summary>The maximum share of rounds that end before a good player's second turn. None may end before their first.</summary>
    private const double MaxEarlyEnds = 50;

    private const double PriceOfHaste = 30, PriceOfHelplessness = 40;

    /// <summary>The range of a regular player's wins.</summary>
    public static (int Least, int Most) GetWins(Level level) => level switch
    {
        { Number: < 7 } => (90, 100),
        { Number: < 10 } => (55, 95),
        { Number: 10 } => (45, 80),
        { IsBoss: true } => (45, 60),
        _ => (55, 85),
    };

    /// <summary>Returns by how much a share of wins is outside that range.</summary>
    public static double GetMiss(Level level, double wins)
    {
        var (least, most) = GetWins(level);
        return Math.Max(0, Math.Max(least - wins, wins - most));
    }

    /// <summary>Returns the total penalty for a level's faults, such as rounds that end too early or too far apart.</summary>
    public static double GetPrice(Level level, LevelReport report, LevelReport good) => GetFaults(level, report, good).Sum(static fault => fault.Price);

    /// <param name="good">The level's results for a good player.</param>
    public static IEnumerable<(string Fault, double Price)> GetFaults(Level level, LevelReport report, LevelReport good)
    {
        var isSprint = level.Chapter.Id == "sprint";
        var least = isSprint ? LeastSprintSeconds : LeastSeconds;
        var mostRushes = isSprint ? MaxSprintRushes : MaxRushes;
        if (report.Seconds < least) yield return ($"a round takes {report.Seconds:F0} s", least - report.Seconds);
        if (good.Rushes > mostRushes) yield return ($"a good player wins {good.Rushes:F0} % of its rounds by their second turn", (good.Rushes - mostRushes) / 2);
        if (report.Ambushes > MaxAmbushes)
            yield return ($"{report.Ambushes:F0} % of its rounds end before both sides have moved twice", report.Ambushes - MaxAmbushes);
        if (good.EarlyEnds > MaxEarlyEnds)
            yield return ($"a round ends before a good player's second turn in {good.EarlyEnds:F0} % of the cases", PriceOfHaste);
        if (report.OpponentSows is { } sows)
            yield return ($"the opponent can win a round with {sows} sows before the player has moved", PriceOfHelplessness);
        if (report.FirstMove > MaxFirstMove) yield return ($"the first move is worth {report.FirstMove:F0} percentage points", (report.FirstMove - MaxFirstMove) / 2);
        if (report.FarEnds > MaxFarEnds)
            yield return ($"{report.FarEnds:F0} % of its rounds end twelve or more stones apart", (report.FarEnds - MaxFarEnds) / 2);
    }
}
