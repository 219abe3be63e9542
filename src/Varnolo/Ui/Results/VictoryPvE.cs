using Stagix;
using Varnolo.Art;
using Varnolo.Avatars;
using Varnolo.Boards.Effects;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Economy.Minigames;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The screen after a won level: the stars land, the gems are counted or multiplied, and the player can continue.</summary>
internal sealed partial class VictoryPvE : ResultsView
{
    private const float StarsDelay = .3f, ButtonsDelay = .35f;

    private static readonly Dictionary<Rank, CombinedText> Headlines = new() { [Rank.Superb] = Phrases.VictorySuperb, [Rank.Perfect] = Phrases.VictoryPerfect };

    private readonly ClipPlayer _arrival = new(Motions.Popup), _meterArrival = new();
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();
    private readonly Label _headline = new(Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
        _level = new(Typography.Plain with { Color = Typography.Soft });
    private readonly AnimatedRankDisplay _rankDisplay = StarRow.BuildAnimated();
    private readonly VictoryFaces _faces = new();
    private readonly ScoreBoard _score;
    private readonly ScoreLine _scoreLine;
    private readonly GemCounter _gems = new();
    private readonly IconLabel _prizeLabel = new() { Icon = { Sprite = GemArt.Gem }, Label = { Style = Typography.Bold(FontSize.Line) } };
    private readonly VictoryButtons _buttons;
    private readonly Stagenode _prizeNode, _meterHolder;
    private readonly StreakDisplay _streak = new();
    private SwingMeterGame? _meter;

    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial SwingMeterService SwingMeterService { get; }
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial LevelGems LevelGems { get; }
    [Injected] private partial ChallengePrizeManager Prizes { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IUiReferenceStoreService TutorialSteps { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }

    /// <summary>
    /// The gems from prizes. They have already been paid. The meter doesn't multiply them, so they are shown apart from it: below the player's face or, in wide
    /// windows, beside the score.
    /// </summary>
    private int _prizeGems;

    /// <summary>By how much an advert multiplies the gems without the meter, usually 2. With 1, no advert is offered.</summary>
    private int _advertFactor;

    /// <summary>Returns whether an advert can multiply the gems. Always true if the screen is shown without services.</summary>
    private Func<bool> _hasAdvert = static () => true;

    public VictoryPvE()
    {
        _score = new() { ResultAvatars = _faces.InScore };
        _scoreLine = new(_faces.InShortScore);
        _buttons = new(stopMeter: OnTapStopPointer, goOn: OnNextButtonPressed, getMore: OnRewardAdButtonPressed);
        _prizeNode = new("Prizes", Rect.Around(-318, 0, 190, 64)) { new ResizesInWideWindows(static _ => Rect.Around(271, 88, 190, 64)), _prizeLabel };
        _meterHolder = new("Meter", Rect.Around(0, -166, 640, 360)) { _meterArrival };
    }

    public override void Init()
    {
        var steps = TutorialSteps.UiReferenceStore;
        foreach (var step in (ReadOnlySpan<OnboardStep>)[steps.VictoryStep, steps.AvatarStep, steps.StarChestAwait]) step.HighlightTarget = _buttons.NextButton;
    }

    public override bool ShouldShow(bool isWinner, GameType gameType)
    {
        if (!isWinner || gameType != GameType.Saga) return false;
        // Before a level with a new rule, VictoryTutorial may be shown instead.
        var next = PlayerState.NextLevel;
        var nextTopic = Features.GetFeatureState("newFTUE") ? BoardRules.FindTopic(next) : null;
        return nextTopic == null || nextTopic.UnlockCriteria?.VictoryView == BoardRuleVictoryView.Default;
    }

    /// <summary>Pays the base amount of gems and continues.</summary>
    public void OnNextButtonPressed()
    {
        if (LevelGems.IsShowingAdvert) return;
        if (_meter is { IsSwinging: true } meter)
        {
            Report(LevelGems.Amount);
            meter.Stop();
        }
        LevelGems.Take();
        Leave(GameEvent.ContinueAfterWin);
    }

    /// <summary>Stops the needle and shows an advert. Players who watch it to the end get the multiplied gems, others the base amount.</summary>
    public void OnTapStopPointer()
    {
        if (_meter is not { IsSwinging: true } meter) return;
        meter.Stop();
        var gems = _hasAdvert() ? meter.MultipliedValue : LevelGems.Amount;
        Report(gems);
        Pay(gems);
    }

    /// <summary>Multiplies the gems after an advert, for players who don't have the meter yet.</summary>
    public void OnRewardAdButtonPressed()
    {
        if (!LevelGems.IsShowingAdvert) Pay(LevelGems.Amount * _advertFactor);
    }

    public override void ExitState()
    {
        _meter?.Stop();
        base.ExitState();
    }

    protected override void Populate(ResultsData results)
    {
        var level = (PvEResultsData)results;
        LevelGems.Offer(level.Level, level.HasPreviouslyCompleted);
        var isMeterConfigured = SwingMeterService.TryGetMiniGameData(out var data);
        var hasMeter = isMeterConfigured
            && LevelGems.Amount > 0
            && level.Level > data.RvMiniGameConfig.UnlockLevel
            && Features.GetFeatureState("RVMiniGame");
        // The data contains this multiplier even if no meter is configured.
        var offersAdvert = !hasMeter && LevelGems.CanMultiply;
        _advertFactor = offersAdvert ? data.RvMiniGameConfig.DefaultGemMultiplier : 1;
        _prizeGems = Prizes.GetClaimedPrizes(GameEvent.LastOutcome?.MatchId)
            .Where(static prize => prize.PrizeType == Prize.Type.Currency)
            .Sum(static prize => prize.CurrencyAmount.IntValue);
        _hasAdvert = () => LevelGems.CanMultiply;
        if (hasMeter) SwingMeterService.LogGameStartTime();
        _streak.Prepare(Streaks, isVictory: true);
        Show(
            level,
            GameEvent.CurrentOpponent,
            gems: LevelGems.Amount,
            hasStars: level.Level >= Features.GetFeatureNumber("rankingUnlock"),
            results.Score,
            meter: hasMeter ? data : null);
    }

    /// <summary>Shows the screen without services. The gallery calls it directly.</summary>
    /// <param name="meter">The data of the meter, or null if the gems are simply paid.</param>
    internal void Show(PvEResultsData level, Profile? opponent, int gems, bool hasStars, FinalScore score, MiniGameData? meter = null)
    {
        var hasMeter = meter != null;
        _headline.Phrase = Headlines.GetValueOrDefault(level.Rank, Phrases.VictoryTitle);
        _level.Phrase = level.Level > 0 ? Phrases.MatchLevel(level.Level) : null;
        _faces.Show(opponent, AvatarService, hasStars, hasMeter);
        _score.Show(score, hasFaces: !_faces.AreAtTop);
        _scoreLine.Show(score);
        _rankDisplay.Node.Active = hasStars;
        _buttons.Node.Active = false;
        _meterHolder.Active = false;
        _prizeLabel.Label.Phrase = Phrases.NumberPlus(_prizeGems);
        ShowScore(isShort: hasMeter);
        _rankDisplay.Clear();
        _gems.Clear();
        if (meter != null) PrepareMeter(meter);

        if (hasStars) AddStep(StarsDelay, () => ShowStars(level.Rank));
        AddStep(0, _streak.Play);
        AddAdvertStep();
        var gemsDelay = hasStars ? _rankDisplay.GetLandingTime(level.Rank) : StarsDelay;
        if (hasMeter)
        {
            AddStep(gemsDelay, () => ShowMeter(gems));
            AddStep(ButtonsDelay, () => _buttons.ShowForMeter(gems));
        }
        else
        {
            AddStep(gemsDelay, () => _gems.Show(gems + _prizeGems));
            AddStep(ButtonsDelay, () => _buttons.ShowNext(extraGems: gems * (_advertFactor - 1)));
        }
    }

    protected override void Begin()
    {
        _faces.React();
        _arrival.Play();
        _confetti.Play();
    }

    protected override void Hurry() => _rankDisplay.Finish();

    protected override IEnumerable<Stagenode> Build() =>
    [
        ResultPanel.BuildRays(),
        ResultPanel.Build(_arrival, ResultPanel.Height,
            result: new(Rect.Around(0, 280, 764, 440),
            [
                _rankDisplay.In(Rect.Around(0, 490, ResultPanel.Width, 320)),
                .. _faces.AtTop.OnEdge(ResultPanel.Height / 2, isVictory: true),
                new("Headline", ResultPanel.Headline) { _headline },
                new("Level", ResultPanel.Level) { _level },
                new("Score", Rect.Around(0, 88, 480, 84))
                {
                    // Makes room for the prize.
                    new ResizesInWideWindows(_ => Rect.Around(_prizeGems > 0 ? -104 : 0, 88, 480, 84)), _scoreLine.In(Rect.Around(0, 0, 480, 84)),
                },
                _prizeNode,
            ]),
            details: new(Rect.Around(0, -160, 680, 372),
            [
                _score.In(Rect.Around(0, -78, 680, 208)),
                _gems.In(Rect.Around(0, -272, 680, 120)),
                _meterHolder,
            ]),
            _buttons.Node,
            _streak),
        EffectMolds.PlaceConfetti(_confetti),
    ];

    private void ShowStars(Rank rank)
    {
        _rankDisplay.DisplayRankAnimated(rank);
        if (IsHurried) _rankDisplay.Finish();
    }

    /// <summary>Adds the meter while it is still hidden, so that it is painted along with the rest of the screen.</summary>
    private void PrepareMeter(MiniGameData data)
    {
        if (_meter != null) return;
        _meter = new(data);
        _meter.Changed = () => ShowGain(_meter);
        _meterHolder.Active = true;
        _meterHolder.Add(_meter.In(Rect.Around(default, _meter.PreferredSize)));
        _meterHolder.Active = false;
    }

    /// <summary>Shows the level and the full score or, if there is only room for one line, a short score.</summary>
    private void ShowScore(bool isShort)
    {
        _scoreLine.Node.Active = isShort;
        _prizeNode.Active = isShort && _prizeGems > 0;
        _score.Node.Active = !isShort;
        _level.Node.Active = !isShort;
    }

    private void ShowMeter(int gems)
    {
        ResultPanel.Appear(_meterHolder, _meterArrival);
        _meter!.EnterState(gems);
    }

    /// <summary>Shows what the player would get for stopping the meter now.</summary>
    private void ShowGain(SwingMeterGame meter)
    {
        var hasAdvert = _hasAdvert();
        _buttons.UpdateForMeter(hasAdvert ? meter.MultipliedValue : meter.Gems, hasAdvert);
    }

    /// <summary>Pays these gems if the player watches an advert to the end, otherwise the base amount. Then shows the total.</summary>
    private void Pay(int gems)
    {
        ShowAdvertAndPay().LogFailure("[VictoryPvE] Could not multiply the gems");

        async Task ShowAdvertAndPay()
        {
            _buttons.Node.Active = false;
            var paid = await LevelGems.Multiply(gems);
            if (IsDestroyed || !Node.Active) return;
            ShowScore(isShort: false);
            _meterHolder.Active = false;
            _gems.Show(paid + _prizeGems);
            _buttons.ShowNext(extraGems: 0);
        }
    }

    private void Report(int gems)
    {
        var timeAtMeter = SwingMeterService.LogGameEndTime();
        Tracking.Track(() => new RVMiniGameMultiplierClaimedEvent(new($"{gems}", $"{timeAtMeter.Seconds}")));
    }
}
