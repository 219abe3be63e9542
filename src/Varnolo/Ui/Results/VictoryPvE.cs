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

    private readonly ClipPlayer _arrival = new(Motions.Popup), _buttonArrival = new(), _meterArrival = new();
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();
    private readonly Label _headline = new(Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
        _level = new(Typography.Plain with { Color = Typography.Soft });
    private readonly AnimatedRankDisplay _rankDisplay = StarRow.BuildAnimated();

    // The players' faces can be in three places: on the panel's edge, in the full score, or in the short score.
    private readonly ResultAvatars _facesOnEdge = new(), _facesInScore = new(), _facesInShortScore = new();

    /// <summary>The faces that are visible when the screen appears.</summary>
    private ResultAvatars _initialFaces;

    private readonly ScoreBoard _score;
    private readonly ScoreLine _scoreLine;
    private readonly GemCounter _gems = new();

    // While the meter is swinging, the player stops it and watches an advert to multiply the gems, or claims them as they are.
    private readonly MainButton _meterButton;
    private readonly SideButton _claimButton;

    // Without the meter, they go to the next level, or double the gems first by watching an advert. After the meter, they can only go on.
    private readonly MainButton _nextButton;
    private readonly SideButton _doubleButton;

    private readonly Group _claimGroup = new();
    private readonly Stagenode _buttonHolder, _meterHolder;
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

    /// <summary>The gems from prizes. They have already been paid, but are part of the displayed total.</summary>
    private int _prizeGems;

    /// <summary>By how much <see cref="_doubleButton"/> multiplies the gems, usually 2. With 1, the button isn't shown.</summary>
    private int _doubleFactor;

    /// <summary>Returns whether an advert can multiply the gems. Always true if the screen is shown without services.</summary>
    private Func<bool> _hasAdvert = static () => true;

    public VictoryPvE()
    {
        _initialFaces = _facesOnEdge;
        _score = new() { ResultAvatars = _facesInScore };
        _scoreLine = new(_facesInShortScore);

        _meterButton = new(CombinedText.Empty, OnTapStopPointer) { Icon = MenuIcons.Film };
        _claimButton = new(CombinedText.Empty, OnNextButtonPressed);

        _nextButton = new(Phrases.ButtonNext, OnNextButtonPressed);
        _doubleButton = new(CombinedText.Empty, OnRewardAdButtonPressed) { Icon = MenuIcons.Film };

        // Only one of the two pairs of buttons is visible at a time, so they share their places.
        var mainPlace = Rect.Around(0, 0, ResultPanel.Main.Width, ResultPanel.Main.Height);
        var sidePlace = Rect.Around(0, -160, 360, 88);
        _buttonHolder = new("Buttons", ResultPanel.Main)
        {
            _buttonArrival,
            _meterButton.In(mainPlace), _claimButton.In(sidePlace),
            _nextButton.In(mainPlace), _doubleButton.In(sidePlace),
        };
        _claimButton.Node.Add(_claimGroup);
        _meterHolder = new("Meter", Rect.Around(0, -166, 640, 360)) { _meterArrival };
    }

    public override void Init()
    {
        var steps = TutorialSteps.UiReferenceStore;
        foreach (var step in (ReadOnlySpan<OnboardStep>)[steps.VictoryStep, steps.AvatarStep, steps.StarChestAwait]) step.HighlightTarget = _nextButton.Node;
    }

    public override bool ShouldShow(bool isWinner, GameType gameType)
    {
        if (!isWinner || gameType != GameType.Saga) return false;
        // Before a level with a new rule, VictoryTutorial may be shown instead.
        var next = PlayerState.NextLevel;
        var nextLesson = Features.GetFeatureState("newFTUE") ? BoardRules.FindLesson(next) : null;
        return nextLesson == null || nextLesson.UnlockCriteria?.VictoryView == BoardRuleVictoryView.Default;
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
        PayAfterAdvert(gems).LogFailure("[VictoryPvE] Could not multiply the gems");
    }

    /// <summary>Multiplies the gems after an advert, for players who don't have the meter yet.</summary>
    public void OnRewardAdButtonPressed()
    {
        if (!LevelGems.IsShowingAdvert) PayAfterAdvert(LevelGems.Amount * _doubleFactor).LogFailure("[VictoryPvE] Could not multiply the gems");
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
        var canDouble = !hasMeter && LevelGems.CanMultiply;
        _doubleFactor = canDouble ? data.RvMiniGameConfig.DefaultGemMultiplier : 1;
        _prizeGems = Prizes.GetClaimedPrizes(GameEvent.LastOutcome?.MatchId)
            .Where(static prize => prize.PrizeType == Prize.Type.Currency)
            .Sum(static prize => prize.CurrencyAmount.IntValue);
        _hasAdvert = () => LevelGems.CanMultiply;
        if (hasMeter) SwingMeterService.LogGameStartTime();
        ShowStreak();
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
        ShowFaces(opponent, hasStars, hasMeter);
        var areFacesInScore = _initialFaces != _facesOnEdge;
        _score.Show(score, hasFaces: areFacesInScore);
        _scoreLine.Show(score);
        _rankDisplay.Node.Active = hasStars;
        _buttonHolder.Active = false;
        _meterHolder.Active = false;
        ShowScore(isShort: hasMeter);
        _rankDisplay.Clear();
        _gems.Clear();
        if (meter != null) PrepareMeter(meter);

        if (hasStars) AddStep(StarsDelay, () => ShowStars(level.Rank));
        AddStep(0, _streak.Play);
        AddAdvertStep();
        AddStep(hasStars ? _rankDisplay.GetLandingTime(level.Rank) : StarsDelay, () =>
        {
            if (hasMeter) ShowMeter(gems);
            else _gems.Show(gems + _prizeGems);
        });
        AddStep(ButtonsDelay, () =>
        {
            if (hasMeter) ShowMeterButtons(gems);
            else ShowNextButtons(extraGems: gems * (_doubleFactor - 1));
        });
    }

    /// <summary>Shows the faces where there is room for them.</summary>
    private void ShowFaces(Profile? opponent, bool hasStars, bool hasMeter)
    {
        if (hasMeter)
        {
            _initialFaces = _facesInShortScore;
            // After the meter has paid the gems, the full score replaces the short one.
            _facesInScore.Show(isVictory: true, opponent, AvatarService);
        }
        else if (hasStars)
        {
            // The stars take up the room on the panel's edge.
            _initialFaces = _facesInScore;
        }
        else _initialFaces = _facesOnEdge;
        _initialFaces.Show(isVictory: true, opponent, AvatarService);
        if (_initialFaces != _facesOnEdge) _facesOnEdge.IsShown = false;
    }

    protected override void Begin()
    {
        _initialFaces.React();
        _arrival.Play();
        _confetti.Play();
    }

    protected override void Hurry() => _rankDisplay.Finish();

    protected override IEnumerable<Stagenode> Build() =>
    [
        ResultPanel.BuildRays(),
        ResultPanel.Build(_arrival, ResultPanel.Height,
        [
            _rankDisplay.In(Rect.Around(0, 490, ResultPanel.Width, 320)),
            .. _facesOnEdge.OnEdge(ResultPanel.Height / 2, isVictory: true),
            new("Headline", ResultPanel.Headline) { _headline },
            new("Level", ResultPanel.Level) { _level },
            _scoreLine.In(Rect.Around(0, 88, 480, 84)),
            _score.In(Rect.Around(0, -78, 680, 208)),
            _gems.In(Rect.Around(0, -272, 680, 120)),
            _meterHolder,
            _buttonHolder,
        ]),
        _streak.In(StreakDisplay.Place),
        ResultPanel.BuildConfetti(_confetti),
    ];

    /// <summary>Shows how this win changes the streak. Uses the state from before the win, because the event may have ended since.</summary>
    private void ShowStreak()
    {
        var previousStreak = Streaks.CanShowOnVictoryScreen() ? Streaks.StreakStateBeforeResult : null;
        // Show each change only once.
        Streaks.StreakStateBeforeResult = null;
        if (previousStreak == null) _streak.Hide();
        else _streak.Prepare(previousStreak.StreakGoal, previousStreak.CurrentStreak, previousStreak.StreakAfterWin);
    }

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
        _meter.Changed = () => ShowGain(_meter.Gems, _meter.MultipliedValue - _meter.Gems);
        _meterHolder.Active = true;
        _meterHolder.Add(_meter.In(Rect.Around(default, _meter.PreferredSize)));
        _meterHolder.Active = false;
    }

    /// <summary>Shows the level and the full score or, if there is only room for one line, a short score.</summary>
    private void ShowScore(bool isShort)
    {
        _scoreLine.Node.Active = isShort;
        _score.Node.Active = !isShort;
        _level.Node.Active = !isShort;
    }

    private void ShowMeter(int gems)
    {
        ResultPanel.Appear(_meterHolder, _meterArrival);
        _meter!.EnterState(gems);
    }

    private void ShowMeterButtons(int gems)
    {
        _claimButton.Text = Phrases.VictoryTake(gems + _prizeGems);
        ShowButtons(_meterButton, _claimButton);
    }

    /// <param name="extraGems">What the player gets for watching an advert first. 0 if they can't.</param>
    private void ShowNextButtons(int extraGems)
    {
        _doubleButton.Text = Phrases.VictoryMore(extraGems);
        ShowButtons(_nextButton, extraGems > 0 ? _doubleButton : null);
    }

    private void ShowButtons(MainButton main, SideButton? side)
    {
        foreach (var button in (TextButton[])[_meterButton, _claimButton, _nextButton, _doubleButton])
            button.Node.Active = button == main || button == side;
        ResultPanel.Appear(_buttonHolder, _buttonArrival, wiggles: main == _nextButton);
    }

    /// <summary>Shows the total that an advert would bring, or the plain total if an advert adds nothing.</summary>
    private void ShowGain(int gems, int gain)
    {
        var isWorthAdvert = gain > 0 && _hasAdvert();
        _meterButton.Text = Phrases.VictoryTake(gems + _prizeGems + (isWorthAdvert ? gain : 0));
        _meterButton.Icon = isWorthAdvert ? MenuIcons.Film : null;
        // Without an advert, both buttons show the same total. Hide the claim button, but let it accept the tap of a player who was about to press it.
        _claimGroup.Alpha = isWorthAdvert ? 1 : 0;
    }

    /// <summary>Pays these gems if the player watches an advert to the end, otherwise the base amount. Then shows the total.</summary>
    private async Task PayAfterAdvert(int gems)
    {
        _buttonHolder.Active = false;
        var paid = await LevelGems.Multiply(gems);
        if (IsDestroyed || !Node.Active) return;
        ShowScore(isShort: false);
        _meterHolder.Active = false;
        _gems.Show(paid + _prizeGems);
        ShowNextButtons(extraGems: 0);
    }

    private void Report(int gems)
    {
        var timeAtMeter = SwingMeterService.LogGameEndTime();
        Tracking.Track(() => new RVMiniGameMultiplierClaimedEvent(new($"{gems}", $"{timeAtMeter.Seconds}")));
    }
}
