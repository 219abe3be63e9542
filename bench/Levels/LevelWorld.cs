using Levels.Journey;
using Levels.Simulation;
using Stagix;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Stars;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using static Gallery.RunningGame;

namespace Bench.Levels;

/// <summary>Runs the game without its screens, so that matches are set up exactly as for a player.</summary>
sealed class LevelWorld : IDisposable
{
    /// <summary>Uses only half of the processors, because the machine may have other work to do.</summary>
    public static readonly ParallelOptions Threads = new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) };

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly HeadlessHost _host;
    private readonly MatchParameterOperations _matches;
    private readonly ILevelParametersProvider _levels;
    private readonly SaveGameManager _save;
    private readonly DifficultyCalculatorService _difficulty;
    private readonly CharacterNodeProgressSet _progress;

    public LevelWorld()
    {
        _host = new(dataFolder: _folder);
        StartServices(_host);
        _matches = Get<MatchParameterOperations>();
        _levels = Get<ILevelParametersProvider>();
        _save = Get<SaveGameManager>();
        _difficulty = Get<DifficultyCalculatorService>();
        _progress = Get<CharacterManager>().Player!.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID)!;
        _host.Run(_matches.Initialize);
        Stars = Get<IStarScoringConfigProvider>();
        Bots = new(Get<IBotProfileDataProvider>());
    }

    public IStarScoringConfigProvider Stars { get; }

    public BotProfiles Bots { get; }

    /// <summary>Prepares a level. Call this from one thread at a time. The returned trial can be used on any thread.</summary>
    /// <param name="lossesBefore">How many times in a row the player has just lost this level.</param>
    /// <param name="winsBefore">How many levels in a row the player has just won.</param>
    public LevelTrial Prepare(Level level, int lossesBefore = 0, int winsBefore = 0)
    {
        _save.PlayerStats.WinStreak = winsBefore;
        _save.PlayerStats.LoseStreak = lossesBefore;
        _progress.UnlockLevel(level.Number);
        _progress.UnlockedLevels.Find(progress => progress.Level == level.Number)!.NumberOfTimesPlayed = lossesBefore;
        var match = _matches.CreateFromConfigs(level.Number, LevelTrial.PlayerId, LevelTrial.OpponentId);
        SimulatedPlayer[] opponents = [.. match.RoundParameters.Select(static round => (AIConfig)round.RoundModifiers![0].ModifierConfig!)
            .Select(bot => SimulatedPlayer.Of(bot, Bots.Choose(bot.BotProfile)))];
        return new(level, match, opponents, _levels.GetLevelParameters(level.Number).Match.StartingPlayerChance ?? 1, _difficulty.GetFactors(level.Number));
    }

    /// <summary>Runs an action on the game's own thread and waits for it, so that the game can't change anything in the meantime.</summary>
    public void Do(Action action, float withinSeconds = 600) => _host.Run(() =>
    {
        action();
        return Task.CompletedTask;
    }, withinSeconds);

    public void Dispose()
    {
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
