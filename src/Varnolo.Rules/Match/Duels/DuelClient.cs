namespace Varnolo.Match.Duels;

/// <summary>
/// One player's end of the connection to the referee. The player's own moves are shown at once and sent. The referee's
/// entries can arrive in any order, late or twice, and are passed on in order. It depends on neither a board nor a cloud.
/// </summary>
public sealed class DuelClient(DuelTerms terms, string player)
{
    private readonly List<DuelAction> _record = [];
    private readonly Dictionary<int, DuelAction> _early = [];

    // Already shown, but not yet recorded by the referee.
    private readonly List<DuelAction> _own = [];
    private DuelAction? _report;

    /// <summary>Raised to send an action to the referee, with the number it should get.</summary>
    public event Action<int, DuelAction>? OnSend;

    /// <summary>Raised when the board must show an action that it doesn't show yet.</summary>
    public event Action<DuelAction>? OnShow;

    /// <summary>Raised when the board shows moves that don't count. <see cref="Replay()"/> returns the actual position.</summary>
    public event Action? OnCorrect;

    /// <summary>The number of the next action that hasn't arrived here.</summary>
    public int Next => _record.Count;

    /// <summary>Whether the referee has recorded any action of this player.</summary>
    public bool HadTurn => _record.Exists(action => action.Player == player);

    /// <summary>Whether the board shows moves that the referee hasn't recorded yet.</summary>
    public bool IsWaiting => _own.Count > 0;

    /// <summary>Whether the player has won, provided that the referee accepts all moves on the board.</summary>
    public bool HasWon
    {
        get
        {
            var board = Replay();
            foreach (var action in _own) board.TryPlay(action);
            return board.Winner == player;
        }
    }

    /// <summary>Whether the referee has yet to confirm that the turn's time is up.</summary>
    public bool IsTimingOut => _report is { Kind: DuelActionKind.TimedOut };

    /// <summary>The moves that the referee hasn't recorded yet. The first one should get the number <see cref="Next"/>.</summary>
    public IReadOnlyList<DuelAction> Waiting => _own;

    /// <summary>Called when the player has moved and the board shows it.</summary>
    public void MoveOwn(DuelAction action)
    {
        _own.Add(action);
        OnSend?.Invoke(Next + _own.Count - 1, action);
    }

    /// <summary>
    /// Reports something that only the referee can decide: that a turn's time is up, or that the duel has ended. It isn't
    /// shown until the referee has recorded it.
    /// </summary>
    public void Report(DuelAction action)
    {
        _report = action;
        OnSend?.Invoke(Next + _own.Count, action);
    }

    /// <summary>Called when the referee has recorded an action.</summary>
    public void OnAction(int number, DuelAction action)
    {
        if (number < Next) return;
        _early[number] = action;
        while (_early.Remove(Next, out var next)) Take(next);
    }

    /// <summary>Called when the referee has refused an action.</summary>
    public void OnRefused(int number)
    {
        if (number < Next) return;
        if (number >= Next + _own.Count)
        {
            _report = null;
            return;
        }
        _own.Clear();
        OnCorrect?.Invoke();
    }

    /// <summary>Called when the connection is back. Resends everything that may have been lost; the referee ignores duplicates.</summary>
    public void OnLineBack()
    {
        for (var i = 0; i < _own.Count; i++) OnSend?.Invoke(Next + i, _own[i]);
        if (_report != null) OnSend?.Invoke(Next + _own.Count, _report);
    }

    /// <summary>Returns the current position, replayed from the beginning without raising events.</summary>
    public DuelBoard Replay() => Replay(new(terms, player));

    /// <param name="board">A board on which nothing has been played yet.</param>
    public DuelBoard Replay(DuelBoard board)
    {
        foreach (var action in _record) board.TryPlay(action);
        return board;
    }

    private void Take(DuelAction action)
    {
        _record.Add(action);
        _report = null;
        if (_own.Count == 0) OnShow?.Invoke(action);
        else if (_own[0] == action) _own.RemoveAt(0);
        else
        {
            _own.Clear();
            OnCorrect?.Invoke();
        }
    }
}
