using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Ads;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;

namespace Varnolo.LegacyBoard;

/// <summary>The local player's game on the older board, against a bot or an online opponent.</summary>
internal sealed partial class Duel : GameMode
{
    /// <summary>The pause before the stones fall, during which players see the empty board.</summary>
    private const float SetUpSeconds = .6f;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial InterstitialControl Interstitials { get; }
    [Injected] private partial OnlineStakes Stakes { get; }

    /// <summary>Whether a game has been played since the board was last reset.</summary>
    private bool _isBoardUsed;
    private bool _isDisconnected;
    private double _startTime;
    private Rank _startRank;

    /// <summary>Whether the opponent plays on another machine.</summary>
    public bool IsRemoteGame { get; set; }

    public IController? Opponent { get; private set; }
    public Profile? OpponentProfile => Opponent?.Profile;

    private IPlayer LocalPlayer => Board.GetPlayerControlledPlayer() ?? throw new InvalidOperationException("[Duel] There is no player on this machine");

    /// <summary>Whether the player has started an online game. If no opponent was found for it, they play against a bot here.</summary>
    private bool WasStartedOnline => Parameters.Type is GameType.PvP or GameType.PwF;

    public override void SetAIOpponent(CharacterProfile opponent)
    {
        IsRemoteGame = false;
        SetOpponent(GetOpponentOf(LocalPlayer).SetAIController(), opponent);
    }

    public override void SetPvpOpponent(PvpOpponentProfile opponent)
    {
        IsRemoteGame = true;
        SetOpponent(GetOpponentOf(LocalPlayer).SetPvpOpponentController(), opponent);
    }

    /// <summary>Ends the game because the local player has lost the connection.</summary>
    public void Disconnect()
    {
        _isDisconnected = true;
        QuitGame();
    }

    /// <summary>Ends the game because a player has left. The other player wins.</summary>
    public void Forfeit(IPlayer player)
    {
        if (!InGame) return;
        Forfeiter = player;
        EndGame();
    }

    public override void QuitGame()
    {
        if (!InGame) return;
        // A player who has already won keeps the win, even if they leave before it's shown.
        if (Board.Victor is { } victor)
        {
            SetWinner(victor);
            return;
        }
        Forfeiter = LocalPlayer;
        // Aborting an online match ends it for both players and sets the opponent as the winner.
        if (IsRemoteGame) Board.NetworkedGameManager.AbortGame();
        else EndGame();
    }

    protected override void OnEnable()
    {
        if (!_isBoardUsed) return;
        _isBoardUsed = false;
        RecycleGame().LogFailure("[GameMode] Could not reset the board for the next game");
    }

    protected override void OnStartGame()
    {
        UIService.GoToMenu(GameMenu.Board);
        _isBoardUsed = true;
        _startTime = Stage.Clock.UnscaledTime;
        if (FindEquippedBoard() is { } look) Board.BoardSprite = look.Slab;
        TableTop?.Show();
        Board.NetworkedGameManager.StartGame(Parameters);
        StopRoutines();
        StartRoutine(SetUp());
    }

    protected override void OnEndGame()
    {
        // If the player leaves during setup, don't let the game start.
        StopRoutines();
        // Otherwise, both players would also draw the same numbers after the duel, for example for their chests.
        if (WasStartedOnline) Random.InitState(System.Random.Shared.Next());
        if (Forfeiter != null) Victor = GetOpponentOf(Forfeiter);

        // Some listeners change the results before the others are notified of them.
        var results = GameModeManager.TriggerGameResultPreparationListeners(PrepareGameResults());
        // While these listeners are notified, this is still the current game.
        GameModeManager.TriggerGameModeEndListeners(this, results);
        GameModeManager.EndCurrentGameMode(results);
        PlayerState.ScheduleSave();
        if (WasStartedOnline && !Features.GetFeatureState("postRewardAdFlow"))
            Interstitials.ShowAfterDuel().LogFailure("[Duel] Could not show the interstitial");

        // The board isn't one of the listeners, so it's notified separately.
        Board.NetworkedGameManager.OnGameModeEnd(this, results);
    }

    protected override void OnRecycle()
    {
        base.OnRecycle();
        StopRoutines();
        _isDisconnected = false;
    }

    private void SetOpponent(IController controller, Profile profile)
    {
        Opponent = controller;
        controller.Profile = profile;
    }

    private IPlayer GetOpponentOf(IPlayer player) => Board.Players.First(other => other != player);

    /// <summary>Returns the board that the player has chosen, or null if they can't choose one yet.</summary>
    private BoardLook? FindEquippedBoard()
    {
        if (!Features.GetFeatureState("collectionViewEnable")) return null;
        var equippedId = Wallet.GetEquippedId(WalletConst.BoardCosmeticID);
        return Array.Find(BoardLook.All, look => look.Id == equippedId);
    }

    private IEnumerator SetUp()
    {
        yield return Wait.Seconds(SetUpSeconds);
        Play();
    }

    private void Play()
    {
        // Both machines must draw the same random numbers.
        if (WasStartedOnline) Random.InitState(Random.SeedFrom(Parameters.MatchConfig.MatchId ?? ""));
        GameModeManager.TriggerGameModeStartListeners(this, Parameters);
        Board.TurnManager.StartTurns(Parameters);
        _startTime = Stage.Clock.UnscaledTime;
        _startRank = FindBestRank();
    }

    /// <summary>Returns the best rank that the player has reached in this level so far.</summary>
    private Rank FindBestRank()
    {
        var isLevel = Parameters.Type == GameType.Saga;
        if (isLevel && Parameters.Node.NodeManager is CharacterNodeManager progress && OpponentProfile is CharacterProfile opponent)
            return (Rank)progress.GetStars(opponent.Level);
        return Rank.None;
    }

    private GameResults PrepareGameResults()
    {
        var winner = Victor?.GetResults() ?? default;
        // This is only a forecast. The cloud settles the duel and may decide differently.
        var (trophies, coins) = Parameters.Type == GameType.PvP
            ? Stakes.PredictOutcome(isWon: winner.Profile == CharacterManager.Player, OpponentProfile?.Trophies ?? 0)
            : default;
        return new()
        {
            Parameters = Parameters,
            Winner = winner,
            Losers = [.. Board.Players.Where(player => player != Victor).Select(static player => player.GetResults())],
            StartRank = _startRank,
            Target = Board.Target,
            Round = Board.Round,
            TrophiesEarned = trophies,
            CoinsEarned = coins,
            TimeTaken = (float)(Stage.Clock.UnscaledTime - _startTime),
            IsForfeited = Forfeiter != null,
            Forfeiter = Forfeiter?.GetResults(),
            IsDisconnected = _isDisconnected,
            IsTimedOut = Forfeiter != null && Board.HasTimedOut(Forfeiter),
            NumberOfTurns = Board.TurnManager.GetNumberOfTurns(),
        };
    }
}
