using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tutorial;

/// <summary>
/// Decides what to teach at each level, and remembers what the player has learnt. Most topics are taught on the board, the others with slides. If a level has
/// nothing to teach, the caller starts it directly. In settings and log messages, "FTUE" (first-time user experience) is everything that teaches new players.
/// </summary>
public sealed partial class TutorialService() : BaseService(autoInitialize: true), ITutorialService
{
    /// <summary>The level that introduces the last rule of the board.</summary>
    private const int LastRuleLevel = 3;

    private readonly CurrentTutorialStep _currentStep = new();
    private readonly TaskCompletionSource _sceneReady = new();

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial TutorialTopics Topics { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    // The content of the lessons.
    [Injected] private partial IBoardRulesSlidesConfigDataProvider SlideDecks { get; }
    [Injected] private partial ILevelGoalDialogueConfigDataProvider LevelGoals { get; }
    [Injected] private partial ITutorialConfigProvider Lessons { get; }
    [Injected] private partial ILevelParametersConfigProvider LevelParameters { get; }

    // Each teaches in its own way. The evaluator runs the steps of a lesson in order.
    private TutorialSlidesSubsystem _slides = null!;
    private TutorialGoalsSubsystem _goals = null!;
    private TutorialSessionEvaluator _evaluator = null!;
    private BoardRulesSlideDeck? _currentSlides;

    public InGameTutorialSubsystem InGameSubsystem { get; private set; } = null!;

    /// <summary>The tutorial views, or null until the dialogue scene has loaded.</summary>
    public IFTUEViewController? Dialogues { get; private set; }

    /// <summary>Set when the player starts one of the first levels, and never reset. The game itself doesn't read it.</summary>
    public bool OverrideOnboarding { get; set; }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        _slides = new(this);
        _goals = new(this);
        InGameSubsystem = new(this, BoardGameService);
        _evaluator = new(_slides, _goals, InGameSubsystem, this);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Features.Initialize(), Progress.Initialize(), Tracking.Initialize(), PlayerState.Initialize());
        await Task.WhenAll(SlideDecks.Initialize(), LevelGoals.Initialize(), Lessons.Initialize(), LevelParameters.Initialize());
        // Lessons can start as soon as the topics are ready, so everything else must be ready before.
        await Topics.Initialize();
        if (!Features.GetFeatureState("newFTUE")) _sceneReady.TrySetResult();
        Log.Info("[FTUE] TutorialService core initialization complete");
    }

    /// <summary>Waits for the dialogue scene, which loads after the menus. Called before the first level. The timeout allows for slow machines.</summary>
    public async Task AwaitScene()
    {
        var timeout = TimeSpan.FromSeconds(15);
        await Task.WhenAny(_sceneReady.Task, Task.Delay(timeout, GameClock.Instance));
        if (!_sceneReady.Task.IsCompleted) Log.Error("[FTUE] The dialogue scene did not load; levels start without lessons");
    }

    /// <summary>Stops waiting for the dialogue scene, because it failed to initialise. Levels then start without lessons.</summary>
    public void GiveUpScene(Exception exception)
    {
        Log.Exception(exception, "[FTUE] The dialogue scene failed to initialise; levels start without lessons");
        _sceneReady.TrySetResult();
    }

    /// <summary>Sets the tutorial views. Throws if they are already set, because there can only be one dialogue scene.</summary>
    public void SetSceneDependencies(IFTUEViewController dialogueViewController)
    {
        if (dialogueViewController == null) throw new ArgumentNullException(nameof(dialogueViewController), "DialogueViewController cannot be null!");
        if (Dialogues != null) throw new InvalidOperationException("DialogueViewController is already set! Cannot set twice!");
        Dialogues = dialogueViewController;
        _sceneReady.TrySetResult();
    }

    public void SetInGameUIHandler(IInGameTutorialUIHandler inGameTutorialController) => InGameSubsystem.UIHandler = inGameTutorialController;

    /// <summary>Clears the tutorial views after the dialogue scene has been unloaded.</summary>
    public void ClearSceneDependencies()
    {
        Dialogues = null;
        InGameSubsystem.UIHandler = null;
    }

    public ITutorialSession? GetTutorialSessionState() => _evaluator.GetCurrentSession();

    public bool TryStartLesson(int level, Action startGame)
    {
        try
        {
            return StartLesson(level, startGame);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[FTUE] The lesson failed; level {level} starts without it");
            _evaluator.EndSession();
            return false;
        }
    }

    /// <summary>Returns the time limit for a turn in this level, or 0 if there is none.</summary>
    internal float GetTurnSeconds(int level) => LevelParameters.GetLevelParameters(level).TurnSeconds;

    /// <summary>Saves that the player has learnt a rule, boost or perk.</summary>
    public void UpdateProgressData(string key)
    {
        Log.Info($"[FTUE] Saving tutorial progress for key: {key}");
        Progress.PlayerCompletedABoardRuleTutorial(key);
    }

    /// <summary>Starts the level's lesson, if there is one. Returns false if the caller has to start the game.</summary>
    private bool StartLesson(int level, Action startGame)
    {
        if (!Features.GetFeatureState("newFTUE") || !Topics.IsReady) return false;
        RecognizePlayer();
        // The lesson of an earlier level must not go on in this one, even if this one has none.
        _evaluator.EndSession();
        if (Dialogues == null)
        {
            Log.Error($"[FTUE] No dialogue scene: level {level} starts without a lesson");
            return false;
        }
        var session = BuildTutorialSession(level, startGame);
        if (session.Steps.Count == 0)
        {
            Log.Info($"[FTUE] No tutorial content available for level {level}");
            return false;
        }
        _evaluator.StartSessionWithPrebuiltSteps(session);
        return true;
    }

    /// <summary>Marks what returning players already know as learnt, and reports new players to analytics.</summary>
    private void RecognizePlayer()
    {
        Topics.RecognizeReturningPlayer();
        var isFirstLaunch = Progress.CheckFirstTutorialLaunch();
        if (isFirstLaunch) Tracking.Track(static () => new TutorialEngagedEvent("first_launch_transition", "Basics"));
        if (PlayerState.NextLevel <= LastRuleLevel) OverrideOnboarding = true;
    }

    private TutorialSession BuildTutorialSession(int level, Action startGame)
    {
        var key = Topics.FindNew(level);
        var session = new TutorialSession(level, key, startGame);
        var isTaughtOnBoard = CanTeachOnBoard() && HasInGameTutorial(key);
        if (!isTaughtOnBoard && SlideDecks.GetSlides(key, out var deck)) session.AddStep(TutorialStepType.Slides, key, data: deck);
        if (LevelGoals.GetLevelGoalDialogue(level, out var goal)) session.AddStep(TutorialStepType.Goal, key: null, data: goal);
        if (isTaughtOnBoard) session.AddStep(TutorialStepType.InGame, key, data: null);
        Log.Info($"[FTUE] Built session with {session.Steps.Count} steps, tutorial key: {key ?? "none"}");
        return session;
    }

    /// <summary>Returns whether lessons can take place on the board. They need the newer board and level tables.</summary>
    private bool CanTeachOnBoard() =>
        Features.GetFeatureState("inGameTutorial") && Features.GetFeatureState("boardRebuild") && Features.GetFeatureState("levelParamRework");

    private bool HasInGameTutorial(string? key) =>
        key != null
        && Lessons.TryGetTutorialMatchParametersByBoardRuleKey(key, out var match)
        && match.FindModifier(MatchModifierType.Tutorial) is TutorialMatchModifier { TutorialSteps.Length: > 0 };
}
