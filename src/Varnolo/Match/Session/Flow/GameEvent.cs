using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Rating;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Carries the player from a tap on a level to its stars and on to the next one. Every level starts by
/// <see cref="ChallengeCharacter"/>, and every match ends in one step that settles it.
/// </summary>
public sealed class GameEvent() : BaseService(autoInitialize: true), IChallenges, IMoveListener, GameModeManager.GameModeListener
{
    private UIService _uiService = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private IBoardGameService _boardGameService = null!;
    private GameModeManager _gameModeManager = null!;
    private ISagaService _sagaService = null!;
    private IStarScoringConfigProvider _starScoring = null!;
    private IPlayerStatsDataProvider _playerStats = null!;
    private ITutorialService _tutorialService = null!;
    private IPreMatchService? _preMatchService;
    private IRatingService? _ratingService;
    private ITrackingManager _trackingManager = null!;
    private SaveGameManager _saveGame = null!;
    private Lives _lives = null!;
    private LevelSettlement _settlement = null!;
    private ScreenRules _screens = null!;

    private CharacterProfile? _challenged;
    private bool _isMatchShown, _isSettled;

    /// <summary>A level begins: the player has tapped, and a life is set aside.</summary>
    public event Action<CharacterProfile>? OnLevelStarting;

    /// <summary>A level has ended, won or lost; nothing of it is written down yet.</summary>
    public event Action<int, bool>? OnSagaLevelCompleted;

    /// <summary>All that follows from a level is written down. The results are shown next.</summary>
    public event Action<LevelOutcome>? OnLevelSettled;

    /// <summary>The player has won the last open level.</summary>
    public event Action? OnMainSagaLevelUp;

    /// <summary>The player comes back to the map; with the next level.</summary>
    public event Action<int>? OnLevelIncremented;

    /// <summary>A popup has closed on the map.</summary>
    public event Action? OnSagaPopUpNext;

    public event Action<PopupMenu>? OnPopupDisplayed;

    /// <summary>Something that opens at a level is about to be announced.</summary>
    public event Action? OnCheckPWFUnlockStatus;

    // Raised by whoever opens the chests.
    public Action? OnBossChestCompleted { get; set; }
    public Action? OnStarChestTutorialCompleted { get; set; }

    /// <summary>How the last level was played; null before the first one of this run.</summary>
    public LevelOutcome? LastOutcome { get; private set; }

    /// <summary>Who plays against the player, or did last.</summary>
    public CharacterProfile? CurrentOpponent { get; private set; }

    /// <summary>The last start failed and there is no map yet to go back to.</summary>
    public bool NeedsAnotherTry { get; private set; }

    public string MoveListenerType => MoveType.All;

    /// <summary>The match waits until its menu has come.</summary>
    public bool IsBusy => _isMatchShown && _uiService is { IsMenuTransitioning: true, CurrentMenu: GameMenu.Board };

    public bool IsFirstTimePwfUnlock => _screens.IsOpeningNow(PopupMenu.PwfUnlock);
    public bool ShouldShowPvpUnlockPopup => _screens.IsOpeningNow(PopupMenu.PvpUnlock);

    /// <summary>The last level that was won.</summary>
    public int GetCurrentSagaLevel() => _saveGame.NextLevel - 1;

    public void ScheduleSave() => _saveGame.ScheduleSave();

    /// <summary>A level on the map was chosen: lets the player get ready, if there is anything to choose, or starts it.</summary>
    public void ShowChallenger(int level, CharacterProfile opponent)
    {
        if (_preMatchService?.CanShowPreMatchPopup(level) != true)
        {
            ChallengeCharacter(opponent);
            return;
        }
        _preMatchService.DetermineActiveDisplay(opponent, level);
        _uiService.ShowPopup(PopupMenu.PreMatch);
    }

    /// <summary>
    /// Starts the level of an opponent: the one way for the map, the play button, the next level and a rematch. While a
    /// level starts or runs it does nothing. Without a life the player is offered some.
    /// </summary>
    public void ChallengeCharacter(CharacterProfile opponent)
    {
        if (_challenged != null || _gameModeManager.IsInGame) return;
        var saga = _sagaService.GetSaga(_saveGame.MainSagaProgression.SagaProgressId) ?? _sagaService.MainSaga;
        if (!saga.ReserveTickets(opponent))
        {
            _trackingManager.LogOutOfLives();
            _uiService.ShowPopup(PopupMenu.OutOfLives);
            return;
        }
        _lives.StartMatch();
        (_challenged, NeedsAnotherTry) = (opponent, false);
        Tell(() => OnLevelStarting?.Invoke(opponent));

        if (!_tutorialService.CheckForTutorialStepOnLevel(opponent.Level, Start)) Start();
        if (_challenged == null && !_gameModeManager.IsInGame) return;
        _uiService.GoToMenu(GameMenu.Board);
        _uiService.GoBackPopup();

        void Start()
        {
            if (_challenged != opponent) return;
            CurrentOpponent = opponent;
            var hasStarted = TryBegin(saga, opponent);
            _challenged = null;
            if (hasStarted) return;
            _settlement.ReleaseLife();
            ReturnToMap();
        }
    }

    /// <summary>Goes on after a won level.</summary>
    public void ClaimTutorialUnlock()
    {
        if (_ratingService != null && _featuresConfigProvider.GetFeatureState("rateUsEnable")) _ratingService.TryRequestRating(GetCurrentSagaLevel(), SagaNextGame);
        else SagaNextGame();
    }

    /// <summary>Leads to the map, or straight to the next level while there is no map yet.</summary>
    public void SagaNextGame()
    {
        if (_uiService.IsSagaMapUnlocked)
        {
            _uiService.GoToMenu(GameMenu.Saga);
            OnLevelIncremented?.Invoke(_saveGame.NextLevel);
            return;
        }
        NextSagaChallenger();
        _uiService.ShowPopups(_screens.FindUnlocks(), clearStack: false);
    }

    /// <summary>Starts the first level that is not won yet.</summary>
    public void NextSagaChallenger() => ChallengeCharacter(_sagaService.GetLevelCharacterProfile(_saveGame.NextLevel));

    /// <summary>Plays the last level again.</summary>
    public void SagaRematch() => ChallengeCharacter(_sagaService.GetLevelCharacterProfile(LastOutcome?.Level ?? _saveGame.NextLevel));

    /// <summary>Leaves for the map. Who has none yet is offered to try again.</summary>
    public void ReturnToMap()
    {
        NeedsAnotherTry = !_uiService.IsSagaMapUnlocked;
        _uiService.GoToMenu(NeedsAnotherTry ? GameMenu.None : GameMenu.Saga);
    }

    public void ShowHowToPlay()
    {
        if (_featuresConfigProvider.GetFeatureState("newFTUE")) _tutorialService.GetHowToPlayData();
        else _uiService.ShowPopup(PopupMenu.HowToPlay);
    }

    /// <summary>The event behind a popup is over.</summary>
    public void PopupTimerExpired(PopupMenu popup)
    {
        if (popup == _uiService.CurrentPopup) _uiService.GoBackPopup();
    }

    /// <summary>Counts a result of a level without a match, as testers do.</summary>
    public void UpdateChallengerRank(int level, Rank rank) => _settlement.SetResult(level, (int)rank);

    /// <summary>And opens the next level behind it.</summary>
    public void UpdatePlayerProgress(int level, Rank rank)
    {
        UpdateChallengerRank(level, rank);
        if (_settlement.TryUnlockNextLevel(level)) OnMainSagaLevelUp?.Invoke();
    }

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData { MatchParameters: var parameters }:
                (_isMatchShown, _isSettled) = (true, false);
                CountGame(GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata));
                _uiService.GoToMenu(GameMenu.Board);
                break;
            case EndMatchMoveData end:
                _isMatchShown = false;
                if (_boardGameService.VarnoloCoreService?.LastGameMatchData is { MatchParameters.Metadata: PvEMatchMetadata { SagaLevel: > 0 and var level } } match) SettleMatch(match, level, end);
                _uiService.GoToMenu(GameMenu.GameOver);
                break;
        }
    }

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters)
    {
        _isSettled = false;
        CountGame(parameters.Type);
    }

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        if (results is { Parameters.Launcher: Saga } && results.GetOpponentProfile<CharacterProfile>() is { Level: var level })
            Settle(results.Parameters.GameId, level, results.Winner.Profile?.IsLocalPlayer == true, () => (0, (int)results.Winner.Rank));
        _uiService.GoToMenu(GameMenu.GameOver);
        gameMode.TableTop?.Hide();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _boardGameService);
        dependencyResolver.Inject(out _gameModeManager);
        dependencyResolver.Inject(out _sagaService);
        dependencyResolver.Inject(out _starScoring);
        dependencyResolver.Inject(out _playerStats);
        dependencyResolver.Inject(out _tutorialService);
        _preMatchService = dependencyResolver.GetDependency<IPreMatchService>();
        _ratingService = dependencyResolver.GetDependency<IRatingService>();
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _lives);
        dependencyResolver.Inject(out _settlement);
        dependencyResolver.Inject(out _screens);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_sagaService.Initialize(), _tutorialService.Initialize(), _starScoring.Initialize(), _gameModeManager.Initialize());
        await Task.WhenAll(_settlement.Initialize(), _screens.Initialize());
        _boardGameService.RegisterMoveListener(this);
        _gameModeManager.AddGameModeListener(this);
        _screens.UnlocksFound += () => OnCheckPWFUnlockStatus?.Invoke();
        _uiService.OnPopupShown += popup => OnPopupDisplayed?.Invoke(popup);
        _uiService.OnPopupClosed += () =>
        {
            if (_uiService.CurrentMenu == GameMenu.Saga) OnSagaPopUpNext?.Invoke();
        };
    }

    private static bool TryBegin(Saga saga, CharacterProfile opponent)
    {
        try
        {
            if (saga.BeginChallenge(opponent)) return true;
            Log.Error($"[GameEvent] Level {opponent.Level} did not start; its life is given back");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[GameEvent] Level {opponent.Level} failed to start; its life is given back");
        }
        return false;
    }

    /// <summary>Whoever listens must not keep a match from being settled.</summary>
    private static void Tell(Action raise)
    {
        try
        {
            raise();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[GameEvent] Somebody who follows the levels has failed");
        }
    }

    private void CountGame(GameType type)
    {
        _playerStats.UpdateLastGameModePlayed($"{type}");
        if (type is GameType.PvP or GameType.PwF) _playerStats.UpdateGamePlayedCount($"{type}");
    }

    private void SettleMatch(MatchData match, int level, EndMatchMoveData end)
    {
        var playerId = match.MatchParameters.PlayerId;
        Settle(match.MatchParameters.MatchId, level, end.WinningPlayerId == playerId, () =>
        {
            var scoring = _starScoring.GetConfigForLevel(level);
            var points = StarScoringOperations.GetStarPoints(scoring.ScoringPoints, match, playerId);
            return (points, StarScoringOperations.GetStarLevel(points, scoring.StarThresholds));
        });
    }

    /// <summary>The one step at the end of every level. A match that ends twice counts once.</summary>
    /// <param name="score">The points and stars of a won match.</param>
    private void Settle(string? matchId, int level, bool isWon, Func<(int Points, int Stars)> score)
    {
        if (_isSettled) return;
        _isSettled = true;
        Tell(() => OnSagaLevelCompleted?.Invoke(level, isWon));
        var (points, stars) = isWon ? score() : default;
        var outcome = LastOutcome = _settlement.Settle(matchId, level, isWon, points, stars);
        Log.Info($"[GameEvent] Level {level}: {outcome}");
        if (outcome.IsNextLevelUnlocked) Tell(() => OnMainSagaLevelUp?.Invoke());
        Tell(() => OnLevelSettled?.Invoke(outcome));
        _saveGame.ScheduleSave();
    }
}
