/*
 * Plays levels with one continuation allowed per match and groups the recorded chances by how far
 * the player was behind. Play collects the chances of one kind of player over all trials, and Run
 * turns them into a table with a row per number of stones and a column per player.
 */
using Levels.Journey;
using Levels.Simulation;

namespace Bench.Levels;

/// <summary>
/// Measures what it's worth to continue a lost round for the first time: how often the player still wins, by the number of stones they were behind.
/// </summary>
static class LevelChances
{
    private const int MatchesPerLevel = 60, MaxBehind = 20;

    public static void Run()
    {
        using var world = new LevelWorld();
        LevelTrial[] trials = [.. Itinerary.Tune(Strengths.Read())
            .Where(static level => level.Number > Level.LastFirstStep)
            .Select(level => world.Prepare(level))];
        var chances = Array.ConvertAll(ModelPlayer.People, player => Play(trials, player));
        Console.WriteLine($"stones behind  {string.Concat(ModelPlayer.People.Select(static player => $"{player.Name,-18}"))}");
        for (var behind = 1; behind <= MaxBehind; behind++)
        {
            // The last row also takes everything above it: 27 stones behind counts as 20. Chances
            // with less than one stone behind appear in no row.
            var cells = chances.Select(all => Describe(Array.FindAll(all, chance => Math.Min(chance.Behind, MaxBehind) == behind)));
            Console.WriteLine($"{behind,8}{(behind == MaxBehind ? " and more" : ""),-9}{string.Concat(cells.Select(static text => $"{text,-18}"))}");
        }
    }

    private static (int Behind, bool IsWon)[] Play(LevelTrial[] trials, ModelPlayer player)
    {
        // A List can't be filled from several threads, so each level gets its own, and they are
        // joined after the loop.
        var chances = new List<(int Behind, bool IsWon)>[trials.Length];
        Parallel.For(0, trials.Length, LevelWorld.Threads, i =>
        {
            chances[i] = [];
            var match = trials[i].Match.Clone();
            // The starting player alternates from level to level, not from match to match, so all
            // matches of one level start the same way.
            match.StartingPlayerId = i % 2 == 0 ? LevelTrial.PlayerId : LevelTrial.OpponentId;
            match.PlayerMatchInventory = trials[i].CreateKit();
            var simulator = new MatchSimulator(match, player.Create(match), trials[i].Opponents) { MaxChances = 1 };
            for (var seed = 0; seed < MatchesPerLevel; seed++)
            {
                simulator.Play(seed);
                chances[i].AddRange(simulator.Chances);
            }
        });
        return [.. chances.SelectMany(static level => level)];
    }

    /// <summary>
    /// A group without chances gives an empty cell, because the division would yield NaN. The size
    /// of the group is shown since large deficits may be rare.
    /// </summary>
    private static string Describe((int Behind, bool IsWon)[] chances) =>
        chances.Length == 0 ? "" : $"{100.0 * chances.Count(static chance => chance.IsWon) / chances.Length,3:F0} % of {chances.Length}";
}
