/*
 * Congratulates the player on a won level and introduces the rule of the next one with a demo
 * board and the rule's name. ShouldShow decides from the next level's topic whether this screen
 * applies. Populate then looks up the topic's first slide and hands it to Show, which fills the
 * labels and the board, hides the rule and the button, and adds the steps that reveal them. Begin
 * starts the entrance effects, and a tap on the button continues the game.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Avatars;
using Varnolo.Boards.Effects;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The screen after an early level. It demonstrates a rule of the next level on a small board.</summary>
internal sealed partial class VictoryTutorial : ResultsView
{
    private const float RuleDelay = .55f, ButtonDelay = .5f;

    private readonly ResultAvatars _resultAvatars = new();
    private readonly ClipPlayer _arrival = new(Motions.Popup), _ruleArrival = new(), _buttonArrival = new();
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();
    private readonly Label _level = new(Typography.Plain with { Color = Typography.Soft }),
        _name = new(Typography.Bold(FontSize.Title)) { Fit = TextFit.WrapAndShrink };
    private readonly RuleDemo _demo = new() { SidewaysWidth = 550 };
    private readonly Stagenode _rule, _claim;

    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IAvatarService? AvatarService { get; }

    /// <summary>
    /// Set by the first tap on the button and cleared by Populate, so that one showing of the
    /// screen continues the game only once.
    /// </summary>
    private bool _isLeaving;

    public VictoryTutorial()
    {
        _rule = new("Rule", Rect.Around(0, -122, 748, 624))
        {
            _ruleArrival,
            // Boards that lie sideways need less height. The older board is upright in wide windows, too, so it is smaller there.
            new Stagenode("Socket", Rect.Around(0, 0, 748, 624))
            {
                new ResizesInWideWindows(static _ => Rect.Around(0, 46, 748, 424)), new Picture(SlabArt.Socket),
            },
            new Stagenode("Board", Rect.Around(new(-152, 25), RuleDemo.Size))
            {
                new MovesInWideWindows(from: Rect.Around(new(-152, 25), RuleDemo.Size), to: Rect.Around(-152, 54, 392, 376)), _demo,
            },
            new Tag(Phrases.VictoryNewRule).In(Rect.Around(206, 199, 296, 64)),
            new Stagenode("Name", Rect.Around(206, 25, 272, 200)) { _name },
        };
        _claim = new("Claim", Rect.Around(0, -540, 580, 152))
        {
            _buttonArrival,
            new MainButton(Phrases.VictoryTryIt, OnTapClaim).In(Rect.Around(0, 0, 580, 152)),
        };
    }

    /// <summary>
    /// A next level without a topic or without unlock criteria yields null here, which doesn't
    /// equal Claim, so the screen stays away. VictoryPvE checks the same topic for Default.
    /// </summary>
    public override bool ShouldShow(bool isWinner, GameType gameType) =>
        isWinner
        && gameType == GameType.Saga
        && Features.GetFeatureState("newFTUE")
        && BoardRules.FindTopic(PlayerState.NextLevel)?.UnlockCriteria?.VictoryView == BoardRuleVictoryView.Claim;

    public void OnTapClaim()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        GameEvent.ContinueAfterWin();
    }

    /// <summary>
    /// The results must be PvEResultsData, otherwise the cast throws.
    /// </summary>
    protected override void Populate(ResultsData results)
    {
        // Without this reset, the button would ignore every tap when the same view is filled
        // again.
        _isLeaving = false;
        var rule = BoardRules.FindTopic(PlayerState.NextLevel)?.Key;
        // The slide with the lowest order wins, whatever its place in the deck: orders 3, 1, 2
        // give the second one. A missing or empty deck gives null, which Show accepts.
        var firstSlide = Slides.GetSlides(rule, out var deck) ? deck.Slides.MinBy(static slide => slide.Order) : null;
        Show(((PvEResultsData)results).Level, GameEvent.CurrentOpponent, firstSlide);
    }

    /// <summary>Shows the screen without services. The gallery calls it directly.</summary>
    internal void Show(int level, Profile? opponent, Slide? slide)
    {
        _resultAvatars.Show(isVictory: true, opponent, AvatarService);
        _level.Phrase = level > 0 ? Phrases.MatchLevel(level) : null;
        _demo.Board = slide?.Board ?? "";
        _name.Phrase = CombinedText.FromTable(slide?.Header).ToUpper();
        // Both nodes must be hidden before the steps run, because an earlier showing may have left
        // them active.
        _rule.Active = false;
        _claim.Active = false;
        AddStep(RuleDelay, () => ResultPanel.Appear(_rule, _ruleArrival));
        AddStep(ButtonDelay, () => ResultPanel.Appear(_claim, _buttonArrival, wiggles: true));
    }

    protected override void Begin()
    {
        _arrival.Play();
        _resultAvatars.React();
        _confetti.Play();
    }

    /// <summary>
    /// The faces sit at 530, half of the panel's height of 1060, which puts them on its upper edge.
    /// Change both numbers together.
    /// </summary>
    protected override IEnumerable<Stagenode> Build() =>
    [
        ResultPanel.BuildRays(),
        ResultPanel.Build(_arrival, 1060,
            result: new(Rect.Around(0, 459, 764, 490),
            [
                .. _resultAvatars.OnEdge(530, isVictory: true),
                new("Headline", Rect.Around(0, 346, ResultPanel.Width - 96, 132)) { new Label(Phrases.VictoryTitle, Typography.Bold(FontSize.Headline)) },
                new("Level", Rect.Around(0, 246, ResultPanel.Width - 96, 64)) { _level },
            ]),
            details: new(Rect.Around(0, -76, 748, 424), _rule),
            _claim),
        EffectMolds.PlaceConfetti(_confetti),
    ];
}
