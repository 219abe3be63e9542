using System.Diagnostics;
using Levels.Journey;
using Varnolo.Match.Ai.Profiles;

namespace Bench.Levels;

/// <summary>
/// Finds for each level who plays how well, how far the player is ahead, and on which board, so that it is won as often
/// as its author wants. The tables must be fresh, since all else is taken from them.
/// </summary>
static class LevelTuning
{
    private const int RoughMatches = 100, FineMatches = 400, UsualStarts = 60, MostCorrections = 2, MostSurplus = 7;

    /// <summary>Some styles are weak, so that the opponent has to be ahead.</summary>
    private const int LeastLead = -14, MostLead = 8;

    /// <summary>What costs less is not worth looking further.</summary>
    private const double GoodEnough = 4;

    /// <summary>Opponents play well. One who picks from the bottom of the list looks foolish.</summary>
    private static readonly int[] Skills = [80, 60];

    private static readonly int[] OtherStarts = [20, 100];

    public static void Run((int First, int Last)[] ranges)
    {
        using var world = new LevelWorld();
        var strengths = Strengths.Read();
        var watch = Stopwatch.StartNew();
        Level[] levels = [.. Itinerary.All.Where(level => level.Number > Level.LastFirstStep
            && Array.Exists(ranges, range => level.Number >= range.First && level.Number <= range.Last))];

        // Bosses play on boards of the levels before, so those must be settled.
        foreach (var group in levels.GroupBy(static level => level.IsBoss).OrderBy(static group => group.Key))
        {
            LevelTrial[] trials = [.. group.Select(level => world.Prepare(level))];
            var found = new Finding[trials.Length];
            Parallel.For(0, trials.Length, LevelWorld.Threads, i => found[i] = Tune(trials[i], strengths));
            for (var i = 0; i < trials.Length; i++)
            {
                var level = trials[i].Level;
                strengths[level.Number] = found[i].Strength;
                if (found[i].Cost > 2 * GoodEnough)
                    Console.WriteLine($"{level.Number}: shall be won {level.Wins} %, is {found[i].Regular.Wins:F0}. {string.Join(", ", LevelRules.GetFaults(level, found[i].Regular).Select(static fault => fault.Fault))} ({level.Chapter.Id}, {level.Style}, {found[i].Strength})");
            }
            Strengths.Write(strengths);
            Console.WriteLine($"{trials.Length} levels cost {found.Average(static level => level.Cost):F1} on average, {watch.Elapsed.TotalSeconds:F0} s");
        }
    }

    private sealed record Finding(Strength Strength, double Cost, LevelReport Regular);

    private static Finding Tune(LevelTrial trial, IReadOnlyDictionary<int, Strength> strengths)
    {
        var level = trial.Level;
        var leastLead = level is { IsBoss: false, Chapter.LeastLead: > 0 } ? level.Chapter.LeastLead : LeastLead;
        var best = new Finding(default, double.MaxValue, null!);
        TryBoards(level.Starts is { } fixedStarts ? (int)(100 * fixedStarts) : UsualStarts, GoodEnough);

        // Who begins is the last thing to turn.
        foreach (var starts in level.Starts == null ? OtherStarts : []) TryBoards(starts, 2 * GoodEnough);
        return best;

        void TryBoards(int starts, double goodEnough)
        {
            for (var board = 0; board < Math.Max(1, level.Boards.Count) && best.Cost > goodEnough; board++) Try(board, starts);
        }

        void Try(int board, int starts)
        {
            (Strength Strength, double Miss) nearest = (default, double.MaxValue);
            foreach (var (depth, skill) in GetOpponents(level))
            {
                var found = FindLead(new(depth, skill, 100, starts, 0, board));
                if (found.Miss < nearest.Miss) nearest = found;
                if (found.Miss < GoodEnough) break;
            }
            if (nearest.Miss > best.Cost) return;

            // Where the jury disagrees, the regular player has the last word.
            for (var (strength, corrections) = (nearest.Strength, 0); corrections <= MostCorrections; corrections++)
            {
                var played = Lay(strength);
                var regular = played.Play(ModelPlayer.Regular, FineMatches);
                var surplus = regular.Wins - level.Wins;
                var miss = LevelRules.GetMiss(level, regular.Wins);
                var cost = Math.Abs(Judge(played, FineMatches, regular) - level.Wins) + Math.Abs(surplus) / 2 + miss * 3 + LevelRules.GetPrice(level, regular);
                if (cost < best.Cost) best = new(strength, cost, regular);
                if (Math.Abs(surplus) < MostSurplus) return;
                strength = strength with { Lead = Math.Clamp(strength.Lead - Math.Sign(surplus) * 2, leastLead, MostLead) };
            }
        }

        LevelTrial Lay(Strength strength) => trial.With(Itinerary.Tune(level, strength, strengths), strength);

        // The more stones a player has ahead, the more often the match is won.
        (Strength Strength, double Miss) FindLead(Strength strength)
        {
            var least = leastLead;
            var most = MostLead;
            var nearest = strength;
            var miss = double.MaxValue;
            while (least <= most)
            {
                var tried = strength with { Lead = (int)Math.Floor((least + most) / 2f) };
                var surplus = Judge(Lay(tried), RoughMatches) - level.Wins;
                if (Math.Abs(surplus) < miss)
                {
                    nearest = tried;
                    miss = Math.Abs(surplus);
                }
                if (surplus > 0) most = tried.Lead - 1;
                else least = tried.Lead + 1;
            }
            return (nearest, miss);
        }
    }

    private static double Judge(LevelTrial played, int matches, LevelReport? regular = null) =>
        ModelPlayer.Jury.Sum(juror => juror.Weight
            * (regular != null && juror.Player == ModelPlayer.Regular ? regular : played.Play(juror.Player, matches)).Wins);

    /// <summary>A style only shows at the depth that it is made for.</summary>
    private static IEnumerable<(int Depth, int Skill)> GetOpponents(Level level)
    {
        int[] depths = level switch
        {
            { Chapter.Depth: { } depth } => [depth],
            { IsBoss: true } => [3, 2, 1],
            { Style: BotProfileNames.LegacyBot } => [.. new[] { 1, 2, 3 }.OrderBy(depth => (depth + level.Number) % 3)],
            { Style: "carefulBot" } => [2],
            _ => [1],
        };
        return from depth in depths from skill in Skills select (depth, skill);
    }
}
