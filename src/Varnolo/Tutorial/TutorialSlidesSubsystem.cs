using Varnolo.Match.Session.Levels;

namespace Varnolo.Tutorial;

/// <summary>Shows slides before a level and reports whether the player finished or skipped them. Both count as seen.</summary>
internal sealed class TutorialSlidesSubsystem(TutorialService tutorialService)
{
    private Action? _played, _skipped;

    public void ShowSlidesDirectly(string? tutorialKey, BoardRulesSlideDeck deck, Action played, Action skipped)
    {
        if (tutorialService.Dialogues is not { } dialogues)
        {
            Log.Error("[FTUE] TutorialSlidesSubsystem: DialogueViewController not set!");
            played();
            return;
        }
        _played = played;
        _skipped = skipped;
        tutorialService.SetCurrentSlideData(tutorialKey, deck);
        dialogues.ShowSlideView(Slideshow.Show);
    }

    public void OnPlayPressed() => Answer(_played);

    public void OnSlidesSkipped() => Answer(_skipped);

    public void ClearCallbacks() => _played = _skipped = null;

    // Only the first answer counts.
    private void Answer(Action? answer)
    {
        if (answer == null) return;
        ClearCallbacks();
        tutorialService.Dialogues?.ShowSlideView(Slideshow.None);
        answer();
    }
}

/// <summary>Shows one sentence about what's new in a level, until the player taps or has had time to read it.</summary>
internal sealed class TutorialGoalsSubsystem(TutorialService tutorialService)
{
    private Action? _dismissed;
    private LevelGoal? _goal;

    /// <param name="turnSeconds">The time for a turn in this level, which some goals mention.</param>
    public void ShowGoalWithData(int level, LevelGoalDialogueItem goal, float turnSeconds, Action dismissed)
    {
        if (tutorialService.Dialogues is not { } dialogues)
        {
            Log.Error("[FTUE] TutorialGoalsSubsystem: DialogueViewController not set!");
            dismissed();
            return;
        }
        tutorialService.TrackTutorialEngaged($"level{level}", $"level{level}_goal", TutorialStepType.Goal);
        _dismissed = dismissed;
        _goal = new(Phrases.GoalTitle(level), CombinedText.FromTable(goal.Body, (decimal)turnSeconds), level);
        dialogues.ShowGoalView(Goal.Show);
    }

    /// <summary>Null if no goal is being shown.</summary>
    public LevelGoal? GetCurrentGoal() => _goal;

    public void OnGoalDismissed()
    {
        if (_dismissed is not { } dismissed) return;
        ClearCallbacks();
        tutorialService.Dialogues?.ShowGoalView(Goal.None);
        dismissed();
    }

    public void ClearCallbacks()
    {
        _dismissed = null;
        _goal = null;
    }
}
