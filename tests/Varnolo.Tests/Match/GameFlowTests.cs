/*
 * Plays levels through the game's own flow in a test host: a tap or a map node starts a level,
 * victory signals end it, and the assertions read lives, progress and statistics. The constructor
 * loads the board scene, initializes the flow and the board game service, and then the match
 * controller from the scene's registry. Every settled outcome is collected in one list, and End
 * waits for that list to grow, so a level must be running before End is called.
 */
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;

namespace Varnolo.Tests.Match;

/// <summary>Plays levels on the real board, from the tap that starts a level to the changes in the save.</summary>
public sealed class GameFlowTests : IDisposable
{
    private readonly GameRun _run = new();
    private readonly List<LevelOutcome> _outcomes = [];

    public GameFlowTests()
    {
        // The scene is loaded first, because the match controller initialized below comes from the
        // registry that belongs to this scene.
        _run.Host.Run(() => _run.Host.Stage.Scenes.Load(BoardScene.BuildIndex).Done);
        _run.Host.Run(() => Task.WhenAll(Flow.Initialize(), _run.Get<IBoardGameService>().Initialize()));
        _run.Host.Run(() => Board.GetService<IMatchController>()!.Initialize());
        Flow.OnLevelSettled += _outcomes.Add;
    }

    private GameEvent Flow => _run.Get<GameEvent>();
    private GameModeManager Games => _run.Get<GameModeManager>();
    private Lives Lives => _run.Get<Lives>();
    private SagaProgressionFacade Progress => _run.State.Progress;

    private static IServiceRegistry Board => ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    [Fact]
    public void The_result_of_a_level_counts_once_despite_repeated_taps_and_signals()
    {
        Flow.StartNextLevel();
        // The second tap arrives after the first has already started the level. The single outcome
        // and the attempt count of 1 below show that it starts nothing more.
        Flow.StartNextLevel();
        Assert.True(Games.IsInGame);
        End(isWon: true);
        Assert.False(Games.IsInGame);

        var outcome = Assert.Single(_outcomes);
        Assert.Equal(1, outcome.Level);
        Assert.True(outcome.IsWon);
        Assert.True(outcome.IsNextLevelUnlocked);
        Assert.Equal(2, _run.State.NextLevel);
        Assert.Equal(outcome.Stars, Progress.GetStarsForLevel(1));
        Assert.Equal(1, Progress.GetAttemptsForLevel(1));
        Assert.Equal(1, _run.State.GetAttempts(1));
        Assert.Equal("Saga", _run.Get<IPlayerStatsDataProvider>().GetLastGameModePlayed());
    }

    [Fact]
    public void Replaying_a_won_level_can_cost_a_life_but_unlocks_nothing()
    {
        OpenLevels(until: 9);
        _run.Get<ISagaService>().SagaNodeOpened(7);
        // The life is taken when the level starts: OpenLevels leaves 3 lives, and 2 remain here.
        // Losing then leaves the count at 2, so the loss isn't charged a second time.
        Assert.Equal(2, Lives.Count);
        End(isWon: false);
        Assert.Equal(2, Lives.Count);
        Assert.Equal(0, _run.Save.SagaLives!.ReservedLives);
        Assert.Equal(9, _run.State.NextLevel);
        Assert.Equal(1, _run.Save.PlayerStats.LoseStreak);
        Assert.Equal(1, _run.State.GetAttempts(7));
        Assert.Equal(1, Progress.GetAttemptsForLevel(7));

        Flow.SagaRematch();
        End(isWon: true);
        var rematch = _outcomes[^1];
        Assert.Equal(7, rematch.Level);
        Assert.True(rematch.IsWon);
        Assert.False(rematch.IsNextLevelUnlocked);
        // The count is the same as before the rematch, so a won replay costs no life on balance.
        Assert.Equal(2, Lives.Count);
        Assert.Equal(9, _run.State.NextLevel);
        Assert.Equal(2, _run.State.GetAttempts(7));
        Assert.Equal(1, _run.Save.PlayerStats.WinStreak);
        Assert.Equal(0, _run.Save.PlayerStats.LoseStreak);
        // Only stars beyond the earlier best go to the chest. OpenLevels gave level 7 one star, so
        // a three-star rematch yields 2 and a one-star rematch yields 0.
        Assert.Equal(Math.Max(0, rematch.Stars - 1), rematch.ChestStars);
    }

    [Fact]
    public void A_level_that_cannot_start_costs_no_life()
    {
        OpenLevels(until: 9);
        // With this flag off the level can't start. The error it logs is expected, so it is
        // captured and checked.
        _run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(flag => flag.Id == "boardRebuild")!.Enabled = false;
        using (var log = new ErrorLog())
        {
            Flow.StartNextLevel();
            Assert.Contains(log.Errors, line => line.Contains("boardRebuild"));
        }
        Assert.Equal(3, Lives.Count);
        Assert.False(Games.IsInGame);

        _run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(flag => flag.Id == "boardRebuild")!.Enabled = true;
        Flow.StartNextLevel();
        Assert.Equal(2, Lives.Count);
        Assert.True(Games.IsInGame);
    }

    [Fact]
    public void Players_without_lives_see_the_retry_screen_until_they_unlock_the_map()
    {
        OpenLevels(until: 8);
        var mapUnlock = _run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "sagaMapUnlock")!;
        var originalLevel = mapUnlock.Number;
        // The next level is 8, so a threshold of 10 keeps the map locked. The old number is put
        // back before the assertions, so that a failing one can't leave the change behind.
        mapUnlock.Number = 10;
        _run.Save.SagaLives!.CurrentLives = 0;
        Flow.StartNextLevel();
        mapUnlock.Number = originalLevel;
        Assert.False(Games.IsInGame);
        Assert.True(_run.Get<LevelStarter>().NeedsAnotherTry);
    }

    /// <summary>Marks all earlier levels as won with one star each.</summary>
    private void OpenLevels(int until)
    {
        // The bound is exclusive: 9 wins levels 1 to 8 and makes 9 the next level.
        for (var level = 1; level < until; level++) Flow.UpdatePlayerProgress(level, Rank.One);
        // Attempts are reset so that the tests count only the ones they make themselves.
        _run.Save.MainSagaProgression.LevelStates.ForEach(state => state.AttemptCount = 0);
    }

    /// <summary>Ends all rounds of the current match in favour of one side.</summary>
    private void End(bool isWon)
    {
        var signals = _run.Get<ISignalService>();
        var settledBefore = _outcomes.Count;
        // The signal is repeated on each poll, so that it reaches every round of a longer match,
        // until a new outcome is settled.
        _run.Host.RunUntil(() =>
        {
            signals.Emit(new VictorySignal { IsWin = isWon });
            return _outcomes.Count > settledBefore;
        }, withinSeconds: 120);
    }

    public void Dispose() => _run.Dispose();
}
