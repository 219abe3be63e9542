using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tutorial;

/// <summary>Shows slides before a level starts, for topics that can't be taught on the board.</summary>
internal sealed partial class TutorialSlideView : View, IView<Slideshow>
{
    private readonly SlideDeck _deck = new();
    private readonly PopupFrame _frame;
    private readonly MainButton _playButton;

    [Injected] private partial TutorialService TutorialService { get; }

    public TutorialSlideView()
    {
        SecondsToSettle = 0;
        _playButton = new(Phrases.ButtonPlay, () => TutorialService.PlayPressed());
        OnDismiss = () => TutorialService.DialogueClosedPressed();
        _frame = new(CombinedText.Empty) { IsSteady = true, Body = [_deck.In(default)], Main = _playButton, Close = OnDismiss };
        Content = _frame;
        Content.Add(new TextHeaderMarker());
        _deck.Shown = OnSlideShown;
    }

    public Slideshow ViewType => Slideshow.Show;

    protected override void EnableView()
    {
        base.EnableView();
        if (TutorialService.GetCurrentStep(out var step)) _deck.Show(step.Slides);
        else Log.Info("[FTUE] TutorialSlideView: No tutorial available");
    }

    private void OnSlideShown(int index)
    {
        if (!TutorialService.GetCurrentStep(out var step)) return;
        _frame.Headline = step.Slides[index].Header?.ToUpper() ?? CombinedText.Empty;
        TutorialService.TrackSlideShown(index);
    }

    protected override void UpdateView() => _playButton.Node.Active = _deck.IsLast;
}

/// <summary>
/// Shows the slides of all tutorials. Slides for later levels are dimmed and only name the level that unlocks them. There is one popup in the
/// tutorial scene, and another in the main scene in case the tutorial scene isn't available.
/// </summary>
public sealed partial class HowToPlayPopup : View, IView<HowToPlay>, IView<PopupMenu>
{
    private readonly SlideDeck _deck = new();
    private readonly PopupFrame _frame;

    [Injected] private partial TutorialService TutorialService { get; }

    /// <param name="background">The nodes behind the popup.</param>
    public HowToPlayPopup(params ReadOnlySpan<Stagenode> background)
    {
        OnDismiss = () => TutorialService.CloseHowToPlay();
        _frame = new(Phrases.SettingsHowToPlay)
        {
            IsSteady = true, Body = [_deck.In(default)], Main = new MainButton(Phrases.ButtonGotIt, OnDismiss), Close = OnDismiss,
        };
        Content = new Stagenode("How to play").Fill();
        foreach (var node in background) Content.Add(node);
        Content.Add((Stagenode)_frame);
        _deck.Shown = OnSlideShown;
    }

    HowToPlay IView<HowToPlay>.ViewType => HowToPlay.Show;

    PopupMenu IView<PopupMenu>.ViewType => PopupMenu.HowToPlay;

    protected override void EnableView()
    {
        base.EnableView();
        TutorialService.PrepareAllSlides();
        if (TutorialService.GetCurrentStep(out var step)) _deck.Show(step.Slides);
    }

    private void OnSlideShown(int index)
    {
        if (!TutorialService.GetCurrentStep(out var step)) return;
        var slide = step.Slides[index];
        _frame.Headline = slide.Header?.ToUpper() ?? Phrases.SettingsHowToPlay;
        TutorialService.TrackTutorialStepProgress("tutorial_navigation", slide.BoardKey ?? "slide", TutorialStepType.Slides, index + 1);
    }
}

/// <summary>Shows the goal or the special rule of a level until the player taps anywhere.</summary>
internal sealed partial class TutorialGoalView : View, IView<Goal>
{
    private readonly Stagenode _newRule = new("New rule", Rect.Around(0, 0, PopupFrame.ContentWidth, 40))
    {
        new Label(Phrases.VictoryNewRule, Typography.Caption),
    };
    private readonly Paragraph _text = new(CombinedText.Empty);
    private readonly PopupFrame _frame;
    private readonly Noise _noise = new(UiSounds.Notice);

    [Injected] private partial TutorialService TutorialService { get; }
    [Injected] private partial ILevelsConfigProvider Levels { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    public TutorialGoalView()
    {
        SecondsToSettle = .5f;
        OnDismiss = () => TutorialService.GoalDismissed();
        _frame = new(CombinedText.Empty) { Hero = TreasureArt.Star, Body = [_newRule, _text], Main = new MainButton(Phrases.ButtonPlay, OnDismiss) };
        Content = new Stagenode("Anywhere")
        {
            new FillsWindow(),
            // The button covers the whole screen, so a tap on the panel closes it too.
            new Button(OnDismiss) { Springs = false },
            new LevelGoalView(),
            (Stagenode)_frame,
        }.Fill();
    }

    public Goal ViewType => Goal.Show;

    protected override void EnableView()
    {
        if (TutorialService.GetCurrentGoal() is { } goal) ShowGoal(goal);
        _noise.Play();
        base.EnableView();
    }

    /// <summary>Shows a goal. If the level's chapter has a special rule, its name and icon replace the goal's headline and the star.</summary>
    private void ShowGoal(LevelGoal goal)
    {
        var chapter = Levels.GetLevelConfig(goal.Level).Chapter;
        if (chapter != null && ChapterLook.All.TryGetValue(chapter, out var chapterLook))
        {
            _newRule.Active = !PlayerState.HasWon(goal.Level);
            _frame.Headline = CombinedText.FromTable(chapter);
            _frame.Hero = BoostArt.Tile(ColorScheme.Sun, chapterLook.Icon);
        }
        else
        {
            _newRule.Active = false;
            _frame.Headline = goal.Header.ToUpper();
            _frame.Hero = TreasureArt.Star;
        }
        _text.Text = goal.BodyText ?? CombinedText.Empty;
    }
}

/// <summary>Darkens the background of slides and goals.</summary>
internal sealed class TutorialStepView : View, IView<Dialogue>
{
    public TutorialStepView()
    {
        Content = ShowBackcast.Build();
        Content.Add(new DialogueBackgroundView());
    }

    public Dialogue ViewType => Dialogue.FullScreenInstruction;
}

internal sealed class NoneTutorialStepView : View, IView<Dialogue>
{
    public Dialogue ViewType => Dialogue.None;
}

internal sealed class NoneTutorialSlideView : View, IView<Slideshow>
{
    public Slideshow ViewType => Slideshow.None;
}

internal sealed class NoneTutorialGoalView : View, IView<Goal>
{
    public Goal ViewType => Goal.None;
}

internal sealed class NoneHowToPlayView : View, IView<HowToPlay>
{
    public HowToPlay ViewType => HowToPlay.None;
}
