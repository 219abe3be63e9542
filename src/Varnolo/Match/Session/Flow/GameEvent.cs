using Stagix;
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>Leads the player from level to level: opens a level from the map, has it settled at its end, and continues with the map or the next one.</summary>
public sealed partial class GameEvent() : BaseService(autoInitialize: true), IChallenges, IMoveListener, GameModeManager.GameModeListener
{
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial ITutorialService TutorialService { get; }
    [Injected] private partial IPreMatchService? PreMatchService { get; }
    [Injected] private partial IRatingService? RatingService { get; }
    [Injected] internal partial PlayerState PlayerState { get; }
    [Injected] private partial LevelStarter Levels { get; }
    [Injected] internal partial LevelSettlement Settlement { get; }
    [Injected] private partial MenuTransitions Transitions { get; }
    [Injected] internal partial MapPopups Popups { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private bool _isMatchShown;

    /// <inheritdoc cref="LevelStarter.LevelStarting"/>
    public event Action<CharacterProfile>? OnLevelStarting
    {
        add => Levels.LevelStarting += value;
        remove => Levels.LevelStarting -= value;
    }

    /// <inheritdoc cref="LevelSettlement.LevelEnded"/>
    public event Action<int, bool>? OnSagaLevelCompleted
    {
        add => Settlement.LevelEnded += value;
        remove => Settlement.LevelEnded -= value;
    }

    /// <inheritdoc cref="LevelSettlement.LevelSettled"/>
    public event Action<LevelOutcome>? OnLevelSettled
    {
        add => Settlement.LevelSettled += value;
        remove => Settlement.LevelSettled -= value;
    }

    /// <summary>Raised when the player returns to the map after a win, with the next level.</summary>
    public event Action<int>? OnLevelIncremented;

    /// <inheritdoc cref="MapPopups.UnlockAppearing"/>
    public event Action? OnCheckPWFUnlockStatus
    {
        add => Popups.UnlockAppearing += value;
        remove => Popups.UnlockAppearing -= value;
    }

    /// <summary>Raised when a popup has closed on the map, which can then show the next one.</summary>
    public event Action? OnSagaPopUpNext;

    public event Action<PopupMenu>? OnPopupDisplayed
    {
        add => UIService.OnPopupShown += value;
        remove => UIService.OnPopupShown -= value;
    }

    /// <summary>Raised when the player has opened the chest of a boss.</summary>
    public event Action? OnBossChestCompleted;

    /// <summary>Raised when the player has opened the star chest of the tutorial.</summary>
    public event Action? OnStarChestTutorialCompleted;

    /// <inheritdoc cref="LevelSettlement.LastOutcome"/>
    public LevelOutcome? LastOutcome => Settlement.LastOutcome;

    /// <summary>The current or last opponent.</summary>
    public CharacterProfile? CurrentOpponent => Levels.CurrentOpponent;

    public string MoveListenerType => MoveType.All;

    /// <summary>Whether the match has to wait, because the board's menu is still opening.</summary>
    public bool IsBusy => _isMatchShown && UIService is { IsMenuTransitioning: true, CurrentMenu: GameMenu.Board };

    private int LastWonLevel => PlayerState.NextLevel - 1;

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
        PreMatchService.Prepare(opponent, level);
        UIService.ShowPopup(PopupMenu.PreMatch);
        AvatarService?.ExpectOpponent(opponent);
    }

    /// <inheritdoc cref="LevelStarter.Start"/>
    public void ChallengeCharacter(CharacterProfile opponent) => Levels.Start(opponent);

    /// <summary>Plays the last level again.</summary>
    public void SagaRematch() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(LastOutcome?.Level ?? PlayerState.NextLevel));

    /// <summary>Starts the first level that has not been won yet.</summary>
    public void StartNextLevel() => ChallengeCharacter(SagaService.GetLevelCharacterProfile(PlayerState.NextLevel));

    /// <summary>Opens the map, or starts the next level immediately if there is no map yet.</summary>
    public void OpenMapOrStartNextLevel()
    {
        if (UIService.IsSagaMapUnlocked)
        {
            UIService.GoToMenu(GameMenu.Saga);
            OnLevelIncremented?.Invoke(PlayerState.NextLevel);
            return;
        }
        StartNextLevel();
        Popups.ShowUnlocks();
    }

    /// <summary>
    /// Called when the player leaves the results of a won level. Continues with the map or the next level. If it's time to ask for a rating, does that first.
    /// </summary>
    public void ContinueAfterWin()
    {
        if (RatingService != null && Features.GetFeatureState("rateUsEnable")) RatingService.TryRequestRating(LastWonLevel, OpenMapOrStartNextLevel);
        else OpenMapOrStartNextLevel();
    }

    /// <summary>Called when the player has opened a chest and seen its contents.</summary>
    public void CompleteChest(string chestType)
    {
        if (chestType == "boss") OnBossChestCompleted?.Invoke();
        if (chestType == "tutorialstar") OnStarChestTutorialCompleted?.Invoke();
    }

    /// <summary>Opens the slides that explain all rules.</summary>
    public void ShowHowToPlay() => TutorialService.ShowHowToPlay();

    /// <summary>Returns the last level that the player has won, not the one they are playing.</summary>
    public int GetCurrentSagaLevel() => LastWonLevel;

    /// <summary>Closes a popup because the event that it belongs to has ended.</summary>
    public void PopupTimerExpired(PopupMenu popup)
    {
        if (popup == UIService.CurrentPopup) UIService.GoBackPopup();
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
                if (BoardGameService.VarnoloCoreService?.LastGameMatchData is { } match) Settlement.SettleIfLevel(match, end);
                UIService.GoToMenu(GameMenu.GameOver, transition: ViewTransition.Fade);
                break;
        }
    }

    // The following two methods are called for games on the older board.

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters) => CountGame(parameters.Type);

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        Settlement.SettleIfLevel(results);
        UIService.GoToMenu(GameMenu.GameOver, transition: ViewTransition.Fade);
        gameMode.TableTop?.Hide();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SagaService.Initialize(), TutorialService.Initialize(), GameModeManager.Initialize());
        await Task.WhenAll(Settlement.Initialize(), Popups.Initialize());
        await Transitions.Initialize();
        BoardGameService.RegisterMoveListener(this);
        GameModeManager.AddGameModeListener(this);
        Hooks.OnApplicationQuitEvent += LeaveMatch;
        Own(new Subscription(() => Hooks.OnApplicationQuitEvent -= LeaveMatch));
        UIService.OnMenuChanged += menu =>
        {
            if (menu == GameMenu.Saga) NotifySafely(() => AvatarService?.TransitionToPlayer());
        };
        UIService.OnPopupClosed += () =>
        {
            if (UIService.CurrentMenu == GameMenu.Saga) OnSagaPopUpNext?.Invoke();
        };
    }

    /// <summary>Notifies another part of the game. An exception there must not prevent a match from being started or settled.</summary>
    internal static void NotifySafely(Action notify)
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

    /// <summary>
    /// Completes a match against a bot when the player closes the game, because the last
    /// stones may still be rolling. Against a person, the referee knows the result.
    /// </summary>
    private void LeaveMatch()
    {
        if (BoardGameService is { IsMatchRunning: true, VarnoloCoreService: { LastGameMatchData.MatchParameters.GameMode: GameModeType.PvE } board })
            board.SkipToEnd();
    }

    private void CountGame(GameType type)
    {
        PlayerStats.UpdateLastGameModePlayed($"{type}");
        if (type is GameType.PvP or GameType.PwF) PlayerStats.UpdateGamePlayedCount($"{type}");
    }
}
