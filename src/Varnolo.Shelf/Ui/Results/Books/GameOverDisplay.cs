using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Books;

/// <summary>
/// A book that shows how a game on the older board has ended: won, lost or disconnected. Derived classes define which games they handle and when the results
/// appear.
/// </summary>
internal abstract partial class GameOverDisplay : StageletServiceReceiver, GameModeManager.GameModeListener, GameMode.Recyclable
{
    /// <summary>Notified when the result has been "declared": its page is open, and its animation is over.</summary>
    public interface DeclarationCompleteListener
    {
        void OnDeclarationComplete(bool win);
    }

    private static readonly Rect ScorePlace = Rect.Around(0, 16, 680, 208);

    private readonly ListenerList<DeclarationCompleteListener> _declarationCompleteListeners = new(nameof(GameOverDisplay));
    private readonly Page _emptyPage = new(), _victory = new(), _loss = new(), _disconnect = new();
    private readonly Noise _victoryNoise = new(MatchSounds.Victory), _lossNoise = new(MatchSounds.Defeat);
    private readonly AnimatedRankDisplay _victoryRankDisplay = StarRow.BuildAnimated();
    private readonly VictoryTextDisplay _victoryTextDisplay = new();
    private readonly DefeatDisplay _defeatDisplay = new();
    private readonly ScoreBoard _victoryScore = new(), _lossScore = new();
    private Book _book = null!;

    [Injected] private partial GameModeManager GameModeManager { get; }

    protected abstract GameParametersCondition GameParametersCondition { get; }

    /// <summary>The results that are being shown, or were shown last.</summary>
    protected GameResults? GameResults { get; private set; }

    public Stagenode Build()
    {
        _book = new Book { DefaultPage = _emptyPage };
        return new Stagenode(GetType().Name)
        {
            this,
            _book,
            new Stagenode("Nothing") { _emptyPage }.Fill(),
            BuildPage(_victory, [
                _victoryRankDisplay.In(Rect.Around(0, 390, 860, 400)),
                _victoryTextDisplay.Build(),
                _victoryScore.In(ScorePlace),
                .. BuildOutcome(isWon: true),
            ]),
            BuildPage(_loss, [
                _defeatDisplay.Build(),
                _lossScore.In(ScorePlace),
                .. BuildOutcome(isWon: false),
            ]),
            BuildPage(_disconnect, new Stagenode("Headline", ResultPanel.Headline)
            {
                new Label(Phrases.OnlineTitle, Typography.Bold(FontSize.Headline)) { Fit = TextFit.WrapAndShrink },
            }),
        }.Fill();
    }

    public void AddDeclarationCompleteListener(DeclarationCompleteListener listener) => _declarationCompleteListeners.AddOnce(listener);

    public void RemoveDeclarationCompleteListener(DeclarationCompleteListener listener) => _declarationCompleteListeners.Remove(listener);

    /// <summary>Reports that the player has seen the whole result.</summary>
    public void TriggerDeclarationCompleteListeners(bool win) =>
        _declarationCompleteListeners.Notify(win, static (listener, win) => listener.OnDeclarationComplete(win));

    public virtual void OnGameModeStart(GameMode gameMode, GameParameters parameters) => _defeatDisplay.Reset();

    public virtual void OnGameModeEnd(GameMode gameMode, GameResults results) { }

    /// <summary>Closes the results. Then requests a rematch from the object that started the game, if that can handle it.</summary>
    public void Rematch()
    {
        Close().Then(() =>
        {
            if (GameResults is { Parameters.Launcher: RematchHandler launcher } results) launcher.OnRematch(results);
        });
    }

    /// <summary>Called before the next game. Closes the results, and completes when they are no longer visible.</summary>
    public Task OnRecycle()
    {
        var done = new TaskCompletionSource();
        Close().WhenSettled(done.SetResult);
        return done.Task;
    }

    /// <summary>Closes the results by turning to the empty page.</summary>
    protected Callback Close() => _book.GoToPageAndWait(_emptyPage);

    /// <summary>Builds the part below the score, which shows what the player has gained or lost.</summary>
    protected virtual IEnumerable<Stagenode> BuildOutcome(bool isWon) => [];

    protected virtual MainButton BuildButton() => new(Phrases.ButtonTryAgain, Rematch);

    /// <summary>Opens the page with the player's result.</summary>
    protected void ShowResults(GameResults results, Profile player)
    {
        GameResults = results;
        ShowScores(results, player);
        if (results.IsDisconnected) ShowPage(_disconnect, _lossNoise, isWon: false, static () => Callback.Instant);
        else if (results.IsWinner(player)) ShowPage(_victory, _victoryNoise, isWon: true, () => ShowVictory(results.Winner.Rank));
        else ShowPage(_loss, _lossNoise, isWon: false, () => _defeatDisplay.DisplayDefeat(results));
    }

    protected override void Start() => GameModeManager.AddGameModeListener(this, GameParametersCondition);

    protected override void OnDestroy() => GameModeManager?.RemoveGameModeListener(this);

    private Stagenode BuildPage(Page page, params IEnumerable<Stagenode> contents) => new Stagenode("Page")
    {
        page,
        new Stagenode("Panel", Rect.Around(0, -30, ResultPanel.Width, 640))
        {
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            contents,
            BuildButton().In(Rect.Around(0, -330, 580, 152)),
        },
    }.Fill();

    private void ShowScores(GameResults results, Profile player)
    {
        var playerScore = results.GetPlayerGameResult(player).Score;
        var opponent = results.GetOpponentProfile();
        var opponentScore = opponent == null ? 0 : results.GetPlayerGameResult(opponent).Score;
        var opponentName = opponent is CharacterProfile { Username: "" } character ? character.ChallengerName : opponent?.Username;
        var score = new FinalScore(playerScore, opponentScore, CombinedText.Untranslated(opponentName));
        _victoryScore.Show(score);
        _lossScore.Show(score);
    }

    /// <summary>Opens a page, then shows its animation, and then notifies the listeners.</summary>
    private void ShowPage(Page page, Noise noise, bool isWon, Func<Callback> showAnimation)
    {
        noise.Play();
        _book.GoToPageAndWait(page).Then(() => showAnimation().WhenSettled(() => TriggerDeclarationCompleteListeners(isWon)));
    }

    private Callback ShowVictory(Rank rank)
    {
        _victoryRankDisplay.Node.Active = rank != Rank.None;
        _victoryRankDisplay.DisplayRankAnimated(rank);
        return _victoryTextDisplay.ShowVictory(rank);
    }
}
