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
/// Carries the player from a tap on a level to its stars and on to the next one. Every level starts by
/// <see cref="ChallengeCharacter"/>, and every match ends in one step that settles it.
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

    private CharacterProfile? _challenged;
    private bool _isMatchShown, _isSettled;

    /// <summary>A level begins: the player has tapped, and has a life for it. He may still read what it is about.</summary>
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

    /// <summary>The last level did not start, and there is no map yet to go back to.</summary>
    public bool NeedsAnotherTry { get; private set; }

    public string MoveListenerType => MoveType.All;

    /// <summary>The match waits until its menu has come.</summary>
    public bool IsBusy => _isMatchShown && UIService is { IsMenuTransitioning: true, CurrentMenu: GameMenu.Board };

    public bool IsFirstTimePwfUnlock => Screens.IsOpeningNow(PopupMenu.PwfUnlock);
    public bool ShouldShowPvpUnlockPopup => Screens.IsOpeningNow(PopupMenu.PvpUnlock);

    /// <summary>The last level that was won.</summary>
    public int GetCurrentSagaLevel() => PlayerState.NextLevel - 1;

    public void ScheduleSave() => PlayerState.ScheduleSave();

    /// <summary>A level on the map was chosen: lets the player get ready, if there is anything to choose, or starts it.</summary>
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
    /// Starts the level of an opponent: the one way for the map, the play button, the next level and a rematch. While a
    /// level starts or runs it does nothing. Without a life the player is offered some.
    /// </summary>
    public void ChallengeCharacter(CharacterProfile opponent)
    {
        if (_challenged != null || GameModeManager.IsInGame) return;
        if (!Lives.HasLifeFor(opponent.Level))
        {
            TrackingManager.LogOutOfLives();
            NeedsAnotherTry = !UIService.IsSagaMapUnlocked;
            UIService.ShowPopup(PopupMenu.OutOfLives);
            return;
        }
        Lives.StartMatch();
        _challenged = opponent;
        NeedsAnotherTry = false;
        Tell(() => OnLevelStarting?.Invoke(opponent));
        Tell(() => AvatarService?.TransitionToOpponent(opponent));

        if (!TutorialService.CheckForTutorialStepOnLevel(opponent.Level, Start)) Start();
        if (_challenged == null && !GameModeManager.IsInGame) return;
        UIService.GoToMenu(GameMenu.Board);
        UIService.GoBackPopup();

        void Start()
        {
            if (_challenged != opponent) return;
            CurrentOpponent = opponent;
            var hasStarted = TryBegin(opponent);
            _challenged = null;
            if (hasStarted) return;
            Settlement.ReleaseLife();
            Streaks.ResetReserveStreakFusion();
            ReturnToMap();
        }
    }

    /// <summary>Goes on after a won level.</summary>
    public void ClaimTutorialUnlock()
    {
        if (RatingService != null && Features.GetFeatureState("rateUsEnable")) RatingService.TryRequestRating(GetCurrentSagaLevel(), SagaNextGame);
        else SagaNextGame();
    }

    /// <summary>Leads to the map, or straight to the next level while there is no map yet.</summary>
    public void SagaNextGame()
    {
        if (UIService.IsSagaMapUnlocked)
        {
            UIService.GoToMenu(GameMenu.Saga);
            OnLevelIncremented?.Invoke(PlayerState.NextLevel);
            return;
        }
        NextSagaChallenger();
        UIService.ShowPopups(Screens.FindUnlocks(), clearStack: false);
    }

    /// <summary>Starts the first level that is not won yet.</summary>
    public void NextSagaChallenger() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(PlayerState.NextLevel));

    /// <summary>Plays the last level again.</summary>
    public void SagaRematch() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(LastOutcome?.Level ?? PlayerState.NextLevel));

    /// <summary>Leaves for the map. Who has none yet is offered to try again.</summary>
    public void ReturnToMap()
    {
        NeedsAnotherTry = !UIService.IsSagaMapUnlocked;
        UIService.GoToMenu(NeedsAnotherTry ? GameMenu.None : GameMenu.Saga);
    }

    /// <summary>The map lies still, and whatever waits for the player may come. Answers whether something does.</summary>
    public bool GreetPlayer() => Screens.Greet();

    public void ShowHowToPlay() => TutorialService.GetHowToPlayData();

    /// <summary>The event behind a popup is over.</summary>
    public void PopupTimerExpired(PopupMenu popup)
    {
        if (popup == UIService.CurrentPopup) UIService.GoBackPopup();
    }

    /// <summary>Counts a result of a level without a match, as testers do.</summary>
    public void UpdateChallengerRank(int level, Rank rank) => Settlement.SetResult(level, (int)rank);

    /// <summary>And opens the next level behind it.</summary>
    public void UpdatePlayerProgress(int level, Rank rank)
    {
        UpdateChallengerRank(level, rank);
        if (Settlement.TryUnlockNextLevel(level)) OnMainSagaLevelUp?.Invoke();
    }

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData { MatchParameters: var parameters }:
                _isMatchShown = true;
                _isSettled = false;
                CountGame(GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata));
                UIService.GoToMenu(GameMenu.Board);
                break;
            case EndMatchMoveData end:
                _isMatchShown = false;
                if (BoardGameService.VarnoloCoreService?.LastGameMatchData is { MatchParameters.Metadata: PvEMatchMetadata { SagaLevel: > 0 and var level } } match)
                    SettleMatch(match, level, end);
                UIService.GoToMenu(GameMenu.GameOver, transition: ViewTransition.Fade);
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
        // Who leaves while the table is being set has not heard it begin.
        _isSettled = LastOutcome != null && LastOutcome.MatchId == results.Parameters.GameId;
        if (results is { Parameters.Launcher: Saga } && results.GetOpponentProfile<CharacterProfile>() is { Level: var level })
            Settle(
                results.Parameters.GameId,
                level,
                results.Winner.Profile?.IsLocalPlayer == true,
                () => ((int)results.Winner.RankValue, (int)results.Winner.Rank));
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
        Screens.UnlocksFound += () => OnCheckPWFUnlockStatus?.Invoke();
        UIService.OnMenuChanged += menu =>
        {
            if (menu == GameMenu.Saga) Tell(() => AvatarService?.TransitionToPlayer());
        };
        UIService.OnPopupShown += popup => OnPopupDisplayed?.Invoke(popup);
        UIService.OnPopupClosed += () =>
        {
            if (UIService.CurrentMenu == GameMenu.Saga) OnSagaPopUpNext?.Invoke();
        };
    }

    /// <summary>Whoever closes the game while the last stones still roll has played the match to its end; against a person the referee knows.</summary>
    private void LeaveMatch()
    {
        if (BoardGameService is { IsMatchRunning: true, VarnoloCoreService: { LastGameMatchData.MatchParameters.GameMode: GameModeType.PvE } board })
            board.SkipToEnd();
    }

    /// <summary>From here on a life and a streak are at stake. However the game ends before, the level has not begun.</summary>
    private bool TryBegin(CharacterProfile opponent)
    {
        var saga = SagaService.MainSaga;
        try
        {
            if (saga.ReserveTickets(opponent) && saga.BeginChallenge(opponent)) return true;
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
        PlayerStats.UpdateLastGameModePlayed($"{type}");
        if (type is GameType.PvP or GameType.PwF) PlayerStats.UpdateGamePlayedCount($"{type}");
    }

    private void SettleMatch(MatchData match, int level, EndMatchMoveData end)
    {
        var playerId = match.MatchParameters.PlayerId;
        Settle(match.MatchParameters.MatchId, level, end.WinningPlayerId == playerId, () =>
        {
            var scoring = StarScoring.GetConfigForLevel(level);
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
        var outcome = LastOutcome = Settlement.Settle(matchId, level, isWon, points, stars);
        Log.Info($"[GameEvent] Level {level}: {outcome}");
        if (outcome.IsNextLevelUnlocked) Tell(() => OnMainSagaLevelUp?.Invoke());
        Tell(() => OnLevelSettled?.Invoke(outcome));
        Screens.CountLevel();
        PlayerState.ScheduleSave();
    }
}
