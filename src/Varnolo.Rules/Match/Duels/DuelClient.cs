namespace Varnolo.Match.Duels;

/// <summary>
/// One player's end of the line. Own moves are shown at once and sent; what the referee has written down comes back in any
/// order, twice or late, and leaves here in the right one. It knows neither a board nor a cloud.
/// </summary>
public sealed class DuelClient(DuelTerms terms, string player)
{
    private readonly List<DuelAction> _record = [];
    private readonly Dictionary<int, DuelAction> _early = [];

    // Shown already, but not yet written down.
    private readonly List<DuelAction> _own = [];
    private DuelAction? _report;

    /// <summary>To the referee, with the number that the action would get.</summary>
    public event Action<int, DuelAction>? OnSend;

    /// <summary>To the board: what somebody else did.</summary>
    public event Action<DuelAction>? OnShow;

    /// <summary>To the board: what it shows never happened. <see cref="Replay"/> tells what did.</summary>
    public event Action? OnCorrect;

    /// <summary>The number of the next action that is missing here.</summary>
    public int Next => _record.Count;

    /// <summary>Whether the player has done anything of what the referee has written down.</summary>
    public bool HadTurn => _record.Exists(action => action.Player == player);

    /// <summary>Whether the board shows what the referee has not yet written down.</summary>
    public bool IsWaiting => _own.Count > 0;

    /// <summary>Whether the player has won, if the referee accepts all that the board shows.</summary>
    public bool HasWon
    {
        get
        {
            var board = Replay();
            foreach (var action in _own) board.TryPlay(action);
            return board.Winner == player;
        }
    }

    /// <summary>Whether the referee has yet to say that the player's time is over.</summary>
    public bool IsTimingOut => _report is { Kind: DuelActionKind.TimedOut };

    /// <summary>All that he has not; the first one is to be <see cref="Next"/>.</summary>
    public IReadOnlyList<DuelAction> Waiting => _own;

    /// <summary>The player has moved, and the board shows it.</summary>
    public void MoveOwn(DuelAction action)
    {
        _own.Add(action);
        OnSend?.Invoke(Next + _own.Count - 1, action);
    }

    /// <summary>Asks for what only the referee can decide: the end of a turn's time, or of the duel. Nothing is shown before he has.</summary>
    public void Report(DuelAction action)
    {
        _report = action;
        OnSend?.Invoke(Next + _own.Count, action);
    }

    /// <summary>The referee has written an action down.</summary>
    public void OnAction(int number, DuelAction action)
    {
        if (number < Next) return;
        _early[number] = action;
        while (_early.Remove(Next, out var next)) Take(next);
    }

    /// <summary>The referee will not have it.</summary>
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

    /// <summary>What may have been lost is sent again; the referee knows what he has.</summary>
    public void OnLineBack()
    {
        for (var i = 0; i < _own.Count; i++) OnSend?.Invoke(Next + i, _own[i]);
        if (_report != null) OnSend?.Invoke(Next + _own.Count, _report);
    }

    /// <summary>The board of now, played from the beginning without telling anybody.</summary>
    public DuelBoard Replay() => Replay(new(terms, player));

    /// <param name="board">One on which nothing was played yet.</param>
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
