using System.Diagnostics;
using Levels.Journey;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>
/// How hard the levels are, and what they are like: model players play all that are written by hand and samples of the
/// rest. Whoever changes a level looks at its row here, and at its neighbours'.
/// </summary>
static class LevelBench
{
    private const int MatchesOfALevel = 300, SampleDistance = 37;

    public static void Run(int from = 1, int to = int.MaxValue, string? picture = null)
    {
        using var world = new LevelWorld();
        var watch = Stopwatch.StartNew();
        List<LevelRow> rows = [.. Itinerary.All.Where(level => level.Number >= from && level.Number <= to && (to < int.MaxValue || level.Number <= Itinerary.Handmade.Length || level.Number % SampleDistance == 0)).Select(level => LevelRow.Measure(world, level, MatchesOfALevel))];
        Console.WriteLine(LevelRow.Head);
        foreach (var row in rows) Console.WriteLine(row);
        Console.WriteLine();
        foreach (var complaint in LevelRules.Check(rows)) Console.WriteLine(complaint);
        Console.WriteLine($"Of the wins {rows.Average(static row => row.Stars(3)):F0} % earn three stars, {rows.Average(static row => row.Stars(4)):F0} % four, {rows.Average(static row => row.Stars(5)):F0} % five");
        Console.WriteLine($"{rows.Count} levels, {MatchesOfALevel} matches each and player, {watch.Elapsed.TotalSeconds:F0} s");
        if (picture != null) LevelCurve.Paint(rows, picture);
    }
}

/// <summary>A level and how it went for everybody.</summary>
/// <param name="Scoring">What its stars take.</param>
sealed record LevelRow(Level Level, LevelReport[] Players, LevelReport AfterLosses, LevelBasedScoringConfig Scoring)
{
    /// <summary>So many losses one after the other, and the game helps.</summary>
    private const int Losses = 3;

    public static string Head => $"level {string.Concat(ModelPlayer.All.Select(static player => $"{player.Name,10}"))}  after 3 lost  seconds  captures  extra  dry  3, 4, 5 stars  ";

    public LevelReport OneAhead => Players[2];

    public double Stars(int atLeast) => OneAhead.GetStarShare(Scoring, atLeast);

    public static LevelRow Measure(LevelWorld world, Level level, int matches) => new(
        level, [.. ModelPlayer.All.Select(player => world.Play(level.Number, player, matches))], world.Play(level.Number, ModelPlayer.LooksOneAhead, matches, lossesBefore: Losses), world.Stars.GetConfigForLevel(level.Number));

    public override string ToString() =>
        $"{Level.Number,5} {string.Concat(Players.Select(static report => $"{report.Wins,10:F0}"))}{AfterLosses.Wins,14:F0}"
        + $"{OneAhead.MedianSeconds,9:F0}{OneAhead.Captures,10:F1}{OneAhead.ExtraMoves,7:F1}{OneAhead.DryRounds,5:F0}{Stars(3),6:F0}{Stars(4),4:F0}{Stars(5),4:F0}  {Level.Note}";
}

/// <summary>What the levels promise.</summary>
static class LevelRules
{
    private const int MostAmbushes = 8, MostToss = 70;

    /// <summary>How often somebody wins who looks one move ahead, in percent.</summary>
    public static (int Least, int Most) GetWins(Level level) => level switch
    {
        { Number: < 7 } => (90, 100),
        { Number: < 10 } => (55, 95),
        { Number: 10 } => (60, 80),
        { IsBoss: true } => (35, 60),
        _ => (55, 85),
    };

    /// <summary>By how much a share of wins breaks the promise.</summary>
    public static double GetMiss(Level level, double wins)
    {
        var (least, most) = GetWins(level);
        return Math.Max(0, Math.Max(least - wins, wins - most));
    }

    public static IEnumerable<string> Check(IReadOnlyList<LevelRow> rows)
    {
        foreach (var row in rows)
        {
            var (number, wins) = (row.Level.Number, row.OneAhead.Wins);
            if (number < 7 && row.Players[1].Wins < 95) yield return $"{number}: who follows the hints wins only {row.Players[1].Wins:F0} %";
            if (GetMiss(row.Level, wins) > 0) yield return $"{number}: who looks one move ahead wins {wins:F0} %, not {GetWins(row.Level)}";
            if (!row.Level.IsBoss && row.OneAhead.MedianSeconds is < 30 or > 120) yield return $"{number}: takes {row.OneAhead.MedianSeconds:F0} s";
            if (number >= 7 && row.OneAhead.Ambushes > MostAmbushes) yield return $"{number}: {row.OneAhead.Ambushes:F0} % of its rounds are over before both have moved twice";
            if (row.OneAhead.Toss > MostToss) yield return $"{number}: who begins decides it ({row.OneAhead.Toss:F0} %)";
            if (number > 10 && row.AfterLosses.Wins < wins - 3) yield return $"{number}: losing makes it harder ({wins:F0} to {row.AfterLosses.Wins:F0} %)";
        }
    }
}
