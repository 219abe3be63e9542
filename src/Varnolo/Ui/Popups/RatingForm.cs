using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Boards.Effects;
using Varnolo.LiveOps.Rating;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>
/// The content of the rating popup: five stars to tap and, after fewer than five, a text box for what is missing. The game's host reacts to the rating.
/// </summary>
internal sealed class RatingForm
{
    private const int MaxStars = 5;

    /// <summary>The host's facial expression for each rating, from one star to five.</summary>
    private static readonly Mood[] Reactions = [Mood.Sad, Mood.Doubtful, Mood.Calm, Mood.Friendly, Mood.Delighted];

    private readonly RatingConfigData _texts;
    private readonly bool _areAnswersRead;
    private readonly Picture[] _stars;
    private readonly Paragraph _question;
    private readonly InputBox _answer;
    private readonly MainButton _submit;
    private readonly PopupFrame _frame;
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();

    /// <param name="areAnswersRead">Whether anybody reads the answers. If not, the form doesn't ask what is missing.</param>
    public RatingForm(RatingConfigData texts, bool areAnswersRead, Action close)
    {
        _texts = texts;
        _areAnswersRead = areAnswersRead;
        _stars = [.. Enumerable.Range(0, MaxStars).Select(static _ => new Picture(TreasureArt.EmptyStar) { CatchesInput = true })];
        _question = new(CombinedText.FromTable(texts.InitialHeaderText));
        _answer = new(CombinedText.FromTable(texts.FeedbackPlaceholderText), texts.FeedbackCharacterLimit) { Changed = _ => UpdateSubmitButton() };
        _submit = new(areAnswersRead ? Phrases.ButtonSend : Phrases.ButtonOk, () => Submitted?.Invoke(Rating!.Value, _answer.Text)) { IsInteractable = false };
        _frame = new(Phrases.RatingTitle)
        {
            Hero = StaticAvatars.Portrait(Cast.Host.Outfit, Palette.Sun),
            Body = [_question, BuildStars(), _answer],
            Main = _submit,
            Close = close,
        };
        _answer.Node.Active = false;
    }

    /// <summary>Raised when the player taps a star, with the rating that it stands for.</summary>
    public event Action<int>? StarTapped;

    /// <summary>Raised when the player sends the rating, with their answer.</summary>
    public event Action<int, string>? Submitted;

    /// <summary>The number of stars that the player has chosen, or null.</summary>
    public int? Rating { get; private set; }

    public Stagenode[] Build() => [_frame, EffectMolds.PlaceConfetti(_confetti)];

    public void ShowRating(int stars)
    {
        Rating = stars;
        for (var i = 0; i < MaxStars; i++) _stars[i].Sprite = i < stars ? TreasureArt.Star : TreasureArt.EmptyStar;
        _stars[stars - 1].Node.Get<ClipPlayer>()!.Play();
        ShowReaction(stars);
        UpdateSubmitButton();
        if (stars == MaxStars) _confetti.Play();
    }

    private Stagenode BuildStars()
    {
        var row = new Stagenode("Stars", Rect.Around(0, 0, PopupFrame.ContentWidth, 136));
        for (var i = 0; i < MaxStars; i++)
        {
            var stars = i + 1;
            var x = (i - (MaxStars - 1) / 2f) * 148;
            row.Add(new Stagenode("Star", Rect.Around(x, 0, 132, 132))
            {
                _stars[i], new ClipPlayer(Motions.Bump), new Button(() => StarTapped?.Invoke(stars)),
            });
        }
        row.Add(new RtlLayout());
        return row;
    }

    /// <summary>Shows how the host reacts. For less than five stars, the text from the table asks what is missing.</summary>
    private void ShowReaction(int stars)
    {
        var asksForAnswer = stars < MaxStars && _areAnswersRead;
        _answer.Node.Active = asksForAnswer;
        if (stars == MaxStars || asksForAnswer) React(Reactions[stars - 1], CombinedText.FromTable(_texts.RatingHeaderText[stars - 1]));
        else React(Mood.Friendly, Phrases.RatingThanks);
    }

    private void React(Mood mood, CombinedText text)
    {
        _frame.Hero = StaticAvatars.Portrait(Cast.Host.Outfit, Palette.Sun, mood);
        _question.Text = text;
    }

    /// <summary>Enables the button once the player has chosen a star and, if they are asked what is missing, has answered.</summary>
    private void UpdateSubmitButton()
    {
        var isAnswerMissing = _answer.Node.Active && _answer.Text.Length == 0;
        _submit.IsInteractable = Rating != null && !isAnswerMissing;
    }
}
