using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Games;

/// <summary>
/// A way to play on the older board. Starts games, ends them when there is
/// a winner or the player quits, and resets the board for the next one.
/// </summary>
public abstract partial class GameMode : StageletServiceReceiver
{
    /// <summary>A component that is reset before each game.</summary>
    public interface Recyclable
    {
        /// <summary>Completes when the component has been reset.</summary>
        Task OnRecycle();
    }

    public int MaxRematches { get; init; }

    public ITableTop? TableTop { get; private set; }
    public IBoard Board { get; private set; } = null!;

    /// <summary>The parameters of the current or last game.</summary>
    public GameParameters Parameters { get; private set; } = new();

    public bool InGame { get; private set; }

    /// <summary>The number of rematches since the last new game.</summary>
    public int Rematches { get; private set; }

    public IPlayer? Victor { get; protected set; }
    public IPlayer? Forfeiter { get; protected set; }

    [Injected] protected partial GameModeManager GameModeManager { get; }

    /// <summary>Adds a computer opponent.</summary>
    public abstract void SetAIOpponent(CharacterProfile opponent);

    /// <summary>Adds an opponent who plays on another machine.</summary>
    public abstract void SetPvpOpponent(PvpOpponentProfile opponent);

    public abstract void QuitGame();

    /// <summary>Starts a game that isn't a rematch.</summary>
    public void StartNewGame(GameParameters parameters)
    {
        Rematches = 0;
        StartGame(parameters);
    }

    /// <summary>Starts a new game or a rematch on a board that has already been reset.</summary>
    public void StartGame(GameParameters parameters)
    {
        GameModeManager.CurrentGameMode = this;
        Parameters = GameModeManager.TriggerGameParametersPreparationListeners(parameters with { GameId = Guid.NewGuid().ToString() });
        InGame = true;
        OnStartGame();
    }

    /// <summary>Resets the board, and starts a rematch.</summary>
    public void Restart(GameParameters parameters)
    {
        Rematches++;
        ResetAndStart(() => StartGame(parameters));
    }

    public int GetRemainingRematches() => Math.Max(0, MaxRematches - Rematches);

    public void SetWinner(IPlayer winner)
    {
        if (!InGame) return;
        Victor = winner;
        EndGame();
    }

    /// <summary>Ends the game. Does nothing if it has already ended.</summary>
    public void EndGame()
    {
        if (!InGame) return;
        InGame = false;
        OnEndGame();
    }

    /// <summary>Resets the board: this game mode, and all components below its node.</summary>
    public Task RecycleGame() => RecycleGame(Node, except: []);

    /// <param name="except">Components of exactly these types are not reset.</param>
    public async Task RecycleGame(Stagenode parent, IReadOnlyCollection<Type> except)
    {
        Log.Info("Recycled game");
        OnRecycle();
        await Task.WhenAll(parent.AllBelow<Recyclable>()
            .Where(component => !except.Contains(component.GetType()))
            .Select(static component => component.OnRecycle())
            .ToArray());
    }

    protected abstract void OnStartGame();
    protected abstract void OnEndGame();

    /// <summary>Resets this game mode itself.</summary>
    protected virtual void OnRecycle()
    {
        Victor = null;
        Forfeiter = null;
    }

    protected override void Awake()
    {
        base.Awake();
        TableTop = Node.AllBelow<ITableTop>(onlyActive: false).FirstOrDefault();
        Board = Node.AllBelow<IBoard>(onlyActive: false).First();
        Board.GameMode = this;
    }

    /// <summary>Resets all components and then runs the action.</summary>
    internal void ResetAndStart(Action start)
    {
        Run().LogFailure("[GameMode] Could not reset the board for the next game");

        async Task Run()
        {
            await RecycleGame();
            if (!IsDestroyed) start();
        }
    }
}
