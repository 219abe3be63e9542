using Varnolo.Match.Session.Levels;

namespace Varnolo.Tutorial;

/// <summary>Shows slides before a level and reports whether the player finished or skipped them. Both count as seen.</summary>
internal sealed class TutorialSlidesSubsystem(TutorialService tutorialService)
{
    private Action? _onPlayed, _onSkipped;

    public void ShowSlidesDirectly(string? tutorialKey, BoardRulesSlideDeck deck, Action onPlayed, Action onSkipped)
    {
        if (tutorialService.Dialogues is not { } dialogues)
        {
            Log.Error("[FTUE] TutorialSlidesSubsystem: DialogueViewController not set!");
            onPlayed();
            return;
        }
        _onPlayed = onPlayed;
        _onSkipped = onSkipped;
        tutorialService.SetCurrentSlideData(tutorialKey, deck);
        dialogues.ShowSlideView(Slideshow.Show);
    }

    public void OnPlayPressed() => Close(_onPlayed);

    public void OnSlidesSkipped() => Close(_onSkipped);

    public void ClearCallbacks()
    {
        _onPlayed = null;
        _onSkipped = null;
    }

    // Ignores all calls after the first.
    private void Close(Action? callback)
    {
        if (callback == null) return;
        ClearCallbacks();
        tutorialService.Dialogues?.ShowSlideView(Slideshow.None);
        callback();
    }
}

/// <summary>Shows a short text about what's new in a level, until the player taps.</summary>
internal sealed class TutorialGoalsSubsystem(TutorialService tutorialService)
{
    private Action? _onDismissed;
    private LevelGoal? _goal;

    /// <param name="turnSeconds">The time limit for a turn in this level, which some goals mention.</param>
    public void ShowGoalWithData(int level, LevelGoalDialogueItem goal, float turnSeconds, Action onDismissed)
    {
        if (tutorialService.Dialogues is not { } dialogues)
        {
            Log.Error("[FTUE] TutorialGoalsSubsystem: DialogueViewController not set!");
            onDismissed();
            return;
        }
        tutorialService.TrackTutorialEngaged($"level{level}", $"level{level}_goal", TutorialStepType.Goal);
        _onDismissed = onDismissed;
        _goal = new(Phrases.GoalTitle(level), CombinedText.FromTable(goal.Body, (decimal)turnSeconds), level);
        // The view gets its text from GetCurrentGoal.
        dialogues.ShowGoalView(Goal.Show);
    }

    /// <summary>Returns the goal that is being shown, or null.</summary>
    public LevelGoal? GetCurrentGoal() => _goal;

    public void OnGoalDismissed()
    {
        if (_onDismissed is not { } onDismissed) return;
        ClearCallbacks();
        tutorialService.Dialogues?.ShowGoalView(Goal.None);
        onDismissed();
    }

    public void ClearCallbacks()
    {
        _onDismissed = null;
        _goal = null;
    }
}
