using Levels.Journey;
using Varnolo.Config;

namespace Bench.Levels;

/// <summary>Simulates players' first two weeks with the game's rules for lives: how far they get, and whether their lives last.</summary>
static class LevelDays
{
    private const int Days = 14, PlayersPerKind = 200, MatchesPerLevel = 100, LastLevel = 250, MaxLosses = 12;

    /// <summary>The playing time per day and the pause between two matches, in seconds.</summary>
    private const double SecondsADay = 20 * 60, SecondsBetweenMatches = 12;

    private static readonly int[] WinStreaks = [0, 5, 8];

    /// <summary>Sample matches of one level.</summary>
    /// <param name="AfterLosses">Indexed by the number of losses in a row before the match.</param>
    /// <param name="AfterWins">One list for each of <see cref="WinStreaks"/>.</param>
    private sealed record LevelSample((bool IsWon, double Seconds)[][] AfterLosses, (bool IsWon, double Seconds)[][] AfterWins);

    public static void Run()
    {
        using var world = new LevelWorld();
        Print(world);
    }

    public static void Print(LevelWorld world)
    {
        (LevelTrial[] AfterLosses, LevelTrial[] AfterWins)[] levels = [.. Itinerary.Tune(Strengths.Read()).Take(LastLevel).Select(level => (
            (LevelTrial[])[.. Enumerable.Range(0, MaxLosses + 1).Select(losses => world.Prepare(level, losses))],
            Array.ConvertAll(WinStreaks, wins => world.Prepare(level, winsBefore: wins))))];
        Console.WriteLine("\nday by day, with 20 minutes of playing time");
        foreach (var player in ModelPlayer.People)
        {
            var levelSamples = new LevelSample[levels.Length];
            Parallel.For(
                0, levelSamples.Length, LevelWorld.Threads, i => levelSamples[i] = new(Play(levels[i].AfterLosses, player), Play(levels[i].AfterWins, player)));
            var days = Enumerable.Range(0, PlayersPerKind).Select(seed => PlayDays(levelSamples, new(seed))).ToArray();
            PrintRow($"{player.Name,-10}level", day => days.Average(person => person[day].Level));
            PrintRow($"{"",-10}minutes", day => days.Average(person => person[day].Seconds) / 60);
            PrintRow($"{"",-10}full days in %", day => 100 * days.Average(person => person[day].Seconds < SecondsADay ? 0.0 : 1));
        }
    }

    private static void PrintRow(string label, Func<int, double> getValue) =>
        Console.WriteLine($"{label,-26}{string.Concat(Enumerable.Range(0, Days).Select(day => $"{getValue(day),5:F0}"))}");

    private static (bool, double)[][] Play(LevelTrial[] trials, ModelPlayer player) =>
        Array.ConvertAll(trials, trial => Array.ConvertAll(trial.PlayAll(player, MatchesPerLevel), static match => (match.IsWon, match.Seconds)));

    /// <summary>A player's lives during one day. A lost life comes back after a while.</summary>
    private sealed class DailyLives
    {
        private static readonly SagaLivesConfig Rules = SagaLivesConfig.Instance;

        private int _lives = Rules.MaxSagaLives;

        /// <summary>When the next life comes back, in seconds since the player has started to play.</summary>
        private double _nextLife = double.MaxValue;

        public bool HasAny => _lives > 0;

        public void Lose(int level, double seconds)
        {
            if (level <= Rules.MaxSafeLevel) return;
            if (_lives == Rules.MaxSagaLives) _nextLife = seconds + Rules.SecondsToRegenerateSagaLife;
            _lives--;
        }

        public void Regenerate(double seconds)
        {
            if (seconds < _nextLife) return;
            _lives++;
            _nextLife = _lives == Rules.MaxSagaLives ? double.MaxValue : _nextLife + Rules.SecondsToRegenerateSagaLife;
        }
    }

    /// <summary>Returns the level reached after each day, and how long the player played until their time or their lives ran out.</summary>
    private static (int Level, double Seconds)[] PlayDays(LevelSample[] levelSamples, Random random)
    {
        var level = 1;
        var losses = 0;
        var wins = 0;
        var days = new (int, double)[Days];
        for (var day = 0; day < Days; day++)
        {
            var seconds = 0.0;
            var lives = new DailyLives();
            while (seconds < SecondsADay && lives.HasAny)
            {
                var levelSample = levelSamples[Math.Min(level, LastLevel) - 1];
                var matches = losses > 0
                    ? levelSample.AfterLosses[Math.Min(losses, MaxLosses)]
                    : levelSample.AfterWins[Array.FindLastIndex(WinStreaks, streak => streak <= wins)];
                var (isWon, matchSeconds) = matches[random.Next(matches.Length)];
                seconds += matchSeconds + SecondsBetweenMatches;
                if (isWon)
                {
                    wins++;
                    losses = 0;
                    level++;
                }
                else
                {
                    losses++;
                    wins = 0;
                    lives.Lose(level, seconds);
                }
                lives.Regenerate(seconds);
            }
            days[day] = (level, Math.Min(seconds, SecondsADay));
        }
        return days;
    }
}
