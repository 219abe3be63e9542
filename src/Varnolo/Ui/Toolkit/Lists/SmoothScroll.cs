using Stagix;
using Varnolo.Ui.Toolkit.Values;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Moves a scroll view to a position, step by step. The player can interrupt it by scrolling.</summary>
internal sealed class SmoothScroll
{
    private readonly ScrollView _view;
    private readonly Axis _axis;
    private readonly CurvedApproacher _approacher;
    private float _positionAfterStep;

    /// <param name="approacher">Defines the duration and the curve.</param>
    public SmoothScroll(ScrollView view, Axis axis, float target, CurvedApproacher approacher)
    {
        _view = view;
        _axis = axis;
        _approacher = approacher;
        _approacher.Set(GetNormalizedPosition(view, axis));
        _approacher.Approach(target);
        view.StopMovement();
        _positionAfterStep = GetNormalizedPosition(view, axis);
    }

    /// <summary>Whether the player or other code has moved the view since the last step.</summary>
    public bool IsInterrupted => Math.Abs(GetNormalizedPosition(_view, _axis) - _positionAfterStep) > 1e-4f;

    public bool IsOver => _approacher.IsOver;

    public void Step()
    {
        _approacher.Update();
        SetNormalizedPosition(_view, _axis, _approacher.DisplayValue);
        _positionAfterStep = GetNormalizedPosition(_view, _axis);
    }
}
