using Stagix;
using Varnolo.Core.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>
/// A displayed number that moves towards another value. It advances when its owner updates it or, if it updates
/// itself, with every fixed step or every frame. Events and listeners report its start, every change and its arrival.
/// </summary>
public abstract class Approacher : Timer.UpdateListener, Timer.FixedUpdateListener, IDisposable
{
    /// <summary>An alternative to the events, for displays that read the values of their approacher themselves.</summary>
    public interface ApproachListener
    {
        void OnStartApproach();
        void OnValueChange();
        void OnFinishApproach();
    }

    private readonly List<ApproachListener> _floatApproachListeners = [], _intApproachListeners = [];
    private bool _isUpdating;

    public event Action? ApproachStarted;
    public event Action<float>? FloatValueUpdated;
    public event Action<int>? IntValueUpdated;
    public event Action? ApproachCompleted;

    /// <summary>The value that is currently shown.</summary>
    public float DisplayValue { get; set; }

    /// <summary>The target value.</summary>
    public float ActualValue { get; set; }

    /// <summary>Whether the approacher updates itself. Changes take effect with the next <see cref="Approach"/>.</summary>
    public bool AutoUpdating { get; set; }

    public bool IsApproaching { get; private set; }

    /// <summary>The displayed value, rounded to the nearest integer. Halves are rounded to the nearest even number.</summary>
    public int DisplayValueInt => (int)MathF.Round(DisplayValue);

    public int SeparationValueInt => (int)MathF.Round(ActualValue - DisplayValue);

    /// <summary>Whether the approacher updates itself every frame instead of every fixed step.</summary>
    protected virtual bool FrameDependentAutoUpdate => false;

    /// <summary>Whether to stop after a step that changes nothing.</summary>
    protected virtual bool StopOnNoChange => false;

    /// <summary>Whether the value has arrived.</summary>
    protected abstract bool IsChangingOver { get; }

    /// <summary>Advances the shown value by one step.</summary>
    protected abstract void OnChangeValue();

    public void Approach(float value)
    {
        ActualValue = value;
        OnApproach();
        if (AutoUpdating) StartUpdating();
        else StopUpdating();
    }

    /// <summary>Shows a value immediately, without notifying listeners.</summary>
    public void Set(float value)
    {
        ActualValue = value;
        DisplayValue = value;
    }

    public void Clear() => Set(0);

    /// <summary>Called by the owner of an approacher that doesn't update itself.</summary>
    public void Update() => CheckChanging();

    /// <summary>Called by the timer in every frame, if the approacher updates itself.</summary>
    public void OnUpdate() => CheckChanging();

    /// <summary>Called by the timer with every fixed step, if the approacher updates itself.</summary>
    public void OnFixedUpdate() => CheckChanging();

    /// <summary>Adds a listener for every change of <see cref="DisplayValue"/>.</summary>
    public void AddFloatApproachListener(ApproachListener listener) => _floatApproachListeners.AddUnique(listener);

    /// <summary>Adds a listener for every change of <see cref="DisplayValueInt"/>.</summary>
    public void AddIntApproachListener(ApproachListener listener) => _intApproachListeners.AddUnique(listener);

    public void RemoveApproachListener(ApproachListener listener)
    {
        _floatApproachListeners.Remove(listener);
        _intApproachListeners.Remove(listener);
    }

    /// <summary>Removes all event handlers and stops updating.</summary>
    public virtual void Dispose()
    {
        StopUpdating();
        ApproachStarted = null;
        FloatValueUpdated = null;
        IntValueUpdated = null;
        ApproachCompleted = null;
    }

    /// <summary>Called when the target has been set.</summary>
    protected virtual void OnApproach() { }

    /// <summary>Advances the shown value by one step and notifies listeners, or stops if the value has arrived.</summary>
    protected virtual void CheckChanging()
    {
        if (IsChangingOver)
        {
            Finish();
            return;
        }
        var previousValue = DisplayValue;
        var previousInt = DisplayValueInt;
        OnChangeValue();
        if (DisplayValue != previousValue)
        {
            if (!IsApproaching) NotifyStarted();
            NotifyChanged(_floatApproachListeners);
            FloatValueUpdated?.Invoke(DisplayValue);
        }
        if (DisplayValueInt != previousInt)
        {
            NotifyChanged(_intApproachListeners);
            IntValueUpdated?.Invoke(DisplayValueInt);
        }
        if (StopOnNoChange && DisplayValue == previousValue) Finish();
    }

    private void NotifyStarted()
    {
        NotifyAll(static listener => listener.OnStartApproach());
        ApproachStarted?.Invoke();
        IsApproaching = true;
    }

    /// <summary>Stops updating, and notifies listeners if the value has changed since the start.</summary>
    private void Finish()
    {
        // Stop first, because a listener may immediately start the next approach.
        StopUpdating();
        if (!IsApproaching) return;
        IsApproaching = false;
        NotifyAll(static listener => listener.OnFinishApproach());
        ApproachCompleted?.Invoke();
    }

    private static void NotifyChanged(List<ApproachListener> listeners)
    {
        // Don't use foreach, because listeners may remove themselves.
        for (var i = 0; i < listeners.Count; i++) listeners[i].OnValueChange();
    }

    private void NotifyAll(Action<ApproachListener> notify)
    {
        ApproachListener[] listeners = [.. _floatApproachListeners, .. _intApproachListeners];
        foreach (var listener in listeners) notify(listener);
    }

    private void StartUpdating()
    {
        _isUpdating = true;
        if (FrameDependentAutoUpdate) Timer.AddUpdateListener(this);
        else Timer.AddFixedUpdateListener(this);
    }

    private void StopUpdating()
    {
        if (!_isUpdating) return;
        _isUpdating = false;
        Timer.RemoveUpdateListener(this);
        Timer.RemoveFixedUpdateListener(this);
    }
}

/// <summary>Moves the value along a curve in a set time.</summary>
public sealed class CurvedApproacher : Approacher
{
    // Leaves time for one more step, which lands exactly on the target.
    private const float ExtraSeconds = .05f;

    private float _startValue;
    private double _startTime;

    public CurvedApproacher() { }

    public CurvedApproacher(bool autoUpdate) => AutoUpdating = autoUpdate;

    /// <summary>The duration in seconds. With 0, the first step reaches the target.</summary>
    public float Time { get; set; } = 1;
    public Curve Curve { get; set; } = Curve.EaseInOut;

    public double CurrentTime => Stage.Current.Clock.Time;

    internal bool IsOver => IsChangingOver;

    // The value depends only on the time, so it can change smoothly with every frame.
    protected override bool FrameDependentAutoUpdate => true;

    protected override bool IsChangingOver => CurrentTime > _startTime + Time + ExtraSeconds;

    /// <summary>Returns an approacher that updates itself. Subscribe to its events, then call <see cref="Approacher.Approach"/> with 1.</summary>
    public static CurvedApproacher EaseInOut(float time) => new(autoUpdate: true) { Time = time };

    protected override void OnApproach()
    {
        _startValue = DisplayValue;
        _startTime = CurrentTime;
    }

    protected override void OnChangeValue()
    {
        var progress = Time > 0 ? (float)(CurrentTime - _startTime) / Time : 1;
        DisplayValue = _startValue + Curve.Evaluate(progress) * (ActualValue - _startValue);
    }
}
