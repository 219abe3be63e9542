namespace Varnolo.Match.Duels;

/// <summary>
/// One player's end of the connection to the referee. Sends the player's own moves, which are already shown, and passes on the referee's
/// entries in order, even if they arrive late, twice or in a different order. Works without a board or a cloud.
/// </summary>
public sealed class DuelClient(DuelTerms terms, string player)
{
    private readonly List<DuelAction> _record = [];
    private readonly Dictionary<int, DuelAction> _earlyActions = [];

    // The player's own moves that are shown, but not yet recorded by the referee.
    private readonly List<DuelAction> _unconfirmedMoves = [];
    private DuelAction? _pendingReport;

    /// <summary>Raised to send an action to the referee, with the number it should get.</summary>
    public event Action<int, DuelAction>? OnSend;

    /// <summary>Raised when the board must show an action that it doesn't show yet.</summary>
    public event Action<DuelAction>? OnShow;

    /// <summary>Raised when the board shows moves that don't count. <see cref="Replay()"/> returns the actual position.</summary>
    public event Action? OnCorrect;

    /// <summary>The number of the next action that is expected from the referee.</summary>
    public int Next => _record.Count;

    /// <summary>Whether the referee has recorded any action of this player, even if it is only a missed turn.</summary>
    public bool HadTurn => _record.Exists(action => action.Player == player);

    /// <summary>Whether the board shows moves that the referee hasn't recorded yet.</summary>
    public bool HasUnconfirmedMoves => _unconfirmedMoves.Count > 0;

    /// <summary>The number that a report should get: the one after the unconfirmed moves.</summary>
    private int ReportNumber => Next + _unconfirmedMoves.Count;

    /// <summary>Whether the player has won, provided that the referee accepts all moves on the board.</summary>
    public bool HasWon
    {
        get
        {
            var board = Replay();
            foreach (var action in _unconfirmedMoves) board.TryPlay(action);
            return board.Winner == player;
        }
    }

    /// <summary>Whether the referee has yet to confirm that the turn's time is up.</summary>
    public bool IsTimingOut => _pendingReport is { Kind: DuelActionKind.TimedOut };

    /// <summary>The moves that the referee hasn't recorded yet. The first one should get the number <see cref="Next"/>.</summary>
    public IReadOnlyList<DuelAction> UnconfirmedMoves => _unconfirmedMoves;

    /// <summary>Called when the player has moved and the board shows it.</summary>
    public void MoveOwn(DuelAction action)
    {
        _unconfirmedMoves.Add(action);
        OnSend?.Invoke(Next + _unconfirmedMoves.Count - 1, action);
    }

    /// <summary>
    /// Reports something that only the referee can decide: that a turn's time is up, or that a player has left. It isn't
    /// shown until the referee has recorded it.
    /// </summary>
    public void Report(DuelAction action)
    {
        _pendingReport = action;
        OnSend?.Invoke(ReportNumber, action);
    }

    /// <summary>Called when the referee has recorded an action.</summary>
    public void OnAction(int number, DuelAction action)
    {
        if (number < Next) return;
        _earlyActions[number] = action;
        while (_earlyActions.Remove(Next, out var next)) AddToRecord(next);
    }

    /// <summary>Called when the referee has refused an action.</summary>
    public void OnRefused(int number)
    {
        if (number < Next) return;
        var isReport = number >= ReportNumber;
        if (isReport)
        {
            _pendingReport = null;
            return;
        }
        // Later moves depend on the refused one.
        TakeBackUnconfirmedMoves();
    }

    /// <summary>Called when the connection is back. Resends everything that may have been lost; the referee ignores duplicates.</summary>
    public void OnReconnected()
    {
        for (var i = 0; i < _unconfirmedMoves.Count; i++) OnSend?.Invoke(Next + i, _unconfirmedMoves[i]);
        if (_pendingReport != null) OnSend?.Invoke(ReportNumber, _pendingReport);
    }

    /// <summary>Returns the current position, replayed from the beginning without raising events.</summary>
    public DuelBoard Replay() => Replay(new(terms, player));

    /// <param name="board">A board on which nothing has been played yet.</param>
    public DuelBoard Replay(DuelBoard board)
    {
        foreach (var action in _record) board.TryPlay(action);
        return board;
    }

    private void AddToRecord(DuelAction action)
    {
        _record.Add(action);
        // A report is about the position at that time, which this action has changed.
        _pendingReport = null;
        if (_unconfirmedMoves.Count == 0)
        {
            OnShow?.Invoke(action);
            return;
        }
        var isAlreadyShown = _unconfirmedMoves[0] == action;
        if (isAlreadyShown) _unconfirmedMoves.RemoveAt(0);
        else TakeBackUnconfirmedMoves();
    }

    private void TakeBackUnconfirmedMoves()
    {
        _unconfirmedMoves.Clear();
        OnCorrect?.Invoke();
    }
}
