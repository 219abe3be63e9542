using Stagix;
using Varnolo.Match.Session.Levels;
using Varnolo.Tutorial;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>Shows the tutorials that the player has completed, and lets them repeat each one.</summary>
internal sealed class TutorialPopupDisplay : PopupDisplay
{
    private readonly TutorialManager _tutorials;
    private readonly IBoardRulesSlidesConfigDataProvider _slides;
    private readonly SlideDeck _deck = new();
    private readonly PopupFrame _frame;

    /// <summary>The tutorials on the deck's cards. Those without slides have no card.</summary>
    private (BoardTutorial Tutorial, TutorialSlide Slide)[] _cards = [];

    public TutorialPopupDisplay(TutorialManager tutorials, IBoardRulesSlidesConfigDataProvider slides)
    {
        _tutorials = tutorials;
        _slides = slides;
        _frame = new(Phrases.SettingsHowToPlay) { Body = [_deck.In(default)], Main = new MainButton(Phrases.ButtonPlay, OnTapTry), Close = Close };
        _deck.Shown = index => _frame.Headline = _cards[index].Slide.Header?.ToUpper() ?? Phrases.SettingsHowToPlay;
    }

    public Stagenode Build() => this.Bind(_frame);

    public void OnTapTry()
    {
        if (_cards.Length > 0) _tutorials.TryTutorial(_cards[_deck.Index].Tutorial);
        Close();
    }

    protected override void OnDisplay()
    {
        var lastIndex = _deck.Index;
        _cards = [.. FindCards()];
        _deck.Show([.. _cards.Select(static card => card.Slide)]);
        _deck.Move(lastIndex);
    }

    private IEnumerable<(BoardTutorial Tutorial, TutorialSlide Slide)> FindCards()
    {
        foreach (var tutorial in _tutorials.Tutorials)
        {
            var slide = FindSlide(tutorial);
            if (slide != null) yield return (tutorial, slide);
        }
    }

    /// <summary>Returns the first slide of a tutorial, or null if it has none.</summary>
    private TutorialSlide? FindSlide(BoardTutorial tutorial)
    {
        if (!_slides.GetSlides(tutorial.Key, out var deck)) return null;
        var first = deck.Slides.MinBy(static slide => slide.Order);
        if (first == null) return null;
        return new TutorialSlide(first.Board, CombinedText.FromTable(first.Header), CombinedText.FromTable(first.Body));
    }
}

/// <summary>A button that opens the popup. It is hidden while the popup would be empty.</summary>
internal sealed class TutorialButtonDisplay(TutorialManager tutorials, TutorialPopupDisplay popup) : Stagelet
{
    private readonly Stagenode _button = new SideButton(Phrases.SettingsHowToPlay, popup.Display).In(Rect.Around(0, 0, 480, 88));

    protected override void Awake() => Node.Add(_button);

    protected override void OnEnable() => _button.Active = tutorials.Tutorials.Count > 0;
}
