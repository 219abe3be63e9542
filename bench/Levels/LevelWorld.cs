using Levels.Journey;
using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Simulation;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.SaveGame;

namespace Bench.Levels;

/// <summary>The game without its screens: it builds every match as it would for a player.</summary>
sealed class LevelWorld : IDisposable
{
    private const string PlayerId = "player", OpponentId = "bot";

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly HeadlessHost _host;
    private readonly MatchParameterOperations _matches;
    private readonly SaveGameManager _save;
    private readonly DifficultyCalculatorService _difficulty;

    public LevelWorld()
    {
        _host = new(dataFolder: _folder);
        var game = new Game();
        _host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
        _host.Step();
        _host.Run(() => game.Started, 60);
        var services = ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry;
        (_matches, _save, _difficulty) = (services.GetService<MatchParameterOperations>()!, services.GetService<SaveGameManager>()!, services.GetService<DifficultyCalculatorService>()!);
        _host.Run(_matches.Initialize, 60);
        Stars = services.GetService<IStarScoringConfigProvider>()!;
        Bots = new(services.GetService<IBotProfileDataProvider>()!);
    }

    public IStarScoringConfigProvider Stars { get; }

    private BotProfiles Bots { get; }

    /// <summary>Plays a level many times; the same seeds give the same matches.</summary>
    /// <param name="strength">In place of the opponent's own.</param>
    public LevelReport Play(int level, ModelPlayer model, int matches, Strength? strength = null, int lossesBefore = 0)
    {
        (_save.PlayerStats.WinStreak, _save.PlayerStats.LoseStreak) = (0, lossesBefore);
        ThreadSafeRandom.InitState(level);
        (MatchSimulator Simulator, bool HasPlayerBegun)[] prepared = [.. Enumerable.Range(0, matches).Select(_ => Prepare(level, model, strength))];
        var outcomes = new MatchOutcome[matches];
        Parallel.For(0, matches, seed => outcomes[seed] = new(prepared[seed].Simulator.Play(seed), [.. prepared[seed].Simulator.Rounds], prepared[seed].HasPlayerBegun));
        return new(outcomes);
    }

    public void Dispose()
    {
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    private (MatchSimulator, bool) Prepare(int level, ModelPlayer model, Strength? strength)
    {
        var match = _matches.CreateFromConfigs(level, PlayerId, OpponentId);
        match.PlayerMatchInventory = new() { Items = [.. model.GetBoosts(level)] };
        var change = _difficulty.GetFactors(level);
        if (strength is { PlayerStarts: var starts }) match.StartingPlayerId = ThreadSafeRandom.Next(100) < starts * change.StartingChanceMultiplier ? PlayerId : OpponentId;
        return (new(match, model.Create(match), [.. match.RoundParameters.Select(round =>
        {
            var bot = (AIConfig)round.RoundModifiers![0].ModifierConfig!;
            if (strength is { } other)
            {
                bot.SearchDepthOverride = Math.Max(1, other.Depth + change.LookaheadIncrease);
                ((LegacySkillFilterData)bot.MoveFilterConfigs![0]).BaseDifficultyPercentile =
                    Math.Max(0, other.Least + (float)ThreadSafeRandom.NextDouble() * (other.Most - other.Least) + change.DifficultyChange);
            }
            return SimulatedPlayer.Of(bot, Bots.Choose(bot.BotProfile));
        })]), match.StartingPlayerId == PlayerId);
    }
}
