using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Applies the moves of both players to the board's state. In an online game, exchanges them with the opponent's machine,
/// and notices when either player has left.
/// </summary>
internal sealed class MoveExchange(BoardFlow flow)
{
    /// <summary>Null between games.</summary>
    private NetworkedGameModule<BoardState, BoardMove>? _module;

    /// <summary>Adds a value to crash reports under a key. Called with the last board and the last move.</summary>
    public Action<string, string>? AddToCrashReports { get; set; }

    /// <summary>Raised when a move has been applied to the state, whoever made it.</summary>
    public event Action<StateDiff<BoardState, BoardMove>>? OnMove;

    /// <summary>Raised when the opponent's machine has sent a move that the rules don't allow.</summary>
    public event Action? OnInvalidMove;

    /// <summary>Raised when the opponent on another machine has left an undecided game.</summary>
    public event Action? OnOpponentLeft;

    /// <summary>Raised when the opponent still hasn't moved some time after their turn ran out.</summary>
    public event Action? OnOpponentSilent;

    /// <summary>Raised when this machine has lost its connection during an undecided game.</summary>
    public event Action? OnDisconnected;

    public void Begin(BoardRules rules, GameTerms terms)
    {
        _module = new(rules, flow.LocalPlayer.Id, terms.Network, AddToCrashReports)
        {
            RoundLength = TimeSpan.FromSeconds(terms.TimePerTurn),
            DisconnectBuffer = TimeSpan.FromSeconds(terms.Match.DisconnectBufferSeconds),
        };
        _module.OnMoveTriggered += diff => OnMove?.Invoke(diff);
        _module.OnOpponentAborted += ReportOpponentLeft;
        _module.OnOpponentDisconnected += () => OnOpponentSilent?.Invoke();
        _module.OnLocalPlayerDisconnected += ReportDisconnected;
        _module.OnStateSyncError += (_, move) =>
        {
            Log.Error($"[BoardFlow] {move.PlayerId} sent an invalid move: {move.ToJson()}");
            OnInvalidMove?.Invoke();
        };
    }

    public void BeginRound(MatchConfig match, BoardState state)
    {
        _module!.GameEnded();
        _module.StartGame(match, state);
    }

    /// <summary>Expects the active player's move within their time.</summary>
    public void BeginTurn(TurnClock clock)
    {
        if (clock.HasTimeLimit) _module!.StartDisconnectTimeout(TimeSpan.FromSeconds(Math.Min(clock.Remaining, clock.TimePerTurn)));
    }

    public void End()
    {
        _module?.GameEnded();
        _module = null;
    }

    /// <summary>Applies a move made on this machine. Returns false if the rules don't allow it.</summary>
    public bool Submit(BoardMove move) => _module?.SubmitMove(move) == true;

    /// <summary>Replaces the board after a change that wasn't a move.</summary>
    public void ReplaceBoard(BoardState state) => _module?.OverrideLocalState(state);

    /// <summary>Informs the opponent's machine that the local player is leaving.</summary>
    public void Abort() => _module?.AbortMatch();

    /// <summary>Called when the opponent has left. If the game is already decided, that doesn't change the result.</summary>
    public void ReportOpponentLeft()
    {
        if (flow.Standings.Victor == null) OnOpponentLeft?.Invoke();
    }

    /// <summary>Called when this machine has lost its connection. If the game is already decided, that doesn't change the result.</summary>
    public void ReportDisconnected()
    {
        if (flow.Standings.Victor == null) OnDisconnected?.Invoke();
    }
}
