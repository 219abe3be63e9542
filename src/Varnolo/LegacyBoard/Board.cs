using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard.Flow;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Stars;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Navigation;

namespace Varnolo.LegacyBoard;

/// <summary>
/// The older board. It prepares a game, updates it every frame, and connects its main parts: the <see cref="GameMode"/> starts and ends a game, the
/// <see cref="Flow"/> plays it by the rules, and the <see cref="Animator"/> shows it.
/// </summary>
internal sealed partial class Board : StageletServiceReceiver, IBoard, ITurnManager, INetworkedGameManager, GameMode.Recyclable
{
    private readonly Player[] _players;
    private readonly AIFailure _stuckBotLogger;

    /// <summary>The online match, or null if both players are on this machine.</summary>
    private OlderPvPMatchService? _onlineMatch;

    // The terms of a game.
    [Injected] private partial ILevelParametersConfigProvider LevelParameters { get; }
    [Injected] private partial IBoardRulesUnlockConfigDataProvider RuleUnlocks { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial IGeneralConfigProvider General { get; }

    // The player, and what they can buy during a game.
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial IKeepPlayingService? KeepPlaying { get; }
    [Injected] private partial BoosterPurchaseService Purchases { get; }
    [Injected] private partial UIService UIService { get; }

    /// <summary>Pauses games. It also runs the matches on the newer board.</summary>
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private Player LocalPlayer => _players[0];
    private Player Opponent => _players[1];

    /// <summary>The current game, against a bot or an online opponent.</summary>
    private Duel? CurrentDuel => GameMode as Duel;

    public Board(BoardAnimator animator)
    {
        Animator = animator;
        Flow = new(animator);
        _stuckBotLogger = new(Flow, isRematch: () => GameMode is { Rematches: > 0 });
        _players = [new(Flow, 0), new(Flow, 1)];
        Flow.SetPlayers(_players[0], _players[1]);
        animator.OnLidTapped += Resume;
        // Only the game mode ends a game, whatever the reason. It then calls OnGameModeEnd.
        Flow.OnWon += winner => GameMode?.SetWinner(winner);
        Flow.OnGivenUp += () => GameMode?.QuitGame();
        Flow.Exchange.OnOpponentLeft += () => CurrentDuel?.Forfeit(Opponent);
        Flow.Exchange.OnDisconnected += () => CurrentDuel?.Disconnect();

        Flow.Exchange.OnOpponentSilent += () => _onlineMatch?.ReportSilence().LogFailure("[Board] Could not report to the referee that the opponent is silent");
    }

    public BoardAnimator Animator { get; }
    public BoardFlow Flow { get; }
    public GameMode? GameMode { get; set; }
    /// <summary>The slab of the board that the player has chosen, or null to use the level's board.</summary>
    public Sprite? BoardSprite { get; set; }

    /// <summary>Whether the game is paused. Levels pause while the player is away, but duels never do, not even against a bot.</summary>
    public bool IsPaused => GameMode is { InGame: true, Parameters.Type: GameType.Saga } && BoardGameService.IsPlayerAway;

    public int Target => Flow.Standings.Target;
    public int Round => Flow.Standings.Round + 1;
    public IPlayer? Victor => Flow.Standings.Victor;

    // Game modes ask for these two separately, but the board does both jobs itself.
    public ITurnManager TurnManager => this;
    public INetworkedGameManager NetworkedGameManager => this;

    public (float Remaining, float Whole)? TurnTime =>
        Flow is { IsPlaying: true, Clock: { HasTimeLimit: true } clock } ? (clock.DisplayedTime, clock.TimePerTurn) : null;
    public bool IsOwnTurn => Flow.IsOwnTurn;
    IReadOnlyList<IPlayer> IBoard.Players => _players;

    /// <summary>Raised when the board has been created and both players are known.</summary>
    public event Action<GameParameters>? OnGameStarted;

    /// <summary>Raised when a popup closes, because the player may have bought powerups in it.</summary>
    public event Action? OnPowerupsChanged;

    /// <summary>Set by the display in which the player selects powerups. Returns whether one was selected.</summary>
    public Func<bool>? DeselectPowerup { get; set; }

    public bool TryDeselectPowerup() => DeselectPowerup?.Invoke() == true;

    /// <summary>Resumes a paused level.</summary>
    public void Resume() => BoardGameService.IsPaused = false;

    /// <summary>Opens the popup that sells more of a boost that has run out.</summary>
    public void OfferBoost(string boost)
    {
        Purchases.SetBoosterPurchaseSource(boost, "GamePlay");
        UIService.ShowPopup(PopupMenu.BoosterPurchasePopup);
    }

    /// <summary>The opponent's name. Bots use a different one when they play online.</summary>
    public string OpponentName
    {
        get
        {
            if (GameMode?.Parameters.OpponentName is { } name) return name;
            var profile = Opponent.Controller.Profile;
            return profile is CharacterProfile bot ? bot.ChallengerName : profile.Username;
        }
    }

    public IPlayer? GetPlayerControlledPlayer() => Array.Find(_players, static player => player.IsPlayerControlled);

    public bool HasTimedOut(IPlayer player) => player == LocalPlayer ? Flow.Clock.HasForfeited : Flow.Clock.IsOpponentLate;

    public int GetNumberOfTurns() => Flow.NumberOfTurns;

    /// <summary>Prepares the players and the empty board. The game begins after a short pause, with <see cref="StartTurns"/>.</summary>
    public void StartGame(GameParameters parameters)
    {
        LocalPlayer.Controller.Profile = CharacterManager.Player;
        _onlineMatch = CreateOnlineMatch(parameters.Terms);
        BoardGameService.RegisterPvPMatchService(_onlineMatch);
        foreach (var player in _players) player.Stock = _onlineMatch?.GetPowerups(player) ?? CreatePowerupStock(player.Controller.Profile, parameters);
        // The player's own board takes precedence over the level's. Every board has a different slab.
        var chosenLook = Array.Find(BoardLook.All, look => look.Slab == BoardSprite);
        var look = chosenLook ?? BoardLook.Find(parameters.BoardID ?? "");
        Animator.PlayerSide = parameters.MatchConfig.Player2Id == LocalPlayer.Id ? 1 : 0;
        Animator.CreateBoard(look, parameters.PlayerStoneID, parameters.OpponentStoneID, Math.Max(1, parameters.RoundBased.Rounds));
        OnGameStarted?.Invoke(parameters);
    }

    /// <summary>Begins the game on the prepared board.</summary>
    public void StartTurns(GameParameters parameters)
    {
        var canContinue = parameters.Purchasing.EndGamePurchasing && parameters.Level >= GameParameterOperations.FirstLevelWithKeepPlaying;
        var stats = new GameStatManager(CharacterManager.Player.GameStats);
        Flow.LastChance = canContinue && KeepPlaying != null ? new LastChance(KeepPlaying, stats) : null;
        Flow.Begin(CreateTerms(parameters));
        _onlineMatch?.StartMatch();
    }

    /// <summary>Lets the opponent win, because the player leaves.</summary>
    public void AbortGame()
    {
        // Before the game begins on the board, only the online match can tell the opponent.
        if (Flow.IsPlaying) Flow.Exchange.Abort();
        else _onlineMatch?.Leave(LocalPlayer.Id).LogCloudFailure("[Board] Could not tell the opponent that this player has left");
        GameMode?.SetWinner(Opponent);
    }

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        Flow.End();
        SaveGame.ScheduleSave();
    }

    public Task OnRecycle()
    {
        Flow.End();
        return Task.CompletedTask;
    }

    protected override void Start()
    {
        LocalPlayer.Controller.Profile = CharacterManager.Player;
        Flow.Exchange.AddToCrashReports = CrashReporter.SetCustomKey;
        UIService.OnPopupClosed += NotifyPowerupsChanged;
        Hooks.OnApplicationQuitEvent += SetWinnerOnQuit;
        Own(new Subscription(() => UIService.OnPopupClosed -= NotifyPowerupsChanged), new Subscription(() => Hooks.OnApplicationQuitEvent -= SetWinnerOnQuit));

        void NotifyPowerupsChanged() => OnPowerupsChanged?.Invoke();
    }

    protected override void Update()
    {
        Animator.IsCovered = IsPaused;
        if (IsPaused) return;
        _onlineMatch?.Update(Stage.Clock.Delta);
        Flow.Update(Stage.Clock.Delta);
        _stuckBotLogger.Update(Stage.Clock.Delta);
    }

    /// <summary>Creates the connection to an opponent on another machine. Returns null if there is none.</summary>
    private OlderPvPMatchService? CreateOnlineMatch(DuelTerms? terms)
    {
        var isOnline = CurrentDuel is { IsRemoteGame: true };
        return isOnline && terms is { IsForOlderBoard: true } ? new OlderPvPMatchService(Cloud, terms, Flow) : null;
    }

    /// <summary>
    /// Sets the winner if the player closes the game while the last stones are still moving. In online games, the referee does that.
    /// </summary>
    private void SetWinnerOnQuit()
    {
        if (_onlineMatch == null && Flow.Standings.Victor is { } victor) GameMode?.SetWinner(victor);
    }
}
