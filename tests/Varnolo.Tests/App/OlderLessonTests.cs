/*
 * Plays lessons on the older board inside a complete headless game. The constructor launches the
 * game from a temporary folder and then switches the newer lessons off. Both tests advance the
 * host until the match flow reaches a certain state, then compare the TutorialSet with the flow,
 * the pause or the player's profile. The lesson flag, the board choice and GameOptions.Current are
 * shared beyond one test, so Dispose sets them again.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Tutorials;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Onboarding;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tutorial;
using Varnolo.Ui.Match;
using static Gallery.RunningGame;
using static Varnolo.Tests.App.WholeGame;

namespace Varnolo.Tests.App;

/// <summary>Tests the older board's lessons, which are used while the newer ones are switched off.</summary>
public sealed class OlderLessonTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly HeadlessHost _host;

    public OlderLessonTests()
    {
        _host = Launch(_folder, isOlderBoard: true);
        NewerLessons.Enabled = false;
    }

    /// <summary>
    /// Searched for again at each access, so it follows the configuration that is current at that
    /// time. If no flag has this id, the first use fails with a null reference.
    /// </summary>
    private static FeatureState NewerLessons => FeaturesConfig.Instance.Data.FeaturesFlags.Find(static flag => flag.Id == "newFTUE")!;
    private static PlayerProfile Player => Get<CharacterManager>().Player;

    [Fact]
    public void Using_a_rule_ends_its_lesson_and_winning_starts_the_victory_lesson()
    {
        var manager = _host.Stage.Scenes.FindFirst<OnboardingManager>()!;
        var victory = new VictoryOnboard { ShowOnLevel = 1, Registers = [new("Victory", 1)] };
        manager.Node.Add(new Stagenode("Victory") { victory, new OnboardStep() });
        Get<GameEvent>().StartNextLevel();
        var game = Get<GameModeManager>().GameModeSet!.GameModes[0];
        var flow = ((Board)game.Board).Flow;
        var tutorials = _host.Stage.Scenes.FindFirst<TutorialSet>()!;
        // This second manager shares the board and the TutorialSet with the game. It is needed
        // only at the end, to restart lesson 0 on request.
        var repetition = new TutorialManager((Board)game.Board, tutorials);
        tutorials.Node.Add(new Stagenode("Repetition") { repetition });
        _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        Assert.True(tutorials.HasActiveTutorial());
        // The input of 1 must come out as 2 both here and after the lesson has ended, so ending a
        // lesson must not remove its effect on the points.
        Assert.Equal(2, flow.Points.MultiplierAffect.Pass(1));
        Assert.Equal(0, Player.LearnedGameRules);

        Assert.True(flow.SubmitMove(new(Player.PlayerId, 0)));
        Assert.False(tutorials.HasActiveTutorial());
        Assert.Equal(1, Player.LearnedGameRules);
        _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        Assert.False(tutorials.HasActiveTutorial());
        Assert.Equal(2, flow.Points.MultiplierAffect.Pass(1));

        Assert.False(manager.IsShowingOnboard);
        game.SetWinner(flow.Players[0]);
        // No frame runs after SetWinner, so the victory lesson has to appear within that call.
        Assert.Same(victory, manager.ShowingOnboard);

        // The player can repeat a completed lesson.
        repetition.TryTutorial(0);
        _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        Assert.True(tutorials.HasActiveTutorial());
    }

    [Fact]
    public void The_explanation_of_a_boss_boost_stays_open_while_the_game_is_paused()
    {
        Get<GameEvent>().ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(30));
        NewerLessons.Enabled = true;
        var flow = ((Board)Get<GameModeManager>().GameModeSet!.GameModes[0].Board).Flow;
        // Wait for the match to start, then simulate the boss's first boost.
        _host.RunUntil(() => flow.IsPlaying);
        var tutorials = _host.Stage.Scenes.FindFirst<TutorialSet>()!;
        foreach (var listener in flow.Bot.UsePowerupListeners) listener("boost_swap");
        var pause = _host.Stage.Scenes.FindFirst<Pause>()!;
        pause.ShowDropDownMenu();
        // The explanation outlasts this wait but is gone after an equally long one without the
        // pause, which shows that the pause kept it open.
        _host.Run(10);
        Assert.True(tutorials.HasActiveTutorial());
        pause.CloseDropDownMenu();
        _host.Run(10);
        Assert.False(tutorials.HasActiveTutorial());
    }

    public void Dispose()
    {
        NewerLessons.Enabled = true;
        SetNewerBoard(true);
        _host.Dispose();
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }
}
