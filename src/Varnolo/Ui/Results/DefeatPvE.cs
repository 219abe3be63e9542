/*
 * Presents a lost saga level with its score, story, lives and streak, and with buttons for a
 * rematch or the map. Populate gathers the data from the services and hands it to Show, which
 * resets the nodes and queues the animations as steps: first the lost life, then the streak, an
 * advert and the buttons. The constructor creates the nodes that Show later moves or hides, and
 * Build places them in the panel. While the screen exists, added lives refresh the lives line.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The screen after a lost level. It shows why the player lost and what it cost them, and offers another try.</summary>
internal sealed partial class DefeatPvE : ResultsView
{
    private const float LivesDelay = .45f, ButtonsDelay = .5f;

    /// <summary>
    /// The button clip player gets no clip here. It is handed to ResultPanel.Appear together with
    /// the buttons.
    /// </summary>
    private readonly ClipPlayer _arrival = new(Motions.Popup), _buttonArrival = new();
    private readonly Label _level = new(Typography.Plain with { Color = Typography.Soft }), _story = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly ScoreBoard _score = new();
    private readonly LivesLine _lives = new();
    private readonly Noise _lifeLost = new(ResultSounds.LifeLost);
    private readonly ResultAvatars _resultAvatars = new();
    private readonly Stagenode _scoreNode, _storyNode, _buttonHolder, _homeButton;
    private readonly StreakDisplay _streak = new();

    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial OutOfLivesService OutOfLivesService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial UIService UIService { get; }

    public DefeatPvE()
    {
        // The heights 30 here and -128 below are those of the layout with lives. Show sets both
        // again for each result, so a change has to be made there, too.
        _scoreNode = _score.In(Rect.Around(0, 30, 680, 208));
        _storyNode = new("Story", Rect.Around(0, -128, 720, 64)) { _story };
        _homeButton = new SideButton(Phrases.PlaceMap, OnHomeButtonPressed) { Icon = MenuIcons.Map }.In(Rect.Around(0, -160, 320, 88));
        _buttonHolder = new("Buttons", ResultPanel.Main)
        {
            _buttonArrival,
            new MainButton(Phrases.ButtonTryAgain, OnReplayButtonPressed).In(Rect.Around(0, 0, 580, 152)),
            _homeButton,
        };
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        OutOfLivesService.OnAddLives += RefreshLives;
        // Removes the same handler that was added above. Otherwise the service would keep a
        // reference to this view and go on calling it.
        Own(new Subscription(() => OutOfLivesService.OnAddLives -= RefreshLives));
    }

    public override bool ShouldShow(bool isWinner, GameType gameType) => gameType == GameType.Saga && !isWinner;

    public void OnReplayButtonPressed() => Leave(GameEvent.SagaRematch);

    public void OnHomeButtonPressed() => Leave(() => UIService.GoToMenu(GameMenu.Saga));

    protected override void Populate(ResultsData results)
    {
        // The cast throws for other kinds of results. It relies on ShouldShow, which accepts only
        // lost saga games.
        var level = (PvEResultsData)results;
        // The limit itself still counts as safe: if MaxSafeLevel were 5, level 5 would pass null
        // for the lives and level 6 a snapshot.
        var neverCostsLife = level.Level <= SagaLivesConfig.MaxSafeLevel;
        // The streak has to be prepared before Show, which queues its Play step.
        _streak.Prepare(Streaks, isVictory: false);
        // Without a last outcome, hasCostLife is false, so the screen doesn't play the loss of a
        // life.
        Show(
            level,
            results.Score,
            lives: neverCostsLife ? null : Lives.GetSnapshot(),
            maxLives: SagaLivesConfig.MaxSagaLives,
            hasMap: UIService.IsSagaMapUnlocked,
            opponent: GameEvent.CurrentOpponent,
            hasCostLife: GameEvent.LastOutcome?.HasCostLife == true);
    }

    /// <summary>Shows the screen with the given data. Needs no services, so that the gallery can call it.</summary>
    /// <param name="lives">The remaining lives, or null on the first levels, which never cost any.</param>
    /// <param name="hasCostLife">Whether this loss has cost a life. It hasn't if the player had infinite lives.</param>
    internal void Show(PvEResultsData level, FinalScore score, LivesSnapshot? lives, int maxLives, bool hasMap, Profile? opponent, bool hasCostLife = true)
    {
        _resultAvatars.Show(isVictory: false, opponent, AvatarService);
        // A level number of zero or less leaves the label without a phrase.
        _level.Phrase = level.Level > 0 ? Phrases.MatchLevel(level.Level) : null;
        _story.Phrase = score.Story;
        _score.Show(score);
        _homeButton.Active = hasMap;
        // The buttons stay hidden until the last step, so that a rematch can't be started while
        // the earlier steps are running.
        _buttonHolder.Active = false;
        // Clears the line even if no lives follow, because Prepare is skipped then and the lives
        // of an earlier result would remain.
        _lives.Clear();
        // If there are no lives to show, the score and the story use their space.
        _scoreNode.Position = new(0, lives == null && score.Story == null ? -92 : 30);
        // There are three layouts. With lives, the score is at 30 and the story at -128. Without
        // lives, the story moves down to -212 while the score stays at 30. Without lives or story,
        // the score itself moves down to -92.
        _storyNode.Position = new(0, lives == null ? -212 : -128);
        if (lives is { } remainingLives)
        {
            _lives.Prepare(remainingLives, maxLives, hasCostLife);
            // This step is queued whenever lives are shown, but it ends without animation or sound
            // if the loss was free or the lives are infinite.
            AddStep(LivesDelay, () =>
            {
                if (!hasCostLife || remainingLives.IsInfinite) return;
                _lives.Lose();
                _lifeLost.Play();
            });
        }
        AddStep(0, _streak.Play);
        AddAdvertStep();
        AddStep(ButtonsDelay, () =>
        {
            ResultPanel.Appear(_buttonHolder, _buttonArrival);
            // The player may still be tapping the lowest pit. Leaving another try would cost a life.
            TapCatcher.Cover(Node);
        });
    }

    /// <summary>
    /// Takes a new snapshot, because the one that Show received dates from before the lives were
    /// added.
    /// </summary>
    private void RefreshLives() => _lives.Refresh(Lives.GetSnapshot(), SagaLivesConfig.MaxSagaLives);

    protected override void Begin()
    {
        _arrival.Play();
        _resultAvatars.React();
    }

    protected override IEnumerable<Stagenode> Build() =>
    [
        ResultPanel.Build(_arrival, ResultPanel.Height,
            result: new(Rect.Around(0, 380, 764, 448),
            [
                .. _resultAvatars.OnEdge(ResultPanel.Height / 2, isVictory: false),
                new("Headline", Rect.Around(0, 286, ResultPanel.Width - 96, 132))
                {
                    new Label(Phrases.DefeatTitle, Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
                },
                new("Level", Rect.Around(0, 188, ResultPanel.Width - 96, 64)) { _level },
            ]),
            details: new(Rect.Around(0, -92, 720, 452), _scoreNode, _storyNode, _lives.In(Rect.Around(0, -254, 680, 128))),
            _buttonHolder,
            _streak),
    ];
}
