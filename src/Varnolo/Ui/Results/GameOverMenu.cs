using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Profiles;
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

    /// <summary>Hides the bars around the menu.</summary>
    public void SetHUD()
    {
        UIService.SetBottomBar(BottomBarState.None);
        UIService.SetTopPanel(TopBarState.None);
    }

    protected override void EnableView()
    {
        Clear();
        SetHUD();
        base.EnableView();
        // Start the screen now, so that its panel appears while the board is still fading out.
        SetResultsScreen();
    }

    protected override void UpdateView() => CurrentView?.UpdateState();

    private void OnDuelSettled(DuelOutcome outcome)
    {
        if (CurrentView is OnlineResults view && UIService.CurrentMenu == ViewType)
        {
            var isCorrect = !outcome.IsVoid && view.ShouldShow(outcome.IsWon, outcome.Type);
            if (isCorrect) return;
            Clear();
            SetResultsScreen();
            return;
        }
        if (!outcome.IsLate) return;
        // The player has already left the results screen, which showed a victory. Correct it in a popup.
        if (outcome.IsVoid) UIService.ShowPopup(PopupMenu.DuelVoid);
        else if (!outcome.IsWon) UIService.ShowPopup(PopupMenu.DuelLate);
    }

    /// <summary>Shows the screen for the last match.</summary>
    private void SetResultsScreen()
    {
        var (results, gameType) = IsOlderBoard ? ReadOlderMatch() : ReadMatch();
        results = results with { Score = ReadScore() };
        if (Settlement.LastOutcome is { } duel && duel.Type == gameType)
        {
            if (duel.IsVoid)
            {
                UIService.GoToMenu(gameType == GameType.PwF ? GameMenu.PwFHome : GameMenu.Pvp);
                UIService.ShowPopup(PopupMenu.DuelVoid);
                return;
            }
            results = ApplyVerdict(results, duel.IsWon);
        }
        ShowLandscape((results as PvEResultsData)?.Level ?? 0);
        CurrentView = Array.Find(_views, view => view.ShouldShow(results.IsWinner, gameType));
        if (CurrentView == null)
        {
            Log.Error($"[GameOverMenu] No view for screen: Winner ({results.IsWinner}) GameType ({gameType})");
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

    private bool IsOlderBoard => !Features.GetFeatureState("boardRebuild");

    private FinalScore ReadScore() =>
        IsOlderBoard ? FinalScore.Of(GameModeManager.LastGameResults) : FinalScore.Of(BoardGameService.VarnoloCoreService?.LastGameMatchData);

    /// <summary>Returns the results of a match on the newer board.</summary>
    private (ResultsData, GameType) ReadMatch()
    {
        if (BoardGameService.VarnoloCoreService?.LastGameMatchData is not { } match) return (PvEResultsData.WithoutLevel(isWinner: false), GameType.Saga);
        var isWinner = match.IsWinner(match.MatchParameters.PlayerId);
        switch (match.MatchParameters.Metadata)
        {
            case PvEMatchMetadata level:
                var rank = FindRank(match.MatchParameters.MatchId, level.SagaLevel);
                return (new PvEResultsData(isWinner, level.SagaLevel, rank, level.HasPreviouslyCompleted), GameType.Saga);
            case PvPMatchMetadata online:
                return (new PvPResultsData(isWinner), online.PvPType == PvPType.PwF ? GameType.PwF : GameType.PvP);
            default:
                return (PvEResultsData.WithoutLevel(isWinner), GameType.Saga);
        }
    }

    /// <summary>Returns the stars that the player has won in this match.</summary>
    private Rank FindRank(string? match, int level) =>
        GameEvent.LastOutcome is { } outcome && outcome.Level == level && outcome.MatchId == match
            ? (Rank)Math.Max(1, outcome.Stars)
            : Rank.One;

    /// <summary>Returns the results of a match on the older board.</summary>
    private (ResultsData, GameType) ReadOlderMatch()
    {
        if (GameModeManager.LastGameResults is not { } game) return (PvEResultsData.WithoutLevel(isWinner: false), GameType.Saga);
        var isWinner = game.IsWinner(CharacterManager.Player);
        var parameters = game.Parameters;
        if (parameters.Type != GameType.Saga) return (new PvPResultsData(isWinner), parameters.Type);
        var rank = FindRank(parameters.GameId, parameters.Level);
        return (new PvEResultsData(isWinner, parameters.Level, rank, parameters.HasPreviouslyCompleted), GameType.Saga);
    }
}
