using Varnolo.Match.Session.Levels;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tutorial;

/// <summary>The part of the service that the tutorial views call.</summary>
public sealed partial class TutorialService
{
    /// <summary>Prepares a deck for the slide view.</summary>
    public void SetCurrentSlideData(string? tutorialKey, BoardRulesSlideDeck deck)
    {
        _currentSlides = deck;
        _currentStep.ClearContent();
        _currentStep.Slides.AddRange(deck.Slides.Select(static slide => ToSlide(slide)));
        Log.Info($"[FTUE] SetCurrentSlideData: Prepared {deck.Slides.Count} slides for tutorial {tutorialKey}. "
            + "Individual slide tracking will be handled per slide view.");
    }

    /// <returns>False if there are no slides.</returns>
    public bool GetCurrentStep(out CurrentTutorialStep currentStep)
    {
        currentStep = _currentStep;
        return currentStep.Slides.Count > 0;
    }

    public void PlayPressed()
    {
        _slides.OnPlayPressed();
        _currentStep.ClearContent();
    }

    /// <summary>Called when the player closes the slides instead of pressing "Play".</summary>
    public void DialogueClosedPressed()
    {
        _slides.OnSlidesSkipped();
        _currentStep.ClearContent();
    }

    public LevelGoal? GetCurrentGoal() => _goals.GetCurrentGoal();

    public void GoalDismissed() => _goals.OnGoalDismissed();

    /// <summary>Opens the slides of all topics. While the dialogue scene isn't loaded, a popup in the main scene shows them.</summary>
    public void ShowHowToPlay()
    {
        if (Dialogues == null) UIService.ShowPopup(PopupMenu.HowToPlay);
        else Dialogues.ShowHowToPlayView(HowToPlay.Show);
    }

    public void CloseHowToPlay()
    {
        // The dialogue scene may have loaded after the popup opened.
        UIService.ClosePopup(PopupMenu.HowToPlay);
        Dialogues?.ShowHowToPlayView(HowToPlay.None);
    }

    /// <summary>Reports that the player has seen the goal of a level.</summary>
    public void TrackTutorialEngaged(string tutorialKey, string stepId, TutorialStepType stepType)
    {
        CheckNames(tutorialKey, stepId);
        Log.Info($"[FTUE Analytics] Tutorial engaged: {tutorialKey} - {stepId} ({stepType})");
        Tracking.Track(() => new TutorialEngagedEvent(stepId, tutorialKey));
    }

    /// <summary>Reports that the player has turned to a slide of the how-to-play view.</summary>
    public void TrackTutorialStepProgress(string tutorialKey, string stepId, TutorialStepType stepType, int stepNumber)
    {
        CheckNames(tutorialKey, stepId);
        Log.Info($"[FTUE Analytics] Tutorial step progress: {tutorialKey} - {stepId}_step_{stepNumber} ({stepType})");
        Tracking.Track(() => new TutorialEngagedEvent($"{stepId}_step_{stepNumber}", tutorialKey, stepNumber));
    }

    /// <summary>
    /// Reports that the player has made a move that a lesson asked for. Moves are numbered from 1 in the event's name, but from 0 in its data.
    /// </summary>
    public void TrackTutorialStepProgressWithFormat(string tutorialKey, int stepIndex)
    {
        CheckName(tutorialKey, "TutorialKey", nameof(tutorialKey));
        if (stepIndex < 0) throw new ArgumentOutOfRangeException(nameof(stepIndex), "StepIndex must be non-negative");
        var name = $"{tutorialKey}_forced_move_{stepIndex + 1}";
        Log.Info($"[FTUE Analytics] In-game tutorial step: {name}, phase: {tutorialKey}, step: {stepIndex}");
        Tracking.Track(() => new TutorialEngagedEvent(name, tutorialKey, stepIndex));
    }

    public void TrackSlideShown(int slideIndex)
    {
        if (_currentSlides?.Slides.ElementAtOrDefault(slideIndex) is not { } slide)
        {
            Log.Warning($"[FTUE] TrackSlideShown: Invalid slide index {slideIndex} or no slide data available");
            return;
        }
        if (string.IsNullOrEmpty(slide.TrackCall))
        {
            Log.Warning($"[FTUE] TrackSlideShown: No trackCall for slide index {slideIndex}");
            return;
        }
        Tracking.Track(() => new TutorialEngagedEvent(slide.TrackCall, _currentSlides.Key ?? "unknown_phase", slideIndex));
    }

    /// <summary>Prepares the slides of all topics, in the order in which players need them. Slides for later levels only name that level.</summary>
    public void PrepareAllSlides()
    {
        Topics.RecognizeReturningPlayer();
        _currentStep.ClearContent();
        foreach (var topic in Topics.All)
        {
            if (!SlideDecks.GetSlides(topic.Key, out var deck)) continue;
            int? opensAtLevel = Topics.IsAvailable(topic) ? null : Topics.GetFirstLevel(topic);
            _currentStep.Slides.AddRange(deck.Slides.Select(slide => ToSlide(slide, opensAtLevel)));
        }
    }

    private static void CheckNames(string tutorialKey, string stepId)
    {
        CheckName(tutorialKey, "TutorialKey", nameof(tutorialKey));
        CheckName(stepId, "StepId", nameof(stepId));
    }

    private static void CheckName(string? name, string displayName, string parameterName)
    {
        if (string.IsNullOrEmpty(name)) throw new ArgumentException($"{displayName} cannot be null or empty", parameterName);
    }

    private static TutorialSlide ToSlide(Slide slide, int? opensAtLevel = null) =>
        new(slide.Board, CombinedText.FromTable(slide.Header), CombinedText.FromTable(slide.Body), opensAtLevel);
}
