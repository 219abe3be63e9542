using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Games;

/// <summary>A way to play on the older board: begins games, ends them by a winner or by quitting, and clears up for the next one.</summary>
public abstract partial class GameMode : StageletServiceReceiver
{
    /// <summary>A component that is made as new before each game.</summary>
    public interface Recyclable
    {
        /// <summary>Ends when it is.</summary>
        Task OnRecycle();
    }

    public int MaxRematches { get; init; }

    public ITableTop? TableTop { get; private set; }
    public IBoard Board { get; private set; } = null!;

    /// <summary>Those of the current game, or of the last one.</summary>
    public GameParameters Parameters { get; private set; } = new();

    public bool InGame { get; private set; }

    /// <summary>Games played again since the last new one.</summary>
    public int Rematches { get; private set; }

    public IPlayer? Victor { get; protected set; }
    public IPlayer? Forfeiter { get; protected set; }

    [Injected] protected partial GameModeManager GameModeManager { get; }

    /// <summary>Puts a computer opponent on the other side.</summary>
    public abstract void SetAIOpponent(CharacterProfile opponent);

    /// <summary>Puts somebody there who plays on a far machine.</summary>
    public abstract void SetPvpOpponent(PvpOpponentProfile opponent);

    public abstract void QuitGame();

    public void StartNewGame(GameParameters parameters)
    {
        Rematches = 0;
        StartGame(parameters);
    }

    public void StartGame(GameParameters parameters)
    {
        GameModeManager.CurrentGameMode = this;
        Parameters = GameModeManager.TriggerGameParametersPreparationListeners(parameters with { GameId = Guid.NewGuid().ToString() });
        InGame = true;
        OnStartGame();
    }

    /// <summary>Plays once more.</summary>
    public void Restart(GameParameters parameters)
    {
        Rematches++;
        StartRecycled(() => StartGame(parameters));
    }

    public int GetRemainingRematches() => Math.Max(0, MaxRematches - Rematches);

    public void SetWinner(IPlayer winner)
    {
        if (!InGame) return;
        Victor = winner;
        EndGame();
    }

    /// <summary>A game ends once, whoever says so.</summary>
    public void EndGame()
    {
        if (!InGame) return;
        InGame = false;
        OnEndGame();
    }

    /// <summary>Makes all below this node as new.</summary>
    public Task RecycleGame() => RecycleGame(Node, []);

    /// <param name="except">Components of exactly these types stay as they are.</param>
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

    /// <summary>Begins as soon as everything is as new.</summary>
    internal void StartRecycled(Action start)
    {
        Recycle().LogFailure("[GameMode] The board could not be cleared for the next game");

        async Task Recycle()
        {
            await RecycleGame();
            if (!IsDestroyed) start();
        }
    }
}
