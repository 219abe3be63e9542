using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Economy.Minigames;
using Varnolo.Economy.Rewards;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>A level is won: its stars land, its gems are counted, and the way leads on.</summary>
public sealed class VictoryPvE : ResultsView
{
    private const float StarsAfter = .3f, ButtonsAfter = .35f;

    private static readonly Dictionary<Rank, string> Headlines = new() { [Rank.Superb] = "SUPERB!", [Rank.Perfect] = "PERFECT!" };

    private readonly ClipPlayer _arrival = new(Motions.Popup), _buttonArrival = new(Motions.Pop);
    private readonly ParticleSystem _confetti = ResultPanel.Confetti;
    private readonly Label _headline = new("", Words.Bold(Words.Headline)) { Fit = TextFit.Shrink }, _level = new("", Words.Plain with { Color = Words.Soft });
    private readonly AnimatedRankDisplay _rankDisplay = StarRow.BuildAnimated();
    private readonly Stagenode _face = new("Winner", Rect.Around(0, 470, 260, 260)) { new Picture(PortraitArt.Portrait(Character.All[0], Palette.Player)) };
    private readonly ScoreBoard _score = new();
    private readonly GemLine _gems = new();
    private readonly Stagenode _buttonHolder;

    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private IBoardRulesUnlockConfigDataProvider _boardRules = null!;
    private ISwingMeterMiniGameDataConfigProvider _miniGame = null!;
    private SaveGameManager _saveGameManager = null!;
    private IBoardGameService _boardGameService = null!;
    private PendingRewards _pendingRewards = null!;
    private ChallengePrizeManager _prizes = null!;
    private GameEvent _gameEvent = null!;
    private string _claimKey = "";
    private bool _isLeaving;

    public VictoryPvE() => _buttonHolder = new("Buttons", ResultPanel.Main) { _buttonArrival, new MainButton("NEXT", OnNextButtonPressed).In(Rect.Around(0, 0, 580, 152)) };

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _boardRules);
        dependencyResolver.Inject(out _miniGame);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _boardGameService);
        dependencyResolver.Inject(out _pendingRewards);
        dependencyResolver.Inject(out _prizes);
        dependencyResolver.Inject(out _gameEvent);
    }

    public override bool ShouldShow(bool isWinner, GameType gameType)
    {
        if (!isWinner || gameType != GameType.Saga) return false;
        var next = _saveGameManager.NextLevel;
        return !_featuresConfigProvider.GetFeatureState("newFTUE") || !_boardRules.IsLevelABoardRuleLevel(next) || _boardRules.IsVictoryViewSpecified(next, BoardRuleVictoryView.Default);
    }

    public void OnNextButtonPressed()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        _pendingRewards.Settle(_claimKey);
        _gameEvent.ClaimTutorialUnlock();
    }

    protected override void Populate(ResultsData results)
    {
        var level = (PvEResultsData)results;
        _isLeaving = false;
        var gems = level.HasPreviouslyCompleted || level.Level < 1 ? 0 : _miniGame.Data.RvMiniGameConfig.DefaultGemValue;
        _claimKey = gems > 0 ? $"level_gems_{level.Level}" : "";
        if (gems > 0) _pendingRewards.Hold(_claimKey, new RewardItem(RewardItemType.Gem, WalletConst.GemID, gems, "common"));
        // What else the level gave is the player's already.
        var others = _prizes.GetClaimedPrizes(_gameEvent.LastOutcome?.MatchId).Where(static prize => prize.PrizeType == Prize.Type.Currency).Sum(static prize => prize.CurrencyAmount.IntValue);
        Show(level, gems + others, level.Level >= _featuresConfigProvider.GetFeatureNumber("rankingUnlock"), MatchScore.Of(_boardGameService.VarnoloCoreService?.LastGameMatchData));
    }

    /// <summary>The screen without its services, as the gallery shows it.</summary>
    internal void Show(PvEResultsData level, int gems, bool hasStars, MatchScore score)
    {
        _headline.Text = Headlines.GetValueOrDefault(level.Rank, "VICTORY!");
        _level.Text = level.Level > 0 ? $"Level {level.Level}" : "";
        _score.Show(score);
        (_rankDisplay.Node.Active, _face.Active, _buttonHolder.Active) = (hasStars, !hasStars, false);
        _rankDisplay.Clear();
        _gems.Clear();

        if (hasStars) AddStep(StarsAfter, () => ShowStars(level.Rank));
        AddStep(hasStars ? _rankDisplay.GetLandingTime(level.Rank) : StarsAfter, () => _gems.Show(gems));
        AddStep(ButtonsAfter, () =>
        {
            _buttonHolder.Active = true;
            _buttonArrival.Play();
        });
    }

    protected override void Begin()
    {
        _arrival.Play();
        _confetti.Play();
    }

    protected override void Hurry() => _rankDisplay.Finish();

    protected override IEnumerable<Stagenode> Build() =>
    [
        ResultPanel.BuildRays(),
        ResultPanel.Build(_arrival, ResultPanel.Height,
            _rankDisplay.In(Rect.Around(0, 490, ResultPanel.Width, 320)),
            _face,
            new("Headline", ResultPanel.Headline) { _headline },
            new("Level", ResultPanel.Level) { _level },
            _score.In(Rect.Around(0, -78, 680, 208)),
            _gems.In(Rect.Around(0, -272, 680, 120)),
            _buttonHolder),
        ResultPanel.BuildConfetti(_confetti),
    ];

    private void ShowStars(Rank rank)
    {
        _rankDisplay.DisplayRankAnimated(rank);
        if (IsHurried) _rankDisplay.Finish();
    }
}
