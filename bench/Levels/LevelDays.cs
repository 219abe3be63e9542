using Levels.Journey;
using Varnolo.Config;

namespace Bench.Levels;

/// <summary>Somebody's first days, by the game's own rule for lives: how far he comes, and whether they last.</summary>
static class LevelDays
{
    private const int Days = 14, Lives = 200, Matches = 100, LastLevel = 250, MostLosses = 12;

    /// <summary>How long somebody plays a day, and what lies between two matches.</summary>
    private const double SecondsADay = 20 * 60, SecondsBetween = 12;

    private static readonly int[] WinStreaks = [0, 5, 8];

    public static void Run()
    {
        using var world = new LevelWorld();
        Print(world);
    }

    public static void Print(LevelWorld world)
    {
        Level[] levels = [.. Itinerary.Tune(Strengths.Read()).Take(LastLevel)];
        LevelTrial[][] afterLosses = [.. levels.Select(level => (LevelTrial[])[.. Enumerable.Range(0, MostLosses + 1).Select(losses => world.Prepare(level, losses))])];
        LevelTrial[][] afterWins = [.. levels.Select(level => Array.ConvertAll(WinStreaks, wins => world.Prepare(level, winsBefore: wins)))];
        Console.WriteLine("\nday by day, with twenty minutes each");
        foreach (var player in ModelPlayer.People)
        {
            var lost = Play(afterLosses, player);
            var won = Play(afterWins, player);
            var ends = new double[Days];
            var reached = new double[Days];
            var full = new double[Days];
            for (var life = 0; life < Lives; life++)
            {
                var chance = new Random(life);
                var level = 1;
                var losses = 0;
                var wins = 0;
                for (var day = 0; day < Days; day++)
                {
                    var seconds = 0.0;
                    var lives = SagaLivesConfig.Instance.MaxSagaLives;
                    var nextLife = double.MaxValue;
                    while (seconds < SecondsADay && lives > 0 && level < LastLevel)
                    {
                        var outcomes = losses > 0 ? lost[level - 1][Math.Min(losses, MostLosses)] : won[level - 1][Array.FindLastIndex(WinStreaks, streak => streak <= wins)];
                        var (isWon, length) = outcomes[chance.Next(outcomes.Length)];
                        seconds += length + SecondsBetween;
                        if (isWon)
                        {
                            level++;
                            wins++;
                            losses = 0;
                        }
                        else
                        {
                            wins = 0;
                            losses++;
                            if (level > SagaLivesConfig.Instance.MaxSafeLevel && lives-- == SagaLivesConfig.Instance.MaxSagaLives)
                                nextLife = seconds + SagaLivesConfig.Instance.SecondsToRegenerateSagaLife;
                        }
                        if (seconds < nextLife) continue;
                        lives++;
                        nextLife = lives == SagaLivesConfig.Instance.MaxSagaLives ? double.MaxValue : nextLife + SagaLivesConfig.Instance.SecondsToRegenerateSagaLife;
                    }
                    ends[day] += Math.Min(seconds, SecondsADay) / 60 / Lives;
                    reached[day] += (double)level / Lives;
                    if (seconds >= SecondsADay || level == LastLevel) full[day] += 100.0 / Lives;
                }
            }
            Console.WriteLine($"{player.Name,-10}level     {string.Concat(reached.Select(static level => $"{level,6:F0}"))}");
            Console.WriteLine($"{"",-10}minutes   {string.Concat(ends.Select(static minutes => $"{minutes,6:F0}"))}");
            Console.WriteLine($"{"",-10}full days {string.Concat(full.Select(static share => $"{share,5:F0}%"))}");
        }
    }

    private static (bool IsWon, double Seconds)[][][] Play(LevelTrial[][] trials, ModelPlayer player)
    {
        var outcomes = new (bool, double)[trials.Length][][];
        Parallel.For(0, trials.Length, LevelWorld.Threads, i => outcomes[i] = Array.ConvertAll(
            trials[i], trial => Array.ConvertAll(trial.PlayAll(player, Matches), static match => (match.IsWon, match.Seconds))));
        return outcomes;
    }
}
