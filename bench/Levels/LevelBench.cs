using System.Diagnostics;
using Levels.Journey;

namespace Bench.Levels;

/// <summary>
/// How hard the levels are, and what they are like: model players play all that are written by hand and samples of the
/// rest. Whoever changes a level looks at its row here, and at its neighbours'.
/// </summary>
static class LevelBench
{
    private const int MatchesOfALevel = 300, SampleDistance = 37;

    public static void Run(string? picture)
    {
        using var world = new LevelWorld();
        var watch = Stopwatch.StartNew();
        List<LevelRow> rows = [.. Itinerary.All.Where(static level => level.Number <= Itinerary.Handmade.Length || level.Number % SampleDistance == 0).Select(level => LevelRow.Measure(world, level, MatchesOfALevel))];
        Console.WriteLine(LevelRow.Head);
        foreach (var row in rows) Console.WriteLine(row);
        Console.WriteLine();
        foreach (var complaint in LevelRules.Check(rows)) Console.WriteLine(complaint);
        Console.WriteLine($"{rows.Count} levels, {MatchesOfALevel} matches each and player, {watch.Elapsed.TotalSeconds:F0} s");
        if (picture != null) LevelCurve.Paint(rows, picture);
    }
}

/// <summary>A level and how it went for everybody.</summary>
sealed record LevelRow(Level Level, LevelReport[] Players, LevelReport AfterLosses)
{
    /// <summary>So many losses one after the other, and the game helps.</summary>
    private const int Losses = 3;

    public static string Head => $"level {string.Concat(ModelPlayer.All.Select(static player => $"{player.Name,10}"))}  after 3 lost  seconds  captures  extra  dry  ";

    public LevelReport OneAhead => Players[2];

    public static LevelRow Measure(LevelWorld world, Level level, int matches) => new(
        level, [.. ModelPlayer.All.Select(player => world.Play(level.Number, player, matches))], world.Play(level.Number, ModelPlayer.LooksOneAhead, matches, lossesBefore: Losses));

    public override string ToString() =>
        $"{Level.Number,5} {string.Concat(Players.Select(static report => $"{report.Wins,10:F0}"))}{AfterLosses.Wins,14:F0}"
        + $"{OneAhead.MedianSeconds,9:F0}{OneAhead.Captures,10:F1}{OneAhead.ExtraMoves,7:F1}{OneAhead.DryRounds,5:F0}  {Level.Note}";
}

/// <summary>What the levels promise.</summary>
static class LevelRules
{
    public static IEnumerable<string> Check(IReadOnlyList<LevelRow> rows)
    {
        foreach (var row in rows)
        {
            var (number, wins) = (row.Level.Number, row.OneAhead.Wins);
            var (least, most) = number switch
            {
                < 7 => (95, 100),
                < 10 => (55, 95),
                10 => (60, 80),
                _ when row.Level.IsBoss => (35, 60),
                _ => (55, 85),
            };
            if (number < 7 && row.Players[1].Wins < 95) yield return $"{number}: who follows the hints wins only {row.Players[1].Wins:F0} %";
            if (number >= 7 && (wins < least || wins > most)) yield return $"{number}: who looks one move ahead wins {wins:F0} %, not {least} to {most}";
            if (!row.Level.IsBoss && row.OneAhead.MedianSeconds is < 30 or > 120) yield return $"{number}: takes {row.OneAhead.MedianSeconds:F0} s";
            if (number > 10 && row.AfterLosses.Wins < wins - 3) yield return $"{number}: losing makes it harder ({wins:F0} to {row.AfterLosses.Wins:F0} %)";
        }
    }
}
