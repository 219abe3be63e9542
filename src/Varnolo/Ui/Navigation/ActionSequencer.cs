using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>An action that runs once a condition holds. A step without an action only waits.</summary>
internal sealed class SequenceStep(Func<bool> condition, Action? action = null)
{
    public Func<bool> Condition { get; set; } = condition;
    public Action? Action { get; set; } = action;
}

/// <summary>Runs the animations of a screen step by step, at most one step per frame. Its owner must call <see cref="Update"/> every frame.</summary>
public sealed class ActionSequencer
{
    private readonly List<SequenceStep> _steps = [];
    private int _current = -1;
    private double _stepStart;

    /// <summary>The number of seconds since the current step began. Conditions can use it to wait for a certain time.</summary>
    public float StepElapsedTime => (float)(Stage.Current.Clock.Time - _stepStart);

    public void AddStep(Func<bool> condition, Action? action = null) => _steps.Add(new(condition, action));

    /// <summary>Starts or restarts the sequence.</summary>
    public void Reset() => Enter(0);

    public void Update()
    {
        if (_current < 0 || _current >= _steps.Count || !_steps[_current].Condition()) return;
        _steps[_current].Action?.Invoke();
        Enter(_current + 1);
    }

    private void Enter(int step)
    {
        _current = step;
        _stepStart = Stage.Current.Clock.Time;
    }
}
