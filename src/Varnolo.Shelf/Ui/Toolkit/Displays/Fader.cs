using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Fades the group on its node in or out after a delay. If it is disabled during a fade, the fade ends immediately.</summary>
internal sealed class Fader : Stagelet
{
    // Without this, rounding errors could make a fade one step too short.
    private const float StepTolerance = 1e-3f;

    private float _from, _to, _remainingDelay;
    private int _step, _steps;

    /// <summary>The duration of a fade, in seconds. Fades that are shorter than one fixed time step have no effect.</summary>
    public float Time { get; set; }
    public float Delay { get; set; }

    private Group Group => field ??= Node.Get<Group>() ?? throw new InvalidOperationException($"[Fader] '{Node.Name}' has no group to fade");

    public void Show() => Show(Delay, Time);

    public void Hide() => Hide(Delay, Time);

    public void Show(float delay, float time) => Fade(1, delay, time);

    public void Hide(float delay, float time) => Fade(0, delay, time);

    protected override void FixedUpdate()
    {
        if (_step >= _steps) return;
        if (_remainingDelay > 0)
        {
            _remainingDelay -= Clock.FixedStep;
            return;
        }
        if (_step == 0) _from = Group.Alpha;
        _step++;
        Group.Alpha = _step == _steps ? _to : float.Lerp(_from, _to, (float)_step / _steps);
    }

    protected override void OnDisable()
    {
        if (_step < _steps) Group.Alpha = _to;
        _step = _steps;
    }

    private void Fade(float alpha, float delay, float time)
    {
        _to = alpha;
        _remainingDelay = delay;
        _step = 0;
        _steps = (int)(time / Clock.FixedStep + StepTolerance);
    }
}
