using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Games;

/// <summary>
/// Launches games on either board, and then follows those on the older board, where they are called game modes. Matches on the newer board are followed with
/// move listeners.
/// </summary>
public sealed partial class GameModeManager() : BaseService(autoInitialize: false), IGameStarter
{
    private readonly GameListeners<GameModeListener> _modeListeners = new();
    private readonly List<GameResults> _gameHistory = [];

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial UIService UIService { get; }

    public bool IsInGame => CurrentGameMode != null || BoardGameService.IsMatchRunning;

    /// <summary>The level that is being played on either board. After a match on the newer board, the level stays until the next match. Null for other games.</summary>
    public int? CurrentLevel => LevelOnOlderBoard ?? LevelOnNewerBoard;

    private int? LevelOnOlderBoard => CurrentGameMode?.Parameters is { Type: GameType.Saga, Level: > 0 and var level } ? level : null;

    private int? LevelOnNewerBoard =>
        BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters.Metadata is PvEMatchMetadata { SagaLevel: > 0 and var level } ? level : null;

    private bool UsesNewerBoard => Features.GetFeatureState("boardRebuild");

    /// <summary>Starts a level by its number. Only the newer board can do that.</summary>
    public bool LaunchGameMode(int level, string playerId, CharacterProfile opponent)
    {
        if (UsesNewerBoard) return BoardGameService.StartMatch(level, playerId, opponent.PlayerId);
        // On the older board, this always fails. "levelParamRework" only determines how that is reported.
        if (!Features.GetFeatureState("levelParamRework"))
            throw new InvalidOperationException("LaunchGameMode(level, playerId, opponentId) requires boardRebuild or levelParamRework feature flag to be enabled");
        Log.Error($"[GameModeManager] Cannot start level {level}: \"levelParamRework\" requires \"boardRebuild\", which is off");
        return false;
    }

    /// <summary>Starts a game against a bot.</summary>
    public bool LaunchGameMode(GameParameters parameters, CharacterProfile opponent) => Launch(parameters, game => game.SetAIOpponent(opponent));

    /// <summary>Starts a game against an opponent on another machine.</summary>
    public bool LaunchGameMode(GameParameters parameters, PvpOpponentProfile opponent) => Launch(parameters, game => game.SetPvpOpponent(opponent));

    /// <summary>Starts a game on the current board.</summary>
    /// <param name="setOpponent">Sets the opponent on the older board. The newer board takes them from the parameters.</param>
    internal bool Launch(GameParameters parameters, Action<GameMode> setOpponent)
    {
        if (UsesNewerBoard) return BoardGameService.StartMatch(parameters);
        if (GameModeSet?.GameModes is not [var gameMode, ..])
        {
            Log.Error($"[GameModeManager] A {parameters.Type} game cannot start: \"boardRebuild\" is off, but the older board is not available");
            return false;
        }
        setOpponent(gameMode);
        GameModeSet.Launch(gameMode, parameters);
        UIService.GoToMenu(GameMenu.Board);
        return true;
    }

    protected override Task OnInitialize() => Features.Initialize();

    // Everything below is only about games on the older board.

    public interface GameModeListener
    {
        void OnGameModeStart(GameMode gameMode, GameParameters parameters);
        void OnGameModeEnd(GameMode gameMode, GameResults results);
    }

    /// <summary>Can change the parameters of a game before it starts.</summary>
    public interface GameParametersPreparationListener
    {
        GameParameters OnGameParametersPreparation(GameParameters parameters);
    }

    /// <summary>Can change the results of a game before anything else uses them.</summary>
    public interface GameResultPreparationListener
    {
        GameResults OnGameResultPreparation(GameResults results);
    }

    /// <summary>The game modes, or null while the older board doesn't exist.</summary>
    public GameModeSet? GameModeSet { get; set; }

    /// <summary>The game mode that is being played, or null.</summary>
    public GameMode? CurrentGameMode { get; internal set; }
    public GameMode? PreviousGameMode { get; private set; }

    /// <summary>The results of the last game, or null before the first one has ended.</summary>
    public GameResults? LastGameResults { get; private set; }

    /// <summary>All games that have ended, oldest first.</summary>
    public IReadOnlyList<GameResults> GameHistory => _gameHistory;

    internal GameListeners<GameParametersPreparationListener> ParametersListeners { get; } = new();
    internal GameListeners<GameResultPreparationListener> ResultListeners { get; } = new();

    public bool IsGameType(GameType type) => CurrentGameMode?.Parameters.Type == type;

    /// <param name="condition">Selects the games to notify the listener about. Null selects all.</param>
    public void AddGameModeListener(GameModeListener listener, GameParametersCondition? condition = null) => _modeListeners.Add(listener, condition);
    public void RemoveGameModeListener(GameModeListener listener) => _modeListeners.Remove(listener);

    /// <inheritdoc cref="AddGameModeListener"/>
    public void AddGameResultPreparationListener(GameResultPreparationListener listener, GameParametersCondition? condition = null) =>
        ResultListeners.Add(listener, condition);

    /// <summary>Returns the parameters with the changes of all listeners.</summary>
    public GameParameters TriggerGameParametersPreparationListeners(GameParameters parameters)
    {
        foreach (var listener in ParametersListeners.For(parameters)) parameters = listener.OnGameParametersPreparation(parameters);
        return parameters;
    }

    public void TriggerGameModeStartListeners(GameMode gameMode, GameParameters parameters)
    {
        foreach (var listener in _modeListeners.For(parameters)) listener.OnGameModeStart(gameMode, parameters);
    }

    /// <summary>Returns the results with the changes of all listeners.</summary>
    public GameResults TriggerGameResultPreparationListeners(GameResults results)
    {
        foreach (var listener in ResultListeners.For(results.Parameters)) results = listener.OnGameResultPreparation(results);
        return results;
    }

    /// <summary>Notifies all listeners of the end of a game. If one of them fails, the others must still save what the player has earned.</summary>
    public void TriggerGameModeEndListeners(GameMode gameMode, GameResults results)
    {
        LastGameResults = results;
        foreach (var listener in _modeListeners.For(results.Parameters))
        {
            try
            {
                listener.OnGameModeEnd(gameMode, results);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[GameModeManager] {listener.GetType().Name} failed at the end of a game");
            }
        }
    }

    /// <summary>Records that a game has ended. Its listeners have already been notified.</summary>
    public void EndCurrentGameMode(GameResults results)
    {
        _gameHistory.Add(results);
        PreviousGameMode = CurrentGameMode;
        CurrentGameMode = null;
    }
}
