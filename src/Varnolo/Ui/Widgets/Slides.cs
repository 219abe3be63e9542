/*
 * Takes its node's X to a goal in .2 seconds of unscaled time; To starts or redirects the slide,
 * Update eases along Curve.Settle, and Arrive ends it exactly on the goal.
 */
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Slides its node sideways to another place, fast at first and then slowing down.</summary>
sealed class Slides : Stagelet
{
    private const float Seconds = .2f;

    /// <summary>
    /// _passed starts at Seconds, which means at rest, so Update does nothing before To is called.
    /// </summary>
    private float _from, _to, _passed = Seconds;

    public void To(float x, bool atOnce = false)
    {
        _from = Node.AnchoredPosition.X;
        _to = x;
        _passed = atOnce || !IsRunning ? Seconds : 0;
        if (_passed >= Seconds) Arrive();
    }

    protected override void OnDisable()
    {
        if (_passed < Seconds) Arrive();
    }

    protected override void Update()
    {
        if (_passed >= Seconds) return;
        _passed += Stage.Clock.UnscaledDelta;
        if (_passed >= Seconds) Arrive();
        else Move(float.Lerp(_from, _to, Curve.Settle.Evaluate(_passed / Seconds)));
    }

    private void Arrive()
    {
        _passed = Seconds;
        Move(_to);
    }

    private void Move(float x) => Node.AnchoredPosition = Node.AnchoredPosition with { X = x };
}
