/*
 * Replaces the board's animations with callbacks that settle later, so the flow can be tested with
 * waits of varying length. Begin either returns a finished callback or queues a new one, Update
 * ends the oldest, and Stop ends all that are queued. The Random property decides both, which lets
 * a test control the timing.
 */
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Shows nothing, but pretends to play animations of random length. They can be interrupted.</summary>
internal sealed class FakeBoardAnimator : IBoardAnimator
{
    private readonly List<Callback> _running = [];

    public System.Random Random { get; set; } = new(0);
    public bool IsIdle => _running.Count == 0;

    public Callback LayOut(BoardState state, int target, int round) => Begin();
    public Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move) => Begin();
    public Callback EndRound(int winner, VictoryType type, bool isLast) => Begin();
    public Callback Freeze() => Callback.Instant;
    public void BeginTurn(int side) { }
    public void Unfreeze() { }
    public void SetTarget(int target) { }
    public void ShowTimeOut() { }

    public void Stop()
    {
        // Settling may start new animations. Copying and clearing first keeps these in the list
        // and out of the loop.
        var interrupted = _running.ToArray();
        _running.Clear();
        foreach (var animation in interrupted) animation.Settle();
    }

    private Callback Begin()
    {
        // Some animations end immediately.
        if (Random.Next(3) == 0) return Callback.Instant;
        var animation = new Callback();
        _running.Add(animation);
        return animation;
    }

    public void Update()
    {
        if (_running.Count == 0 || Random.Next(2) == 0) return;
        var animation = _running[0];
        // Removed before it settles, so IsIdle is already correct for code that runs in response.
        _running.RemoveAt(0);
        animation.Settle();
    }
}
