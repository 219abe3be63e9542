using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Ads;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The end of a match against somebody online: who has won, and how it stood.</summary>
public abstract partial class OnlineResults : ResultsView
{
    private readonly ClipPlayer _arrival = new(Motions.Popup), _buttonArrival = new();
    private readonly ParticleSystem _confetti = ResultPanel.Confetti;
    private readonly Label _story = new(Words.Plain) { Fit = TextFit.Shrink };
    private readonly ScoreBoard _score = new();
    private readonly Picture _winner = new();
    private readonly bool _isVictory;
    private readonly GameType _type;

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial InterstitialControl Interstitials { get; }
    [Injected] protected partial UIService UIService { get; }
    [Injected] protected partial IPvPService PvPService { get; }

    private protected OnlineResults(GameType type, bool isVictory)
    {
        (_type, _isVictory) = (type, isVictory);
        Buttons = new("Buttons", ResultPanel.Main) { _buttonArrival };
    }

    protected Stagenode Buttons { get; }

    /// <summary>Where the match began.</summary>
    private GameMenu Home => _type == GameType.PwF ? GameMenu.PwFHome : GameMenu.Pvp;

    public override bool ShouldShow(bool isWinner, GameType gameType) => gameType == _type && isWinner == _isVictory;

    public void OnTapContinue() => Leave(() => UIService.GoToMenu(Home));

    protected override Task RunAdvert() => _type == GameType.PwF ? Interstitials.PwFMatchEnded() : Interstitials.PvPMatchEnded();

    protected override void Populate(ResultsData results)
    {
        var opponent = PvPService.GetDuel().OpponentProfile?.Username ?? "";
        Show(MatchScore.Of(BoardGameService.VarnoloCoreService?.LastGameMatchData), _isVictory ? Faces.Of("You", Palette.Player, Mood.Delighted) : Faces.Of(opponent, Palette.Opponent, Mood.Delighted));
        AddOutcome();
        AddAdvertStep();
        AddStep(.4f, () => ResultPanel.Appear(Buttons, _buttonArrival, wiggles: _isVictory));
    }

    /// <summary>What the match has changed.</summary>
    protected virtual void AddOutcome() { }

    protected virtual IEnumerable<Stagenode> BuildOutcome() => [];

    private void Show(MatchScore score, Sprite winner)
    {
        (_winner.Sprite, _story.Says, Buttons.Active) = (winner, score.Story, false);
        _score.Show(score);
    }

    protected override void Begin()
    {
        _arrival.Play();
        if (_isVictory) _confetti.Play();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (_isVictory) yield return ResultPanel.BuildRays();
        yield return ResultPanel.Build(_arrival, ResultPanel.Height,
        [
            new("Winner", Rect.Around(0, 480, 260, 260)) { _winner },
            new("Headline", Rect.Around(0, 286, ResultPanel.Width - 96, 132)) { new Label(_isVictory ? Phrases.VictoryTitle : Phrases.DefeatTitle, Words.Bold(Words.Headline)) { Fit = TextFit.Shrink } },
            _score.In(Rect.Around(0, 100, 680, 208)),
            new("Story", Rect.Around(0, -50, 720, 64)) { _story },
            .. BuildOutcome(),
            Buttons,
        ]);
        if (_isVictory) yield return ResultPanel.BuildConfetti(_confetti);
    }
}

/// <summary>After a duel: trophies and coins count up, or a life drops out of the row, and the league's badge moves on.</summary>
public abstract partial class DuelResults : OnlineResults
{
    private const float LongestWait = 5;

    private readonly Counter _trophies = new(LeagueArt.Trophy), _coins = new(TreasureArt.Coin);
    private readonly Label _change = new(Words.Bold(Words.Title)), _next = new(Words.Caption) { Fit = TextFit.Shrink };
    private readonly Picture _badge = new();
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Noise _steppedUp = new(ResultSounds.LeagueUp);
    private ProgressBar _way = null!;
    private double _begun;

    [Injected] private partial DuelSettlement Settlement { get; }

    private protected DuelResults(bool isVictory) : base(GameType.PvP, isVictory) => Buttons.Add(new MainButton(Phrases.ButtonContinue, OnTapContinue).In(Rect.Around(0, 0, 580, 152)));

    protected override void AddOutcome()
    {
        _begun = Stage.Clock.Time;
        Prepare(PvPService.UserTrophyCount);
        AddStep(() => Settlement.LastOutcome != null || Stage.Clock.Time - _begun > LongestWait, () =>
        {
            if (Settlement.LastOutcome is { } outcome) Count(outcome);
        });
    }

    /// <summary>Shows how it was before.</summary>
    internal void Prepare(int trophies)
    {
        _trophies.Number = trophies;
        _coins.Number = 0;
        (_change.Says, _coins.Node.Active) = (null, false);
        ShowWay(trophies, atOnce: true);
    }

    internal void Count(DuelOutcome outcome)
    {
        _trophies.Number = outcome.Before;
        ShowWay(outcome.Before, atOnce: true);
        _trophies.CountTo(outcome.Total);
        _change.Says = outcome.Change >= 0 ? Phrases.DuelGain(outcome.Change) : Phrases.DuelLoss(-outcome.Change);
        _change.Color = outcome.Change >= 0 ? Coat.Go.Top : Coat.Opponent.Top;
        _coins.Node.Active = outcome.Coins > 0;
        _coins.CountTo(outcome.Coins);
        var (before, after) = (LeaguesConfig.GetLeagueFromTrophies(outcome.Before), LeaguesConfig.GetLeagueFromTrophies(outcome.Total));
        if (before == after) ShowWay(outcome.Total, atOnce: false);
        else
        {
            ShowWay(outcome.Total, atOnce: true);
            _bump.Play();
            if (after > before) _steppedUp.Play();
        }
    }

    protected override IEnumerable<Stagenode> BuildOutcome() =>
    [
        _trophies.In(Rect.Around(-190, -140, 317, 72)),
        new("Change", Rect.Around(70, -140, 180, 72)) { _change },
        _coins.In(Rect.Around(250, -140, 240, 72)),
        new("Badge", Rect.Around(-290, -262, 132, 132)) { _badge, _bump },
        (_way = new(0, 1)).In(Rect.Around(76, -244, 560, 72)),
        new("Next", Rect.Around(76, -302, 560, 44)) { _next },
    ];

    private void ShowWay(int trophies, bool atOnce)
    {
        var step = LeagueStanding.Of(trophies);
        (_badge.Sprite, _way.Goal, _way.Text) = (LeagueArt.Badge(step.Number), step.Goal, step.IsLast ? Phrases.LeagueTop : null);
        if (atOnce) _way.Value = step.Value;
        else _way.FillTo(step.Value);
        _next.Says = step.IsLast ? null : Phrases.LeagueNext(step.Goal - step.Value);
    }
}

public sealed class VictoryPvP() : DuelResults(isVictory: true);

public sealed class DefeatPvP() : DuelResults(isVictory: false);

/// <summary>After a match with a friend, who may want another one.</summary>
public abstract partial class FriendResults : OnlineResults
{
    [Injected] private partial IPwFService PwFService { get; }

    private protected FriendResults(bool isVictory) : base(GameType.PwF, isVictory)
    {
        Buttons.Add(new MainButton(Phrases.FriendsRematch, OnTapRematch).In(Rect.Around(0, 0, 580, 152)));
        Buttons.Add(new SideButton(Phrases.ButtonContinue, OnTapContinue).In(Rect.Around(0, -150, 400, 88)));
    }

    private void OnTapRematch()
    {
        UIService.GoToMenu(GameMenu.PwFJoinMatchmaking);
        PwFService.StartRematch();
    }
}

public sealed class VictoryPwF() : FriendResults(isVictory: true);

public sealed class DefeatPwF() : FriendResults(isVictory: false);
