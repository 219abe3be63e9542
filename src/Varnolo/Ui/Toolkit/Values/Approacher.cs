using Stagix;
using Varnolo.Core.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>
/// A number that is shown on its way to another one. It moves on when its owner updates it or, when it updates itself,
/// with every fixed step, and tells when it sets out, at every change and when it has arrived.
/// </summary>
public abstract class Approacher : Timer.UpdateListener, Timer.FixedUpdateListener, IDisposable
{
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

    /// <summary>What shows now.</summary>
    public float DisplayValue { get; set; }

    /// <summary>What it is on its way to.</summary>
    public float ActualValue { get; set; }

    /// <summary>Counts from the next <see cref="Approach"/> on.</summary>
    public bool AutoUpdating { get; set; }

    public bool IsApproaching { get; private set; }

    /// <summary>Rounded; halves go to the even neighbour.</summary>
    public int DisplayValueInt => (int)MathF.Round(DisplayValue);

    public int SeparationValueInt => (int)MathF.Round(ActualValue - DisplayValue);

    /// <summary>Whether it updates itself with frames in place of fixed steps.</summary>
    protected virtual bool FrameDependentAutoUpdate => false;

    /// <summary>Whether a step that changes nothing is the last.</summary>
    protected virtual bool StopOnNoChange => false;

    protected abstract bool IsChangingOver { get; }

    /// <summary>Moves the shown value one step on.</summary>
    protected abstract void OnChangeValue();

    public void Approach(float value)
    {
        ActualValue = value;
        OnApproach();
        if (AutoUpdating) StartUpdating();
        else StopUpdating();
    }

    /// <summary>Shows a value at once and tells nobody.</summary>
    public void Set(float value) => DisplayValue = ActualValue = value;

    public void Clear() => Set(0);

    public void Update() => CheckChanging();

    public void OnUpdate() => CheckChanging();

    public void OnFixedUpdate() => CheckChanging();

    public void AddFloatApproachListener(ApproachListener listener) => _floatApproachListeners.AddUnique(listener);

    public void AddIntApproachListener(ApproachListener listener) => _intApproachListeners.AddUnique(listener);

    public void RemoveApproachListener(ApproachListener listener)
    {
        _floatApproachListeners.Remove(listener);
        _intApproachListeners.Remove(listener);
    }

    /// <summary>Forgets who follows the events, and updates itself no more.</summary>
    public virtual void Dispose()
    {
        StopUpdating();
        ApproachStarted = null;
        FloatValueUpdated = null;
        IntValueUpdated = null;
        ApproachCompleted = null;
    }

    protected virtual void OnApproach() { }

    protected virtual void CheckChanging()
    {
        var before = DisplayValue;
        var intBefore = DisplayValueInt;
        if (IsChangingOver)
        {
            CheckStop();
            return;
        }
        OnChangeValue();
        if (DisplayValue != before)
        {
            CheckStart();
            for (var i = 0; i < _floatApproachListeners.Count; i++) _floatApproachListeners[i].OnValueChange();
            FloatValueUpdated?.Invoke(DisplayValue);
        }
        if (DisplayValueInt != intBefore)
        {
            for (var i = 0; i < _intApproachListeners.Count; i++) _intApproachListeners[i].OnValueChange();
            IntValueUpdated?.Invoke(DisplayValueInt);
        }
        if (StopOnNoChange && DisplayValue == before) CheckStop();
    }

    private void CheckStart()
    {
        if (IsApproaching) return;
        TellAll(static listener => listener.OnStartApproach());
        ApproachStarted?.Invoke();
        IsApproaching = true;
    }

    private void CheckStop()
    {
        // Whoever hears of the end may send it somewhere else at once.
        StopUpdating();
        if (!IsApproaching) return;
        IsApproaching = false;
        TellAll(static listener => listener.OnFinishApproach());
        ApproachCompleted?.Invoke();
    }

    private void TellAll(Action<ApproachListener> tell)
    {
        ApproachListener[] listeners = [.. _floatApproachListeners, .. _intApproachListeners];
        foreach (var listener in listeners) tell(listener);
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

/// <summary>Follows a curve for a set time.</summary>
public sealed class CurvedApproacher : Approacher
{
    // One more step lands exactly on the target.
    private const float Grace = .05f;

    private float _startValue;
    private double _startTime;

    public CurvedApproacher() { }

    public CurvedApproacher(bool autoUpdate) => AutoUpdating = autoUpdate;

    /// <summary>In seconds. Without time it arrives with the first step.</summary>
    public float Time { get; set; } = 1;
    public Curve Curve { get; set; } = Curve.EaseInOut;

    public double CurrentTime => Stage.Current.Clock.Time;

    internal bool IsOver => IsChangingOver;

    // It follows the time itself, so it may as well be smooth.
    protected override bool FrameDependentAutoUpdate => true;

    protected override bool IsChangingOver => CurrentTime > _startTime + Time + Grace;

    /// <summary>Moves once by itself: follow its events, then let it approach 1.</summary>
    public static CurvedApproacher EaseInOut(float time) => new(autoUpdate: true) { Time = time };

    protected override void OnApproach()
    {
        _startValue = DisplayValue;
        _startTime = CurrentTime;
    }

    protected override void OnChangeValue()
    {
        var way = Time > 0 ? (float)(CurrentTime - _startTime) / Time : 1;
        DisplayValue = _startValue + Curve.Evaluate(way) * (ActualValue - _startValue);
    }
}
