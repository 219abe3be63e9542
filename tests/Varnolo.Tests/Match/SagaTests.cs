/*
 * Checks a saga of levels: its opponents, starting a level, the lives it costs and how wins and
 * losses change the difficulty. The test class is itself the game starter that the saga calls, so
 * it records the requested levels and decides whether a start succeeds. xUnit creates a new
 * instance for each test, so the constructor gives every test its own game run and saga.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tests.Match;

public sealed class SagaTests : IGameStarter, IDisposable
{
    private readonly GameRun _run = new();
    private readonly Saga _saga;

    public SagaTests()
    {
        // The world has to be initialized before the saga is built on it, and the nodes must exist
        // before a test asks for an opponent.
        var world = _run.Get<SagaWorld>();
        _run.Host.Run(world.Initialize);
        _saga = new(new(SaveGameManager.CHALLENGER_PROGRESS_ID, Bosses.All, world), world, this, _run.Get<Lives>(), streaks: null);
        _saga.NodeManager.InitializeNodes();
    }

    public bool IsInGame { get; set; }
    public bool AutoInitialize => false;
    /// <summary>
    /// Tests set this to false to make LaunchGameMode report a failed start.
    /// </summary>
    private bool CanStart { get; set; } = true;
    private List<int> StartedLevels { get; } = [];

    [Fact]
    public void The_tenth_level_has_a_boss_and_the_others_have_random_opponents()
    {
        var nodes = _saga.NodeManager;
        var boss = Assert.IsType<MainCharacterProfile>(nodes.GetCharacterAtLevel(10), exactMatch: false);
        // The boss is the same object on each request, whereas a random opponent is created anew,
        // as level 2 shows below.
        Assert.Same(boss, nodes.GetCharacterAtLevel(10));
        Assert.Equal(10, boss.Level);
        Assert.NotSame(nodes.GetCharacterAtLevel(2), nodes.GetCharacterAtLevel(2));
        Assert.True(nodes.IsUnlocked(1));
        Assert.False(nodes.IsUnlocked(2));
        Assert.Equal(1, nodes.CurrentChallenger.Level);
    }

    [Fact]
    public void A_level_starts_only_once_and_a_failed_start_has_no_effect()
    {
        var opponent = _saga.NodeManager.GetCharacterAtLevel(11);
        CanStart = false;
        Assert.False(_saga.BeginChallenge(opponent));
        Assert.False(_saga.IsActive);

        CanStart = true;
        // While a game is running, the saga must refuse before it calls LaunchGameMode. The count
        // of started levels below depends on this.
        IsInGame = true;
        Assert.False(_saga.BeginChallenge(opponent));

        IsInGame = false;
        Assert.True(_saga.BeginChallenge(opponent));
        Assert.True(_saga.IsActive);
        // The two entries are the failed start and the successful one. The attempt during a game
        // left none.
        Assert.Equal([11, 11], StartedLevels);
        Assert.Equal("boost_incinerate", Assert.Single(opponent.Loadout.EquippedBoosts).ID);
    }

    [Fact]
    public void Only_the_first_level_can_be_started_without_lives()
    {
        var opponent = _saga.NodeManager.GetCharacterAtLevel(11);
        // Three reservations succeed and the fourth finds no life left. Level 1 can still be
        // reserved after that.
        Assert.Equal([true, true, true, false], Enumerable.Range(0, 4).Select(_ => _saga.ReserveTickets(opponent)));
        Assert.True(_saga.ReserveTickets(_saga.NodeManager.GetCharacterAtLevel(1)), "The first level cost a life");
    }

    [Fact]
    public void Losing_repeatedly_leads_to_a_weaker_opponent()
    {
        var stats = _run.Save.PlayerStats;
        // Seven losses, but the streak stops at 5.
        for (var i = 0; i < 7; i++) _saga.EndChallenge(isWon: false);
        Assert.Equal(0, stats.WinStreak);
        Assert.Equal(5, stats.LoseStreak);
        var opponent = _saga.NodeManager.GetCharacterAtLevel(12);
        // Must be taken before the win below, which resets the losing streak and with it the
        // easier difficulty.
        var afterLosses = _saga.GetSagaGameParameters(opponent);

        _saga.EndChallenge(isWon: true);
        Assert.Equal(1, stats.WinStreak);
        Assert.Equal(0, stats.LoseStreak);
        var afterWin = _saga.GetSagaGameParameters(opponent);
        var row = _run.Get<ILevelParametersConfigProvider>().GetLevelParameters(12);
        Assert.InRange(afterWin.Ai.Difficulty, row.MinBotDifficulty, row.MaxBotDifficulty);
        // After five losses the difficulty is at least 30 below the row's maximum, but not
        // negative. With a maximum of 50 it would be 0 to 20, and with 20 it would be 0.
        Assert.InRange(afterLosses.Ai.Difficulty, 0, Math.Max(0, row.MaxBotDifficulty - 30));
        Assert.Equal(12, afterWin.Level);
        Assert.Equal(row.WinTargetScore, afterWin.MatchConfig.BallCountGoal);
        Assert.Equal(1, Assert.Single(afterWin.OpponentBoosts!).Count);
        Assert.True(GameConditions.IsNodeManager(_saga.NodeManager)(afterWin));
    }

    [Fact]
    public void Adjusting_boosts_does_not_modify_the_original_list()
    {
        List<BoostData> boosts = [new("a", 1), new("b", 1), new("c", 1)];
        // A negative change removes boosts from the end of the list, and removing more than there
        // are gives an empty list. A change of 2 raises the total from 3 to 5, while the original
        // list keeps its 3.
        Assert.Equal(["a", "b"], DifficultyCalculatorService.ChangeBoosts(boosts, -1).Select(boost => boost.Id));
        Assert.Empty(DifficultyCalculatorService.ChangeBoosts(boosts, -5));
        Assert.Equal(5, DifficultyCalculatorService.ChangeBoosts(boosts, 2).Sum(boost => boost.Count));
        Assert.Equal(3, boosts.Sum(boost => boost.Count));
    }

    public bool LaunchGameMode(int level, string playerId, CharacterProfile opponent)
    {
        // Recorded before the result is known, so that failed attempts count too.
        StartedLevels.Add(level);
        return CanStart;
    }

    public bool LaunchGameMode(GameParameters parameters, CharacterProfile opponent) => LaunchGameMode(parameters.Level, "", opponent);
    Task IService.Initialize() => Task.CompletedTask;
    void IServiceReceiver.ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
    public void Dispose() => _run.Dispose();
}
