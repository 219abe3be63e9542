using Levels.Journey;
using Varnolo.Match.Ai.Profiles;

namespace Bench.Levels;

/// <summary>Finds for each level how strong its opponent must be, so that it is won as often as its author wants.</summary>
static class LevelTuning
{
    private const int RoughMatches = 100, FineMatches = 300, Finalists = 24, MostMiss = 5, EnoughChoice = 4;

    /// <summary>Some opponents play better when they shall play worse, since a move that seems to gain little may earn another one. They are passed over.</summary>
    private const int LeastHelp = 4;

    /// <summary>The wider a range, the less one match is like the next.</summary>
    private static readonly (int Least, int Most)[] Skills = [(0, 20), (0, 40), (0, 60), (10, 70), (20, 50), (20, 80), (30, 90), (40, 70), (40, 100), (60, 80), (60, 100), (80, 100)];

    /// <summary>Who begins is the last thing to turn.</summary>
    private static readonly int[] PlayerStarts = [60, 100, 0];

    public static void Run((int First, int Last)[] ranges)
    {
        using var world = new LevelWorld();
        var strengths = Strengths.Read();
        foreach (var level in Itinerary.All.Where(level => Array.Exists(ranges, range => level.Number >= range.First && level.Number <= range.Last) && level.Style != BotProfileNames.PacifistBot))
        {
            List<(Strength Strength, double Wins)> tried = [];
            foreach (var starts in level.Starts is { } fixedStarts ? [(int)(100 * fixedStarts)] : PlayerStarts)
            {
                // A bot that looks no further than its own move wastes its boosts.
                tried.AddRange(GetLadder(starts).Where(strength => level.Boosts == "" || strength.Depth > 1).Select(strength => (strength, Measure(strength, RoughMatches))));
                if (tried.Count(candidate => GetMiss(candidate) < MostMiss) >= EnoughChoice) break;
            }
            var best = tried.OrderBy(GetMiss).Take(Finalists).Select(candidate =>
            {
                var report = world.Play(level.Number, ModelPlayer.LooksOneAhead, FineMatches, candidate.Strength);
                var help = Math.Min(Measure(candidate.Strength, FineMatches, lossesBefore: 3), Measure(candidate.Strength, FineMatches, lossesBefore: 5)) - report.Wins;
                var cost = Math.Abs(report.Wins - level.Wins) + LevelRules.GetMiss(level, report.Wins) * 3 + Math.Clamp(LeastHelp - help, 0, 30) + Math.Max(0, report.Toss - 50);
                return (candidate.Strength, report.Wins, Cost: cost);
            }).MinBy(static candidate => candidate.Cost);
            strengths[level.Number] = best.Strength;
            if (Math.Abs(best.Wins - level.Wins) > MostMiss)
                Console.WriteLine($"{level.Number}: shall be won {level.Wins} %, is {best.Wins:F0}; possible are {tried.Min(static candidate => candidate.Wins):F0} to {tried.Max(static candidate => candidate.Wins):F0}");

            double Measure(Strength strength, int matches, int lossesBefore = 0) => world.Play(level.Number, ModelPlayer.LooksOneAhead, matches, strength, lossesBefore).Wins;
            double GetMiss((Strength Strength, double Wins) candidate) => Math.Abs(candidate.Wins - level.Wins);
        }
        Strengths.Write(strengths);
    }

    private static IEnumerable<Strength> GetLadder(int starts) =>
        from depth in new[] { 1, 2, 3 }
        from skill in Skills
        select new Strength(depth, skill.Least, skill.Most, starts);
}
