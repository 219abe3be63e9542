using Stagix;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Moves a scroll view to a position, step by step. The player can interrupt it by scrolling.</summary>
internal sealed class SmoothScroll
{
    // Leaves time for one more step after the end of the curve. A curve keeps its last value, so this step lands exactly on the target.
    private const float ExtraSeconds = .05f;

    private readonly ScrollView _view;
    private readonly Axis _axis;
    private readonly float _start, _target, _seconds;
    private readonly Curve _curve;
    private readonly double _startTime = Stage.Current.Clock.Time;
    private float _position, _positionAfterStep;

    public SmoothScroll(ScrollView view, Axis axis, float target, float seconds, Curve curve)
    {
        _view = view;
        _axis = axis;
        _start = GetNormalizedPosition(view, axis);
        _target = target;
        _seconds = seconds;
        _curve = curve;
        _position = _start;
        view.StopMovement();
        _positionAfterStep = GetNormalizedPosition(view, axis);
    }

    /// <summary>Whether the view has been moved by somebody else since the last step.</summary>
    public bool IsInterrupted => Math.Abs(GetNormalizedPosition(_view, _axis) - _positionAfterStep) > 1e-4f;

    public bool IsOver => Stage.Current.Clock.Time > _startTime + _seconds + ExtraSeconds;

    public void Step()
    {
        if (!IsOver)
        {
            var progress = _seconds > 0 ? (float)(Stage.Current.Clock.Time - _startTime) / _seconds : 1;
            _position = _start + _curve.Evaluate(progress) * (_target - _start);
        }
        SetNormalizedPosition(_view, _axis, _position);
        _positionAfterStep = GetNormalizedPosition(_view, _axis);
    }
}
