using Levels.Simulation;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Duels;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Bench.Levels;

/// <summary>
/// Measures how often players win against the bots of their own league step. They should win slightly more than half of the duels, so that
/// they can climb even if nobody else is online, and each step should be slightly harder than the one before.
/// </summary>
static class DuelBench
{
    private const int Matches = 2000, TargetWins = 55, MinWins = 50, MaxWins = 60;
    private const string Player = "player", Bot = "bot";

    public static void Run(bool findsStrengths)
    {
        using var world = new LevelWorld();
        world.Do(static () => LeaguesConfig.Instance.Initialize().Wait());
        LeagueData[] steps = [.. LeaguesConfig.Leagues.Values.OrderBy(static step => step.Number)];
        if (findsStrengths)
        {
            var rows = new string[steps.Length];
            Parallel.For(0, rows.Length, LevelWorld.Threads, i => rows[i] = Find(steps[i], world.Bots));
            foreach (var row in rows) Console.WriteLine(row);
            return;
        }
        var wins = new (double OnStep, double[] ByPlayer)[steps.Length];
        Parallel.For(0, wins.Length, LevelWorld.Threads, i =>
            wins[i] = GetWins(steps[i], steps[i].BotSearchDepth, steps[i].MinBotDifficulty, steps[i].MaxBotDifficulty, world.Bots));
        for (var i = 0; i < wins.Length; i++) Console.WriteLine(Describe(steps[i], wins[i], i > 0 ? wins[i - 1].ByPlayer : null));
    }

    /// <param name="previousWins">The win rate of each kind of player on the previous step, in percent, or null for the first step.</param>
    private static string Describe(LeagueData step, (double OnStep, double[] ByPlayer) wins, double[]? previousWins)
    {
        var isFair = wins.OnStep is >= MinWins and <= MaxWins;
        var isHarder = previousWins == null || wins.ByPlayer.Average() < previousWins.Average();
        var players = ModelPlayer.All.Select((player, i) => $"{player.Name} players {wins.ByPlayer[i]:F0}");
        return $"step {step.Number,2}: {wins.OnStep,3:F0} %{(isFair ? "" : " (!)")}; {string.Join(", ", players)}"
            + (isHarder ? "" : "; not harder than the previous step (!)");
    }

    /// <summary>Tries all strengths of the bot and lists those that come close to the intended win rate.</summary>
    private static string Find(LeagueData step, BotProfiles bots)
    {
        var results = from depth in Enumerable.Range(1, 4)
            from skill in Enumerable.Range(0, 10)
            select (Depth: depth, Skill: skill * 10, Wins: GetWins(step, depth, skill * 10, skill * 10 + 10, bots).OnStep);
        var close = results.Where(static result => Math.Abs(result.Wins - TargetWins) < 6)
            .Select(static result => $"depth {result.Depth} skill {result.Skill} to {result.Skill + 10}: {result.Wins:F0} %");
        return $"step {step.Number,2}: {string.Join(", ", close)}";
    }

    /// <summary>
    /// Returns how often players win on this step, in total and for each kind of player. Assumes that beginners are on the lowest step, regular players in the
    /// middle and good players at the top, with gradual transitions.
    /// </summary>
    private static (double OnStep, double[] ByPlayer) GetWins(LeagueData step, int depth, float minSkill, float maxSkill, BotProfiles bots)
    {
        var wins = Array.ConvertAll(ModelPlayer.All, player => GetWins(player, step, depth, minSkill, maxSkill, bots));
        var position = (step.Number - 1) * (wins.Length - 1) / (double)(LeaguesConfig.Table.Steps.Count - 1);
        var index = Math.Min((int)position, wins.Length - 2);
        return (double.Lerp(wins[index], wins[index + 1], position - index), wins);
    }

    private static double GetWins(ModelPlayer player, LeagueData step, int depth, float minSkill, float maxSkill, BotProfiles bots)
    {
        // Use the same boards for all steps, so that they can be compared.
        var random = new Random(1);
        var wins = 0;
        for (var i = 0; i < Matches; i++)
        {
            var skill = minSkill + (maxSkill - minSkill) * random.NextSingle();
            var config = GameParameterOperations.CreateDuelist(new AiSettings { Difficulty = skill, SearchDepth = depth, Profile = step.BotProfile });
            var bot = SimulatedPlayer.Of(config, bots.Choose(config.BotProfile));
            // Both players have the same boosts.
            string[] boosts = [.. GameParameterOperations.ToInventory(step.LoadoutData?.Boosts).Items!.Select(static item => item.Id!)];
            var terms = new DuelTerms
            {
                MatchId = "", Player1 = Player, Player2 = Bot, StartingPlayer = i % 2 == 0 ? Player : Bot,
                Board = DuelTerms.CreateRandomBoard(random), AfterDraw = DuelTerms.CreateStonesAfterDraw(random), Boosts1 = boosts, Boosts2 = boosts,
            };
            var match = terms.CreateParameters(Player);
            if (new MatchSimulator(match, player.Create(match), bot).Play(i).WinningPlayerId == Player) wins++;
        }
        return 100.0 * wins / Matches;
    }
}
