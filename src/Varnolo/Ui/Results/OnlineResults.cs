/*
 * Builds and runs the screens that follow online matches. OnlineResults lays out the panel and, in
 * Populate, queues the steps that lead to the buttons appearing. Subclasses fill the section below
 * the score through DetailsHeight, BuildDetails and PrepareDetails, and add their own buttons in
 * their constructors. The duel screens hold back the trophy animation until the settlement has an
 * outcome, and keep checking in UpdateState if it comes late. The friend screens compare the
 * friend's rematch answer with the one last shown on each update and rearrange the buttons when it
 * changes.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Avatars;
using Varnolo.Boards.Effects;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The screen after an online match: the winner and the score.</summary>
internal abstract partial class OnlineResults : ResultsView
{
    /// <summary>
    /// DetailsHeight is added to the 600 to get the panel's height: 600 + 260 = 860 after a duel,
    /// 600 + 124 = 724 after a match with a friend.
    /// </summary>
    private const float ButtonsDelay = .4f, HeightWithoutDetails = 600;
    private readonly ClipPlayer _arrival = new(Motions.Popup), _buttonArrival = new();
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();
    private readonly Label _story = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly ScoreBoard _score = new();
    private readonly ResultAvatars _resultAvatars = new();
    private readonly bool _isVictory;
    private readonly GameType _type;

    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial InterstitialControl Interstitials { get; }
    [Injected] protected partial UIService UIService { get; }
    [Injected] protected partial IPvPService PvPService { get; }
    [Injected] protected partial DuelRankPrizeManager LeaguePrizes { get; }

    /// <summary>
    /// The button container is created here, before any subclass constructor body runs, because
    /// those bodies add their buttons to it.
    /// </summary>
    private protected OnlineResults(GameType type, bool isVictory)
    {
        _type = type;
        _isVictory = isVictory;
        Buttons = new("Buttons") { _buttonArrival };
    }

    protected Stagenode Buttons { get; }

    /// <summary>Why the match ended, in one line.</summary>
    protected CombinedText? Story { set => _story.Phrase = value; }

    // The section below the score: what the player has won or lost, such as trophies, or the friend's wish for a rematch.
    protected virtual float DetailsHeight => 0;

    /// <summary>The menu in which the match was started.</summary>
    private GameMenu Home => _type == GameType.PwF ? GameMenu.PwFHome : GameMenu.Pvp;

    /// <summary>
    /// Both the game type and the outcome must match, so victory and defeat need separate screens
    /// for the same type.
    /// </summary>
    public override bool ShouldShow(bool isWinner, GameType gameType) => gameType == _type && isWinner == _isVictory;

    protected string OpponentName => PvPService.GetDuel().OpponentProfile?.Username ?? "";

    /// <summary>
    /// Inside the callback, the menu is opened before the chests. The same callback serves duels
    /// and friend matches; only the menu differs.
    /// </summary>
    public virtual void OnTapContinue() => Leave(() =>
    {
        UIService.GoToMenu(Home);
        LeaguePrizes.OpenChests();
    });

    protected override Task RunAdvert() => _type == GameType.PwF ? Interstitials.ShowAfterFriendMatch() : Interstitials.ShowAfterDuel();

    /// <summary>
    /// The order of the calls matters: steps that a subclass adds in PrepareDetails are queued
    /// ahead of the advert and the buttons.
    /// </summary>
    protected override void Populate(ResultsData results)
    {
        Show(results.Score);
        PrepareDetails();
        AddAdvertStep();
        AddStep(ButtonsDelay, () => ResultPanel.Appear(Buttons, _buttonArrival, wiggles: _isVictory));
        AddPause();
    }

    protected virtual IEnumerable<Stagenode> BuildDetails() => [];

    /// <summary>Resets the section below the score, and adds the steps of its animation.</summary>
    protected virtual void PrepareDetails() { }

    private void Show(FinalScore score)
    {
        _resultAvatars.Show(_isVictory, PvPService.GetDuel().OpponentProfile, AvatarService);
        Story = score.Story;
        // Hidden until the last animated step calls ResultPanel.Appear, which activates the node
        // again.
        Buttons.Active = false;
        _score.Show(score);
    }

    protected override void Begin()
    {
        _arrival.Play();
        _resultAvatars.React();
        if (_isVictory) _confetti.Play();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (_isVictory) yield return ResultPanel.BuildRays();
        var height = HeightWithoutDetails + DetailsHeight;
        // Positions count from the panel's centre, so half the height is its upper edge. With a
        // height of 860, top is 430 and the buttons sit at -440, just below the lower edge.
        var top = height / 2;
        Buttons.Size = new(ResultPanel.Main.Width, ResultPanel.Main.Height);
        Buttons.Position = new(0, -top - 10);
        // The details area starts at top - 226 and grows downwards with DetailsHeight. After a
        // duel it is 540 high and centred at 430 - 226 - 270 = -66, so it reaches from 204 to
        // -336.
        yield return ResultPanel.Build(_arrival, height,
            result: new(Rect.Around(0, top - 18, 764, 384),
            [
                .. _resultAvatars.OnEdge(top, _isVictory),
                new("Headline", Rect.Around(0, top - 144, ResultPanel.Width - 96, 132))
                {
                    new Label(_isVictory ? Phrases.VictoryTitle : Phrases.DefeatTitle, Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
                },
            ]),
            details: new(Rect.Around(0, top - 226 - (DetailsHeight + 280) / 2, 800, DetailsHeight + 280),
            [
                _score.In(Rect.Around(0, top - 330, 680, 208)),
                new("Story", Rect.Around(0, top - 480, 720, 64)) { _story },
                .. BuildDetails(),
            ]),
            Buttons);
        if (_isVictory) yield return EffectMolds.PlaceConfetti(_confetti);
    }
}

/// <summary>The screen after a duel: trophies count up, and the league's badge advances.</summary>
internal abstract partial class DuelResults : OnlineResults
{
    /// <summary>
    /// After this time the step runs even without an outcome, so a slow cloud can't hold back the
    /// buttons for good.
    /// </summary>
    private const float MaxWaitSeconds = 5;

    private readonly RankChangeDisplay _change = new();
    private double _waitStartTime;
    /// <summary>
    /// True only after the step has run without finding an outcome. From then on, UpdateState looks
    /// for it.
    /// </summary>
    private bool _isWaiting;

    [Injected] private partial DuelSettlement Settlement { get; }

    private protected DuelResults(bool isVictory) : base(GameType.PvP, isVictory) =>
        Buttons.Add(new MainButton(Phrases.ButtonContinue, OnTapContinue).In(Rect.Around(0, 0, 580, 152)));

    protected override void PrepareDetails()
    {
        _waitStartTime = Stage.Clock.Time;
        // Cleared so that UpdateState can't show the change before the queued step has had its
        // turn.
        _isWaiting = false;
        _change.Display(PvPService.UserTrophyCount);
        // Wait for the cloud's result, because the cloud counts the trophies.
        AddStep(() => Settlement.LastOutcome != null || Stage.Clock.Time - _waitStartTime > MaxWaitSeconds, () =>
        {
            // The step also runs on a timeout, so an outcome may still be missing here. The
            // waiting text then stays until UpdateState finds one.
            _isWaiting = !TryShowChange();
            if (_isWaiting) _change.Wait();
        });
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (_isWaiting) _isWaiting = !TryShowChange();
    }

    protected override float DetailsHeight => 260;

    protected override IEnumerable<Stagenode> BuildDetails() => [_change.In(Rect.Around(0, -220, 800, 240))];

    /// <summary>
    /// Returns false and leaves the display untouched while there is no outcome. Callers store the
    /// negated result in _isWaiting, so the change is animated once and not on every update.
    /// </summary>
    private bool TryShowChange()
    {
        if (Settlement.LastOutcome is not { } outcome) return false;
        // Adds up the prizes claimed for this match: 10 and 20 give 30. Without prizes the sum is
        // 0, which keeps the prize badge hidden.
        var gems = LeaguePrizes.GetClaimedPrizes(outcome.MatchId).Sum(static prize => prize.CurrencyAmount.IntValue);
        // Counting starts from the outcome's own earlier total, not from the count shown while
        // waiting. A total of 100 and a change of -8 count down to 92.
        _change.ChangeRank(outcome.PreviousTotal, outcome.Change, outcome.Coins, gems);
        return true;
    }
}

internal sealed class VictoryPvP() : DuelResults(isVictory: true);

/// <summary>The screen after a lost duel. It also shows the lost life, unless the player has infinite lives.</summary>
internal sealed partial class DefeatPvP() : DuelResults(isVictory: false)
{
    private readonly Picture _heart = new();
    private readonly Label _lost = new(Typography.Bold(FontSize.Title)) { Color = ColorScheme.Opponent.Top };

    [Injected] private partial Lives Lives { get; }

    protected override void PrepareDetails()
    {
        // Read once, so that the icon and the text agree. With infinite lives the text is null,
        // and only the endless heart is shown.
        var isInfinite = Lives.IsInfinite;
        _heart.Sprite = isInfinite ? TreasureArt.EndlessHeart : TreasureArt.Heart;
        _lost.Phrase = isInfinite ? null : Phrases.DuelLoss(1);
        base.PrepareDetails();
    }

    /// <summary>
    /// The heart's height of -140 matches the trophy counter's line: the rank display is centred at
    /// -220 and places its counter 80 above that.
    /// </summary>
    protected override IEnumerable<Stagenode> BuildDetails() =>
    [
        .. base.BuildDetails(),
        new("Heart", Rect.Around(200, -140, 88, 88)) { _heart },
        new("Lost", Rect.Around(296, -140, 100, 72)) { _lost },
    ];
}

/// <summary>The screen after a match with a friend, where both can ask for a rematch.</summary>
internal abstract partial class FriendResults : OnlineResults
{
    private readonly RematchRequestDisplay _request = new();
    private readonly RematchButtonDisplay _rematch;
    private readonly Stagenode _continue;
    /// <summary>
    /// The answer the buttons currently reflect. ShowAnswer sets it, and UpdateState compares
    /// against it.
    /// </summary>
    private RematchAnswer _shownAnswer;

    /// <summary>The line below the score if it says that the friend has left the match, otherwise null.</summary>
    private CombinedText? _leavingStory;

    [Injected] private partial IPwFService PwFService { get; }
    [Injected] private partial Rematches Rematches { get; }
    [Injected] private partial GameModeManager? GameModeManager { get; }

    private protected FriendResults(bool isVictory) : base(GameType.PwF, isVictory)
    {
        // The game is looked up whenever the button checks the rematch limit. If there is no
        // manager or no previous game, the limit counts as not reached.
        _rematch = new(() => GameModeManager?.PreviousGameMode, OnTapRematch);
        Buttons.Add(_rematch.In(Rect.Around(0, 0, 580, 152)));
        _continue = new SideButton(Phrases.ButtonContinue, OnTapContinue).In(Rect.Around(0, -150, 400, 88));
        Buttons.Add(_continue);
    }

    protected override float DetailsHeight => 124;

    public override void OnTapContinue()
    {
        // The refusal is given at the tap itself, before the base method starts leaving the
        // screen.
        Rematches.Answer(isWanted: false);
        base.OnTapContinue();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        var answer = Rematches.FriendsAnswer;
        _request.Show(OpponentName, answer);
        // Showing the same answer again would reset the button's icon and wipe the clock that
        // appears after the player has asked for a rematch.
        if (_shownAnswer == answer) return;
        ShowAnswer(answer);
        // Don't say twice that the friend has left. They can still come back if only their connection was lost.
        if (_leavingStory != null) Story = answer == RematchAnswer.HasLeft ? null : _leavingStory;
    }

    protected override void Populate(ResultsData results)
    {
        // Null when the opponent stayed to the end, in which case later answers leave the story
        // line alone.
        _leavingStory = results.Score.HasOpponentLeft ? results.Score.Story : null;
        base.Populate(results);
    }

    protected override void PrepareDetails()
    {
        Rematches.Open();
        // Undoes what an earlier match may have left behind: a hidden rematch button and a raised
        // continue button.
        ShowAnswer(RematchAnswer.None);
    }

    protected override IEnumerable<Stagenode> BuildDetails() => [_request.In(Rect.Around(0, -222, 760, 96))];

    /// <summary>Updates the buttons. If the friend has left, only the continue button remains.</summary>
    public void ShowAnswer(RematchAnswer friendsAnswer)
    {
        _shownAnswer = friendsAnswer;
        _rematch.Show(friendsAnswer);
        // The rematch button hides itself when the friend has left, so the continue button moves
        // up from -150 into its place.
        _continue.Position = new(0, friendsAnswer == RematchAnswer.HasLeft ? 0 : -150);
    }

    /// <summary>
    /// Called by the rematch button only while rematches remain, after it has switched its icon to
    /// the clock. The menu is opened before the rematch starts.
    /// </summary>
    private void OnTapRematch()
    {
        UIService.GoToMenu(GameMenu.PwFJoinMatchmaking);
        PwFService.StartRematch();
    }
}

internal sealed class VictoryPwF() : FriendResults(isVictory: true);

internal sealed class DefeatPwF() : FriendResults(isVictory: false);
