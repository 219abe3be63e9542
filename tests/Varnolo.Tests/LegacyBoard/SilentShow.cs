/*
 * Stands in for the board's display by handing out callbacks that settle after a random number of
 * updates, or at once in about one case in three. Update settles the one that has run longest, and
 * Stop settles all that are left. Someone has to keep calling Update, since time alone ends
 * nothing.
 */
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Shows nothing, but takes a random time to do so, and is sometimes cut short.</summary>
internal sealed class SilentShow : IBoardAnimator
{
    private readonly List<Callback> _running = [];

    public System.Random Random { get; set; } = new(0);
    public bool IsSilent => _running.Count == 0;

    public Callback LayOut(BoardState state, int target, int round) => Begin();
    public Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move) => Begin();
    public Callback EndRound(int winner, VictoryType type, bool isLast) => Begin();
    public Callback Freeze() => Callback.Instant;
    public void BeginTurn(int side) { }
    public void GoOn() { }
    public void SetTarget(int target) { }
    public void TellTimeOut(int side) { }

    public void Stop()
    {
        // Works on a copy, as settling one callback may begin another, which then stays queued.
        var cut = _running.ToArray();
        _running.Clear();
        foreach (var shown in cut) shown.Settle();
    }

    private Callback Begin()
    {
        // Some animations end immediately.
        if (Random.Next(3) == 0) return Callback.Instant;
        var shown = new Callback();
        _running.Add(shown);
        return shown;
    }

    public void Update()
    {
        if (_running.Count == 0 || Random.Next(2) == 0) return;
        var shown = _running[0];
        // Taken off first, so IsSilent is up to date when the callback settles.
        _running.RemoveAt(0);
        shown.Settle();
    }
}
