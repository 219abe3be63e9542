using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tutorial;

/// <summary>
/// Explains rules on cards that the player can page through, each with a small board that demonstrates its text. Cards for later levels only name the level
/// that unlocks them.
/// </summary>
public sealed class SlideDeck : Widget
{
    private const float TextHeight = 132, DotRow = 36, HeightBelowBoard = DotRow + TextHeight + 44, DotStep = 40, ArrowInset = 56;

    private static readonly Clip SlideIn = new(
        new(ClipProperty.Alpha, Curve.Between(0, 1, .18f)),
        new(ClipProperty.X, Curve.Between(40, 0, .22f, Curve.Settle)));

    private readonly RuleDemo _demo = new();
    private readonly Group _boardGroup = new();
    private readonly ClipPlayer _slideIn = new(SlideIn);
    private readonly Label _text = new(Typography.Text) { Fit = TextFit.WrapAndShrink },
        _unlockLevel = new(Typography.Bold(FontSize.Title)) { Fit = TextFit.WrapAndShrink };
    private readonly Stagenode _board, _card, _dots = new("Dots"), _previous, _next;
    private IReadOnlyList<TutorialSlide> _slides = [];

    public SlideDeck()
    {
        _board = new("Board") { _boardGroup, _demo };
        var text = new Stagenode("Text", Rect.Around(0, DotRow + TextHeight / 2, PopupFrame.ContentWidth, TextHeight)) { _text };
        text.Anchor = _dots.Anchor = new(.5f, 0);
        _card = new("Card")
        {
            // The clip fades the card in through this group.
            new Group(),
            _slideIn,
            BuildUpperPart("Board or level", _board.Fill(), new Stagenode("Unlock level", Rect.Around(0, 0, 360, 240)) { _unlockLevel }),
            text,
        };
        _previous = new RoundButton(IconArt.Back, () => Move(-1)).In(Rect.Around(ArrowInset - PopupFrame.ContentWidth / 2, 0, 96, 96));
        _next = new RoundButton(IconArt.Onward, () => Move(1)).In(Rect.Around(PopupFrame.ContentWidth / 2 - ArrowInset, 0, 96, 96));
        _dots.Add(new RtlLayout());
    }

    /// <summary>Called with the index of each card that is shown, including the first.</summary>
    public Action<int>? Shown { get; set; }

    public int Index { get; private set; }

    public int Count => _slides.Count;

    public bool IsLast => Index >= _slides.Count - 1;

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, _demo.PreferredSize.Y + HeightBelowBoard);

    public void Show(IReadOnlyList<TutorialSlide> slides)
    {
        _slides = [.. slides];
        BuildDots();
        ShowSlide(0);
    }

    /// <summary>Moves forward or back by a number of cards. Does nothing beyond either end.</summary>
    public void Move(int steps)
    {
        if (Index + steps >= 0 && Index + steps < _slides.Count) ShowSlide(Index + steps);
    }

    protected override void Build()
    {
        Node.Add(_card.Fill());
        Node.Add(BuildUpperPart("Arrows", _previous, _next));
        _dots.AnchoredPosition = new(0, DotRow / 2);
        Node.Add(_dots);
    }

    /// <summary>Builds the part of the deck that is above the text.</summary>
    private static Stagenode BuildUpperPart(string name, params IEnumerable<Stagenode> contents)
    {
        var part = new Stagenode(name) { contents, new RtlLayout() }.Fill();
        part.OffsetMin = new(0, HeightBelowBoard);
        return part;
    }

    /// <summary>Creates a dot for each card, centred below them. A single card needs none.</summary>
    private void BuildDots()
    {
        foreach (var dot in _dots.Children.ToArray()) dot.DestroyNow();
        if (_slides.Count < 2) return;
        var firstX = -(_slides.Count - 1) / 2f * DotStep;
        for (var i = 0; i < _slides.Count; i++)
            _dots.Add(new Stagenode("Dot", Rect.Around(firstX + i * DotStep, 0, 20, 20)) { new Picture(SlabArt.Slab(ColorScheme.Lilac, SlabArt.Pill, 2)) });
    }

    private void ShowSlide(int index)
    {
        Index = index;
        _previous.Active = index > 0;
        _next.Active = !IsLast;
        for (var i = 0; i < _dots.Children.Count; i++)
        {
            var isCurrent = i == index;
            _dots.Children[i].Get<Picture>()!.Color = isCurrent ? Color.White : Color.White with { A = .4f };
        }
        if (_slides.ElementAtOrDefault(index) is not { } slide) return;

        // Switching the board off and on restarts its demonstration.
        _board.Active = false;
        _demo.Board = slide.BoardKey ?? "";
        if (slide.OpensAtLevel is { } level)
        {
            _demo.Enabled = false;
            _boardGroup.Alpha = .35f;
            _text.Phrase = null;
            _unlockLevel.Phrase = Phrases.MatchLevel(level);
        }
        else
        {
            _demo.Enabled = true;
            _boardGroup.Alpha = 1;
            _text.Phrase = slide.Body;
            _unlockLevel.Phrase = null;
        }
        _board.Active = true;
        _slideIn.Play();
        Shown?.Invoke(index);
    }
}
