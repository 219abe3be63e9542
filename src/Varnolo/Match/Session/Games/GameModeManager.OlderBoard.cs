namespace Varnolo.Match.Session.Games;

// Follows the games on the older board, where they are called game modes.
public sealed partial class GameModeManager
{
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

    private readonly GameListeners<GameModeListener> _modeListeners = new();
    private readonly List<GameResults> _gameHistory = [];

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
