using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>
/// A displayed number that moves towards another value. It advances whenever its owner calls <see cref="Update"/>, or by itself if it is
/// <see cref="AutoUpdating"/>. A subclass defines how the number changes in one step, and when it has arrived.
/// </summary>
public abstract partial class Approacher : Timer.UpdateListener, Timer.FixedUpdateListener, IDisposable
{
    private bool _isUpdating;

    /// <summary>The value that is currently shown.</summary>
    public float DisplayValue { get; set; }

    /// <summary>The target: the value that is true already, but that <see cref="DisplayValue"/> only approaches.</summary>
    public float ActualValue { get; set; }

    /// <summary>Whether the approacher updates itself. A change takes effect with the next call of <see cref="Approach"/>.</summary>
    public bool AutoUpdating { get; set; }

    /// <summary>Whether the displayed value has begun to change and hasn't arrived yet.</summary>
    public bool IsApproaching { get; private set; }

    /// <summary>The displayed value, rounded to the nearest integer. Halves are rounded to the nearest even number.</summary>
    public int DisplayValueInt => (int)MathF.Round(DisplayValue);

    public int SeparationValueInt => (int)MathF.Round(ActualValue - DisplayValue);

    /// <summary>Whether the change is over, so that no more steps are needed.</summary>
    protected abstract bool IsChangingOver { get; }

    /// <summary>Moves <see cref="DisplayValue"/> one step closer to <see cref="ActualValue"/>.</summary>
    protected abstract void OnChangeValue();

    /// <summary>Called before the first step, when <see cref="ActualValue"/> has just been set.</summary>
    protected virtual void OnApproach() { }

    /// <summary>Whether the approach also ends when a step changes nothing.</summary>
    protected virtual bool StopOnNoChange => false;

    /// <summary>Whether to update every frame instead of every fixed step, if the approacher updates itself.</summary>
    protected virtual bool FrameDependentAutoUpdate => false;

    /// <summary>Starts to move the displayed value towards another one.</summary>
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

    /// <summary>Advances the displayed value by one step. Called by the owner of an approacher that doesn't update itself.</summary>
    public void Update() => CheckChanging();

    // The timer calls these if the approacher updates itself.

    void Timer.UpdateListener.OnUpdate() => CheckChanging();

    void Timer.FixedUpdateListener.OnFixedUpdate() => CheckChanging();

    /// <summary>Stops updating and removes all event handlers.</summary>
    public virtual void Dispose()
    {
        StopUpdating();
        RemoveEventHandlers();
    }

    /// <summary>Advances the displayed value: takes the next step, or finishes if no more are needed.</summary>
    protected virtual void CheckChanging()
    {
        if (IsChangingOver) Finish();
        else Step();
    }

    /// <summary>Changes the displayed value once, and notifies listeners of what has changed.</summary>
    private void Step()
    {
        var previousValue = DisplayValue;
        var previousInt = DisplayValueInt;
        OnChangeValue();
        var hasChanged = DisplayValue != previousValue;
        if (hasChanged && !IsApproaching)
        {
            ReportStart();
            IsApproaching = true;
        }
        if (hasChanged) ReportFloatChange();
        if (DisplayValueInt != previousInt) ReportIntChange();
        if (!hasChanged && StopOnNoChange) Finish();
    }

    /// <summary>Stops updating, and notifies listeners if the value has changed since the start.</summary>
    private void Finish()
    {
        // Stop first, because a listener may immediately start the next approach.
        StopUpdating();
        if (!IsApproaching) return;
        IsApproaching = false;
        ReportArrival();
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
    // Leaves time for one more step after the end of the curve. A curve keeps its last value, so this step lands exactly on the target.
    private const float ExtraSeconds = .05f;

    private float _startValue;
    private double _startTime;

    public CurvedApproacher() { }

    public CurvedApproacher(bool autoUpdate) => AutoUpdating = autoUpdate;

    /// <summary>The duration in seconds. With 0, the first step reaches the target.</summary>
    public float Time { get; set; } = 1;
    public Curve Curve { get; set; } = Curve.EaseInOut;

    public double CurrentTime => Stage.Current.Clock.Time;

    /// <summary>Whether the displayed value has arrived.</summary>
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
