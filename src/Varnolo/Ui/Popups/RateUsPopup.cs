using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Boards.Effects;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Rating;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player to rate the game. If they give fewer than five stars, it also asks what is missing, unless nobody would read the answer.</summary>
internal sealed partial class RateUsPopup : FreshPopup
{
    private const int Stars = 5, MaxRatingIndex = Stars - 1, InvalidRatingIndex = -1;

    /// <summary>The facial expression of the game's host for each number of stars.</summary>
    private static readonly Mood[] Reactions = [Mood.Sad, Mood.Doubtful, Mood.Calm, Mood.Friendly, Mood.Delighted];

    private readonly Picture[] _stars = new Picture[Stars];

    [Injected] private partial IRatingService RatingService { get; }
    [Injected] private partial IRatingConfigProvider RatingConfigProvider { get; }

    private PopupFrame _frame = null!;
    private Paragraph _header = null!;
    private InputBox _feedback = null!;
    private MainButton _submit = null!;
    private ParticleSystem _confetti = null!;

    /// <summary>The index of the chosen star, or <see cref="InvalidRatingIndex"/>.</summary>
    private int _selected;

    public RateUsPopup() => OnDismiss = ClosePopup;

    public override PopupMenu ViewType => PopupMenu.RateUs;

    /// <summary>Whether anybody reads the answers. They are part of the save, and only the server that the game was built for forwards them.</summary>
    internal bool AreAnswersRead { get; set; } = OnlineOptions.Current.OwnServer != null;

    protected override void DisableView()
    {
        base.DisableView();
        RatingService?.OnPopupClosed();
    }

    protected override IEnumerable<Stagenode> Build() => Build(RatingConfigProvider.Data);

    internal IEnumerable<Stagenode> Build(RatingConfigData texts)
    {
        _selected = InvalidRatingIndex;
        _header = new(CombinedText.FromTable(texts.InitialHeaderText));
        _feedback = new(CombinedText.FromTable(texts.FeedbackPlaceholderText), texts.FeedbackCharacterLimit) { Changed = _ => RefreshAnswer() };
        Stagenode feedback = _feedback;
        feedback.Active = false;
        _submit = new(AreAnswersRead ? Phrases.ButtonSend : Phrases.ButtonOk, SubmitRating) { IsInteractable = false };
        _confetti = EffectMolds.BuildConfetti();
        _frame = new(Phrases.RatingTitle)
        {
            Hero = StaticAvatars.Portrait(Cast.Host.Outfit, Palette.Sun),
            Body =
            [
                _header,
                new Stagenode("Stars", Rect.Around(0, 0, PopupFrame.ContentWidth, 136)) { Enumerable.Range(0, Stars).Select(BuildStar), new RtlLayout() },
                feedback,
            ],
            Main = _submit,
            Close = ClosePopup,
        };
        yield return _frame;
        yield return new Stagenode("Confetti", Rect.Around(0, -920, 800, 40)) { _confetti };
    }

    internal void OnStarSelected(int index, RatingConfigData texts)
    {
        int? previousStars = _selected == InvalidRatingIndex ? null : _selected + 1;
        if (index != _selected) RatingService?.OnStarSelected(stars: index + 1, previousStars);
        _selected = index;
        for (var i = 0; i < Stars; i++) _stars[i].Sprite = i <= index ? TreasureArt.Star : TreasureArt.EmptyStar;
        _stars[index].Node.Get<ClipPlayer>()!.Play();
        ShowReaction(texts);
        RefreshAnswer();
        if (index == MaxRatingIndex) _confetti.Play();
    }

    /// <summary>Shows how the game's host reacts to the rating. For less than five stars, the text from the table asks what is missing.</summary>
    private void ShowReaction(RatingConfigData texts)
    {
        var hasFiveStars = _selected == MaxRatingIndex;
        _feedback.Node.Active = !hasFiveStars && AreAnswersRead;
        if (hasFiveStars || AreAnswersRead) React(Reactions[_selected], CombinedText.FromTable(texts.RatingHeaderText[_selected]));
        // Answers aren't read, so don't ask for one.
        else React(Mood.Friendly, Phrases.RatingThanks);
    }

    private void React(Mood mood, CombinedText text)
    {
        _frame.Hero = StaticAvatars.Portrait(Cast.Host.Outfit, Palette.Sun, mood);
        _header.Text = text;
    }

    private Stagenode BuildStar(int index)
    {
        _stars[index] = new(TreasureArt.EmptyStar) { CatchesInput = true };
        return new("Star", Rect.Around((index - (Stars - 1) / 2f) * 148, 0, 132, 132))
        {
            _stars[index],
            new ClipPlayer(Motions.Bump),
            new Button { Clicked = () => OnStarSelected(index, RatingConfigProvider.Data) },
        };
    }

    /// <summary>Enables the button once the player has chosen a star and, if they are asked what is missing, has answered.</summary>
    private void RefreshAnswer()
    {
        var isAnswerMissing = _feedback.Node.Active && _feedback.Text.Length == 0;
        _submit.IsInteractable = _selected != InvalidRatingIndex && !isAnswerMissing;
    }

    private void SubmitRating() => RatingService.SubmitRating(_selected + 1, _feedback.Text);

    private void ClosePopup() => RatingService.CancelRating();
}
