using Varnolo.Match.Session.Levels;

namespace Varnolo.Tutorial;

/// <summary>
/// Runs the steps of a session one at a time. The level starts after the slides and the goal, and before the lesson on the board. Steps that
/// can't be shown are skipped, so that a lesson never blocks a level.
/// </summary>
internal sealed class TutorialSessionEvaluator(
    TutorialSlidesSubsystem slides, TutorialGoalsSubsystem goals, InGameTutorialSubsystem inGame, TutorialService tutorialService)
{
    private TutorialSession? _session;
    private bool _hasStartedGame;

    public TutorialSession? GetCurrentSession() => _session;

    /// <summary>Starts a session. An unfinished earlier session is dropped, because its match is over or never began.</summary>
    public void StartSessionWithPrebuiltSteps(TutorialSession session)
    {
        EndSession();
        Log.Info($"[FTUE] Starting prebuilt tutorial session for level {session.Level} with {session.Steps.Count} steps");
        _session = session;
        _hasStartedGame = false;
        ExecuteNextStep();
    }

    /// <summary>Drops the session. An unfinished lesson is shown again the next time the level starts.</summary>
    public void EndSession()
    {
        if (_session == null) return;
        Log.Info($"[FTUE] Dropped the unfinished session for level {_session.Level}");
        _session = null;
        slides.ClearCallbacks();
        goals.ClearCallbacks();
        inGame.Reset();
        CloseDialogueSystem();
    }

    private void ExecuteNextStep()
    {
        if (_session is not { } session) return;
        if (session.GetNextStep() is not { } step)
        {
            StartGame();
            CompleteSession();
            return;
        }
        step.State = TutorialStepState.InProgress;
        Log.Info($"[FTUE] Executing step: {step.Type} (key: {step.TutorialKey ?? "none"})");
        switch (step)
        {
            case { Type: TutorialStepType.Slides, Data: BoardRulesSlideDeck deck }:
                slides.ShowSlidesDirectly(step.TutorialKey, deck, onPlayed: CompleteStep, onSkipped: CompleteStep);
                break;
            case { Type: TutorialStepType.Goal, Data: LevelGoalDialogueItem goal }:
                goals.ShowGoalWithData(session.Level, goal, tutorialService.GetTurnSeconds(session.Level), CompleteStep);
                break;
            case { Type: TutorialStepType.InGame, TutorialKey: { } key }:
                inGame.StartInGameTutorial(key, isLearnt =>
                {
                    if (_session != session) return;
                    if (isLearnt) CompleteStep();
                    else EndSession();
                });
                StartGame();
                break;
            default:
                Log.Error($"[FTUE] Step of type {step.Type} has nothing to show: {step.Data}");
                CompleteStep();
                break;
        }

        void CompleteStep()
        {
            // The callback may arrive after another level has already started.
            if (_session != session || step.State == TutorialStepState.Completed) return;
            Log.Info($"[FTUE] Step completed: {step.Type}");
            step.State = TutorialStepState.Completed;
            ExecuteNextStep();
        }
    }

    private void StartGame()
    {
        if (_hasStartedGame) return;
        _hasStartedGame = true;
        CloseDialogueSystem();
        _session!.GameCallback?.Invoke();
    }

    private void CompleteSession()
    {
        if (_session is not { } session) return;
        Log.Info($"[FTUE] Tutorial session completed for level {session.Level}");
        if (session.GetSaveKey() is { } key) tutorialService.UpdateProgressData(key);
        _session = null;
    }

    private void CloseDialogueSystem()
    {
        if (tutorialService.Dialogues is not { } dialogues) return;
        dialogues.ShowGoalView(Goal.None);
        dialogues.ShowSlideView(Slideshow.None);
        dialogues.ShowDialogueView(Dialogue.None);
    }
}
