using Stagix;
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Runs the levels, from the player's tap on one to its stars and the next level. Every level starts with <see cref="ChallengeCharacter"/>, and the end of
/// every match is settled in a single step.
/// </summary>
public sealed partial class GameEvent() : BaseService(autoInitialize: true), IChallenges, IMoveListener, GameModeManager.GameModeListener
{
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial ITutorialService TutorialService { get; }
    [Injected] private partial IPreMatchService? PreMatchService { get; }
    [Injected] private partial IRatingService? RatingService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial LevelSettlement Settlement { get; }
    [Injected] private partial IStreakReserve Streaks { get; }
    [Injected] private partial ScreenRules Screens { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private CharacterProfile? _startingOpponent;
    private bool _isMatchShown;

    /// <summary>The match that was settled last. A match that ends twice is only settled once.</summary>
    private string? _settledMatchId;

    /// <summary>
    /// Raised when a level starts: the player has tapped it and has a life for it. They may still be reading its introduction.
    /// </summary>
    public event Action<CharacterProfile>? OnLevelStarting;

    /// <summary>
    /// Raised first when a level has ended, with the level and whether it was won. Nothing has been recorded yet.
    /// </summary>
    public event Action<int, bool>? OnSagaLevelCompleted;

    /// <summary>Raised last when a level has ended. Its outcome has been recorded, but the results aren't shown yet.</summary>
    public event Action<LevelOutcome>? OnLevelSettled;

    /// <summary>Raised when the player has won the last unlocked level, which unlocks the next one.</summary>
    public event Action? OnMainSagaLevelUp;

    /// <summary>Raised when the player returns to the map after a win, with the next level.</summary>
    public event Action<int>? OnLevelIncremented;

    /// <summary>Raised when a popup has closed on the map, which can then show the next one.</summary>
    public event Action? OnSagaPopUpNext;

    public event Action<PopupMenu>? OnPopupDisplayed;

    /// <summary>Raised before the player is told that something has been unlocked.</summary>
    public event Action? OnCheckPWFUnlockStatus;

    // Called when the player has opened a boss's chest, or the star chest of the tutorial.
    public Action? OnBossChestCompleted { get; set; }
    public Action? OnStarChestTutorialCompleted { get; set; }

    /// <summary>The outcome of the last level, or null before the first one in this run of the game.</summary>
    public LevelOutcome? LastOutcome { get; private set; }

    /// <summary>The current or last opponent.</summary>
    public CharacterProfile? CurrentOpponent { get; private set; }

    /// <summary>Whether the player is offered another try at the level, because they haven't unlocked the map to which they would return.</summary>
    public bool NeedsAnotherTry { get; private set; }

    public string MoveListenerType => MoveType.All;

    /// <summary>Whether the match has to wait, because the board's menu is still opening.</summary>
    public bool IsBusy => _isMatchShown && UIService is { IsMenuTransitioning: true, CurrentMenu: GameMenu.Board };

    public bool IsFirstTimePwfUnlock => Screens.IsNewlyUnlocked(PopupMenu.PwfUnlock);
    public bool ShouldShowPvpUnlockPopup => Screens.IsNewlyUnlocked(PopupMenu.PvpUnlock);

    private int LastWonLevel => PlayerState.NextLevel - 1;

    public int GetCurrentSagaLevel() => LastWonLevel;

    public void ScheduleSave() => PlayerState.ScheduleSave();

    /// <summary>
    /// Called when a level on the map has been selected. Shows the preparation
    /// popup if there is anything to choose, or else starts the level.
    /// </summary>
    public void ShowChallenger(int level, CharacterProfile opponent)
    {
        if (PreMatchService?.CanShowPreMatchPopup(level) != true)
        {
            ChallengeCharacter(opponent);
            return;
        }
        PreMatchService.DetermineActiveDisplay(opponent, level);
        UIService.ShowPopup(PopupMenu.PreMatch);
        AvatarService?.ExpectOpponent(opponent);
    }

    /// <summary>
    /// Starts the level against this opponent. Used by the map, the play button, the next level and rematches. Does nothing while a level is starting or
    /// running. Players without lives are offered some.
    /// </summary>
    public void ChallengeCharacter(CharacterProfile opponent)
    {
        if (_startingOpponent != null || GameModeManager.IsInGame) return;
        if (!Lives.HasLifeFor(opponent.Level))
        {
            OfferLives();
            return;
        }
        Lives.StartMatch();
        _startingOpponent = opponent;
        NeedsAnotherTry = false;
        NotifySafely(() => OnLevelStarting?.Invoke(opponent));
        NotifySafely(() => AvatarService?.TransitionToOpponent(opponent));

        // A lesson starts the level itself when it's done.
        var hasLesson = TutorialService.CheckForTutorialStepOnLevel(opponent.Level, () => StartLevel(opponent));
        if (!hasLesson) StartLevel(opponent);
        // StartLevel resets the opponent. If it hasn't been called yet, the lesson is still running.
        var isLessonRunning = _startingOpponent != null;
        // If the level could not start, StartLevel has already returned to the map.
        if (!isLessonRunning && !GameModeManager.IsInGame) return;
        UIService.GoToMenu(GameMenu.Board);
        // Close the popup in which the player started the level.
        UIService.GoBackPopup();
    }

    /// <summary>
    /// Called when the player leaves the results of a won level. Continues with the map or the next level. If it's time to ask for a rating, does that first.
    /// </summary>
    public void ContinueAfterWin()
    {
        if (RatingService != null && Features.GetFeatureState("rateUsEnable")) RatingService.TryRequestRating(LastWonLevel, OpenMapOrStartNextLevel);
        else OpenMapOrStartNextLevel();
    }

    /// <summary>Opens the map, or starts the next level immediately if there is no map yet.</summary>
    public void SagaNextGame() => OpenMapOrStartNextLevel();

    /// <summary>Starts the first level that has not been won yet.</summary>
    public void NextSagaChallenger() => StartNextLevel();

    /// <summary>Plays the last level again.</summary>
    public void SagaRematch() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(LastOutcome?.Level ?? PlayerState.NextLevel));

    /// <summary>Returns to the map. Players who have no map yet are offered another try.</summary>
    public void ReturnToMap()
    {
        var hasMap = UIService.IsSagaMapUnlocked;
        NeedsAnotherTry = !hasMap;
        UIService.GoToMenu(hasMap ? GameMenu.Saga : GameMenu.None);
    }

    /// <summary>
    /// Called when the map is idle. Shows the next popup that is waiting for the player, and returns whether there was one.
    /// </summary>
    public bool ShowNextPopup() => Screens.ShowNextPopup();

    /// <summary>Opens the slides that explain all rules.</summary>
    public void ShowHowToPlay() => TutorialService.GetHowToPlayData();

    /// <summary>Closes a popup because the event that it belongs to has ended.</summary>
    public void PopupTimerExpired(PopupMenu popup)
    {
        if (popup == UIService.CurrentPopup) UIService.GoBackPopup();
    }

    /// <summary>Sets the stars of a level without a match. Used by testers.</summary>
    /// <param name="rank">A level's rank is its number of stars.</param>
    public void UpdateChallengerRank(int level, Rank rank) => Settlement.SetResult(level, stars: (int)rank);

    /// <summary>Sets the stars of a level without a match, and unlocks the next one. Used by testers.</summary>
    public void UpdatePlayerProgress(int level, Rank rank)
    {
        UpdateChallengerRank(level, rank);
        if (Settlement.TryUnlockNextLevel(level)) OnMainSagaLevelUp?.Invoke();
    }

    /// <summary>Follows the matches on the newer board.</summary>
    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData { MatchParameters: var parameters }:
                _isMatchShown = true;
                CountGame(GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata));
                UIService.GoToMenu(GameMenu.Board);
                break;
            case EndMatchMoveData end:
                _isMatchShown = false;
                if (BoardGameService.VarnoloCoreService?.LastGameMatchData is { } match) SettleIfLevel(match, end);
                UIService.GoToMenu(GameMenu.GameOver, transition: ViewTransition.Fade);
                break;
        }
    }

    // The following two methods are called for games on the older board.

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters) => CountGame(parameters.Type);

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        if (results.Parameters.Launcher is Saga && results.GetOpponentProfile<CharacterProfile>() is { } opponent)
        {
            var isWon = results.Winner.Profile?.IsLocalPlayer == true;
            // The value of the winner's rank is their number of points. The rank itself is their number of stars.
            var score = isWon ? new LevelScore(Points: (int)results.Winner.RankValue, Stars: (int)results.Winner.Rank) : default;
            Settle(results.Parameters.GameId, opponent.Level, isWon, score);
        }
        UIService.GoToMenu(GameMenu.GameOver, transition: ViewTransition.Fade);
        gameMode.TableTop?.Hide();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SagaService.Initialize(), TutorialService.Initialize(), StarScoring.Initialize(), GameModeManager.Initialize());
        await Task.WhenAll(Settlement.Initialize(), Screens.Initialize());
        BoardGameService.RegisterMoveListener(this);
        GameModeManager.AddGameModeListener(this);
        Hooks.OnApplicationQuitEvent += LeaveMatch;
        Own(new Subscription(() => Hooks.OnApplicationQuitEvent -= LeaveMatch));
        Screens.UnlockAppearing += () => OnCheckPWFUnlockStatus?.Invoke();
        UIService.OnMenuChanged += menu =>
        {
            if (menu == GameMenu.Saga) NotifySafely(() => AvatarService?.TransitionToPlayer());
        };
        UIService.OnPopupShown += popup => OnPopupDisplayed?.Invoke(popup);
        UIService.OnPopupClosed += () =>
        {
            if (UIService.CurrentMenu == GameMenu.Saga) OnSagaPopUpNext?.Invoke();
        };
    }

    private void OpenMapOrStartNextLevel()
    {
        if (UIService.IsSagaMapUnlocked)
        {
            UIService.GoToMenu(GameMenu.Saga);
            OnLevelIncremented?.Invoke(PlayerState.NextLevel);
            return;
        }
        StartNextLevel();
        Screens.ShowUnlocks();
    }

    private void StartNextLevel() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(PlayerState.NextLevel));

    /// <summary>
    /// Completes a match against a bot when the player closes the game, because the last
    /// stones may still be rolling. Against a person, the referee knows the result.
    /// </summary>
    private void LeaveMatch()
    {
        if (BoardGameService is { IsMatchRunning: true, VarnoloCoreService: { LastGameMatchData.MatchParameters.GameMode: GameModeType.PvE } board })
            board.SkipToEnd();
    }

    private void OfferLives()
    {
        TrackingManager.LogOutOfLives();
        NeedsAnotherTry = !UIService.IsSagaMapUnlocked;
        UIService.ShowPopup(PopupMenu.OutOfLives);
    }

    /// <summary>Starts the level, unless it has already been started. If that fails, returns the life and opens the map.</summary>
    private void StartLevel(CharacterProfile opponent)
    {
        if (_startingOpponent != opponent) return;
        CurrentOpponent = opponent;
        var hasStarted = TryBegin(opponent);
        _startingOpponent = null;
        if (hasStarted) return;
        Settlement.ReleaseLife();
        Streaks.ResetReserveStreakFusion();
        ReturnToMap();
    }

    /// <summary>
    /// Starts the level, which puts a life and a streak at stake. Closing the game before this point costs the player nothing.
    /// </summary>
    private bool TryBegin(CharacterProfile opponent)
    {
        var saga = SagaService.MainSaga;
        try
        {
            if (saga.ReserveTickets(opponent) && saga.BeginChallenge(opponent)) return true;
            Log.Error($"[GameEvent] Level {opponent.Level} did not start; returning the life");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[GameEvent] Level {opponent.Level} failed to start; returning the life");
        }
        return false;
    }

    /// <summary>Notifies another part of the game. An exception there must not prevent a match from being settled.</summary>
    private static void NotifySafely(Action notify)
    {
        try
        {
            notify();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[GameEvent] A listener failed");
        }
    }

    private void CountGame(GameType type)
    {
        PlayerStats.UpdateLastGameModePlayed($"{type}");
        if (type is GameType.PvP or GameType.PwF) PlayerStats.UpdateGamePlayedCount($"{type}");
    }

    /// <summary>Settles a match of the newer board, unless it wasn't a level on the map.</summary>
    private void SettleIfLevel(MatchData match, EndMatchMoveData end)
    {
        if (match.MatchParameters.Metadata is not PvEMatchMetadata { SagaLevel: > 0 and var level }) return;
        var playerId = match.MatchParameters.PlayerId;
        var isWon = end.WinningPlayerId == playerId;
        Settle(match.MatchParameters.MatchId, level, isWon, isWon ? CountScore(match, level) : default);
    }

    private LevelScore CountScore(MatchData match, int level)
    {
        var scoring = StarScoring.GetConfigForLevel(level);
        var points = StarScoringOperations.GetStarPoints(scoring.ScoringPoints, match, match.MatchParameters.PlayerId);
        return new(points, StarScoringOperations.GetStarLevel(points, scoring.StarThresholds));
    }

    /// <summary>Settles a level at its end.</summary>
    private void Settle(string? matchId, int level, bool isWon, LevelScore score)
    {
        if (matchId != null && matchId == _settledMatchId) return;
        _settledMatchId = matchId;
        NotifySafely(() => OnSagaLevelCompleted?.Invoke(level, isWon));
        var outcome = Settlement.Settle(matchId, level, isWon, score.Points, score.Stars);
        LastOutcome = outcome;
        Log.Info($"[GameEvent] Level {level}: {outcome}");
        if (outcome.IsNextLevelUnlocked) NotifySafely(() => OnMainSagaLevelUp?.Invoke());
        NotifySafely(() => OnLevelSettled?.Invoke(outcome));
        Screens.CountLevel();
        PlayerState.ScheduleSave();
    }

    /// <summary>What the player has earned in a level. A lost one earns nothing.</summary>
    private readonly record struct LevelScore(int Points, int Stars);
}
