/*
 * Changes only the X of its node's anchored position: To sets start, goal and clock, Update
 * advances by unscaled time until Seconds have passed, and Arrive sets the exact goal.
 */
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Slides its node sideways to another position, fast at first and then slowing down.</summary>
sealed class SlideAnimation : Stagelet
{
    private const float Seconds = .2f;

    private float _from, _to, _elapsed = Seconds;

    public void To(float x, bool atOnce = false)
    {
        _from = Node.AnchoredPosition.X;
        _to = x;
        // A stagelet that isn't running gets no updates to move it, so it jumps to the goal.
        _elapsed = atOnce || !IsRunning ? Seconds : 0;
        if (_elapsed >= Seconds) Arrive();
    }

    protected override void OnDisable()
    {
        if (_elapsed < Seconds) Arrive();
    }

    protected override void Update()
    {
        if (_elapsed >= Seconds) return;
        _elapsed += Stage.Clock.UnscaledDelta;
        if (_elapsed >= Seconds) Arrive();
        else Move(float.Lerp(_from, _to, Curve.Settle.Evaluate(_elapsed / Seconds)));
    }

    private void Arrive()
    {
        _elapsed = Seconds;
        Move(_to);
    }

    private void Move(float x) => Node.AnchoredPosition = Node.AnchoredPosition with { X = x };
}
