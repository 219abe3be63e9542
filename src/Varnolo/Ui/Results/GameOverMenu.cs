using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Results;

/// <summary>The menu after a match. It contains a screen for each type of result.</summary>
internal sealed partial class GameOverMenu : View, IView<GameMenu>
{
    private readonly ResultsView[] _views;
    private readonly Stagenode _evening = BuildEvening();
    private readonly Picture _landscape = new() { CatchesInput = true };

    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial LevelStarter Levels { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial DuelSettlement Settlement { get; }

    /// <param name="views">The screens. The first one that accepts the result is shown.</param>
    public GameOverMenu(params ResultsView[] views)
    {
        _views = views;
        Content = new Stagenode("Results")
        {
            _evening,
            // The landscape behind a match is already dim, so half of the usual shade is enough.
            new Stagenode("Land") { new FillsWindow(), _landscape, new Picture(SlabArt.Shade) { Color = new(1, 1, 1, .5f) } },
            _views.Select(static view => view.BuildScreen()),
        }.Fill();
        // Draw the menu in front of the ribbon that announces the winner. The ribbon is in front of all stones.
        Content.Order = 2;
    }

    public GameMenu ViewType => GameMenu.GameOver;

    /// <summary>The screen that is shown, or null before the first result.</summary>
    public ResultsView? CurrentView { get; private set; }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        foreach (var view in _views) view.ResolveDependencies(dependencyResolver);
    }

    public override void Init()
    {
        base.Init();
        foreach (var view in _views) view.Init();
        Clear();
        Settlement.OnSettled += OnDuelSettled;
        Own(new Subscription(() => Settlement.OnSettled -= OnDuelSettled));
    }

    internal static Stagenode BuildEvening() => new("Evening") { new FillsWindow(), new Picture(BackdropArt.Night) { CatchesInput = true } };

    public void Clear()
    {
        foreach (var view in _views) view.ExitState();
        CurrentView = null;
    }

    internal void HideBars()
    {
        UIService.SetBottomBar(BottomBarState.None);
        UIService.SetTopPanel(TopBarState.None);
    }

    protected override void EnableView()
    {
        Clear();
        HideBars();
        base.EnableView();
        // Start the screen now, so that its panel appears while the board is still fading out.
        SetResultsScreen();
    }

    protected override void UpdateView() => CurrentView?.UpdateState();

    /// <summary>Corrects what the player has been told about a duel, if the cloud has decided otherwise.</summary>
    private void OnDuelSettled(DuelOutcome outcome)
    {
        var isShowingDuel = CurrentView is OnlineResults && UIService.CurrentMenu == ViewType;
        if (isShowingDuel) CorrectScreen(outcome);
        else if (outcome.IsLate) CorrectInPopup(outcome);
    }

    private void CorrectScreen(DuelOutcome outcome)
    {
        var isCorrect = !outcome.IsVoid && CurrentView!.ShouldShow(outcome.IsWon, outcome.Type);
        if (isCorrect) return;
        Clear();
        SetResultsScreen();
    }

    /// <summary>Corrects a victory whose screen the player has already left.</summary>
    private void CorrectInPopup(DuelOutcome outcome)
    {
        if (outcome.IsVoid) UIService.ShowPopup(PopupMenu.DuelVoid);
        else if (!outcome.IsWon) UIService.ShowPopup(PopupMenu.DuelLate);
    }

    /// <summary>Shows the screen for the last match.</summary>
    private void SetResultsScreen()
    {
        var results = ReadResults();
        if (Settlement.LastOutcome is { } duel && duel.Type == results.Type)
        {
            if (duel.IsVoid)
            {
                UIService.GoToMenu(duel.Type == GameType.PwF ? GameMenu.PwFHome : GameMenu.Pvp);
                UIService.ShowPopup(PopupMenu.DuelVoid);
                return;
            }
            results = ApplyVerdict(results, duel.IsWon);
        }
        ShowLandscape((results as PvEResultsData)?.Level ?? 0);
        CurrentView = Array.Find(_views, view => view.ShouldShow(results.IsWinner, results.Type));
        if (CurrentView == null)
        {
            Log.Error($"[GameOverMenu] No view for screen: Winner ({results.IsWinner}) GameType ({results.Type})");
            Levels.ReturnToMap();
            return;
        }
        CurrentView.EnterState();
        CurrentView.PopulateGameResults(results);
    }

    /// <summary>Corrects the results if the referee has decided otherwise than the board. That only happens if one of the players has left.</summary>
    private static ResultsData ApplyVerdict(ResultsData results, bool isWon)
    {
        if (results.IsWinner == isWon) return results;
        return results with { IsWinner = isWon, Score = isWon ? results.Score.WonByLeavingOpponent() : results.Score.LostByAbsence() };
    }

    /// <summary>Sets the background: the level's landscape, or the evening sky after a duel.</summary>
    private void ShowLandscape(int level)
    {
        _landscape.Sprite = level > 0 ? Landscape.OfLevel(level).MatchBackground : null;
        _landscape.Node.Active = _landscape.Sprite != null;
        // Hide the sky behind the landscape. Otherwise it would be drawn every frame while the results fade in or out.
        _evening.Active = !_landscape.Node.Active;
    }

    private ResultsData ReadResults() => Features.GetFeatureState("boardRebuild")
        ? ResultsData.Of(BoardGameService.VarnoloCoreService?.LastGameMatchData, GameEvent.LastOutcome)
        : ResultsData.Of(GameModeManager.LastGameResults, CharacterManager.Player, GameEvent.LastOutcome);
}
