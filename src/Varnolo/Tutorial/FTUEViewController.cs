using Varnolo.Ui.Navigation;

namespace Varnolo.Tutorial;

/// <summary>The background behind slides and goals. Both use <see cref="FullScreenInstruction"/> at present.</summary>
public enum Dialogue { None, FullScreenInstruction, GoalOverlay }

// A ViewController needs an enum with a value for each of its views. These three only have one view: "Show" opens it, and "None" closes it.
public enum Slideshow { None, Show }

public enum Goal { None, Show }

public enum HowToPlay { None, Show }

/// <summary>Opens the tutorial views, or closes them if the value is "None". Opening slides or a goal also opens the background behind them.</summary>
public interface IFTUEViewController
{
    void UpdateController();
    void ShowDialogueView(Dialogue dialogue);
    void ShowSlideView(Slideshow slideshow);
    void ShowGoalView(Goal goal);
    void ShowHowToPlayView(HowToPlay howToPlay);
    bool IsDialogueTransitioning { get; }
    bool IsSlideTransitioning { get; }
    bool GetCurrentSlide(out IView<Slideshow>? slide);

    /// <summary>Closes the frontmost view on Escape and returns whether there was one.</summary>
    bool GoBack();
}

/// <inheritdoc cref="IFTUEViewController"/>
internal sealed class FTUEViewController(
    ViewController<Dialogue> dialogues, ViewController<Slideshow> slideshows, ViewController<Goal> goals, ViewController<HowToPlay> howToPlay,
    TransitionData transitions)
    : IFTUEViewController
{
    private readonly TransitionDataSet _fade = transitions.GetTransition(ViewTransition.Fade);
    private readonly TransitionDataSet _slide = transitions.GetTransition(ViewTransition.SlideLeft);
    private readonly TransitionDataSet _scale = transitions.GetTransition(ViewTransition.Scale);

    public bool IsDialogueTransitioning => dialogues.IsTransitioning;

    public bool IsSlideTransitioning => slideshows.IsTransitioning;

    public void UpdateController()
    {
        dialogues.UpdateViewController();
        slideshows.UpdateViewController();
        goals.UpdateViewController();
        howToPlay.UpdateViewController();
    }

    // "immediate" means that the old view disappears while the new one appears, not after it.
    public void ShowDialogueView(Dialogue dialogue) => dialogues.Show(dialogue, _fade.OnClip, _fade.OffClip, immediate: true);

    public void ShowSlideView(Slideshow slideshow)
    {
        var isOpening = slideshow != Slideshow.None;
        if (isOpening) ShowBackground();
        slideshows.Show(slideshow, _slide.OnClip, _slide.OffClip, immediate: true);
    }

    public void ShowGoalView(Goal goal)
    {
        var isOpening = goal != Goal.None;
        if (isOpening) ShowBackground();
        goals.Show(goal, _scale.OnClip, _fade.OffClip, immediate: true);
    }

    public void ShowHowToPlayView(HowToPlay view) => howToPlay.Show(view, _fade.OnClip, _fade.OffClip, immediate: true);

    public bool GetCurrentSlide(out IView<Slideshow>? slide)
    {
        slide = slideshows.CurrentState;
        return slide != null;
    }

    public bool GoBack() =>
        howToPlay.CurrentState?.GoBack() == true
        || goals.CurrentState?.GoBack() == true
        || slideshows.CurrentState?.GoBack() == true;

    private void ShowBackground() => ShowDialogueView(Dialogue.FullScreenInstruction);
}
