namespace Varnolo.Ui.Toolkit.Values;

/// <summary>
/// A displayed number that moves towards another value. It advances whenever its owner calls <see cref="Update"/>, or by itself if it is
/// <see cref="AutoUpdating"/>. A subclass defines how the number changes in one step, and when it has arrived.
/// </summary>
public abstract partial class Approacher : IDisposable
{
    /// <summary>The value that is currently shown.</summary>
    public float DisplayValue { get; set; }

    /// <summary>The target: the value that is true already, but that <see cref="DisplayValue"/> only approaches.</summary>
    public float ActualValue { get; set; }

    /// <summary>Whether the displayed value has begun to change and hasn't arrived yet.</summary>
    public bool IsApproaching { get; private set; }

    /// <summary>The displayed value, rounded to the nearest integer. Halves are rounded to the nearest even number.</summary>
    public int DisplayValueInt => (int)MathF.Round(DisplayValue);

    public int SeparationValueInt => (int)MathF.Round(ActualValue - DisplayValue);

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

    /// <summary>Takes the next step, or finishes if no more are needed.</summary>
    public void Update() => CheckChanging();

    /// <summary>Stops updating and removes all event handlers.</summary>
    public virtual void Dispose()
    {
        StopUpdating();
        RemoveEventHandlers();
    }

    // Subclasses define the steps:

    /// <summary>Called before the first step, when <see cref="ActualValue"/> has just been set.</summary>
    protected virtual void OnApproach() { }

    /// <summary>Moves <see cref="DisplayValue"/> one step closer to <see cref="ActualValue"/>.</summary>
    protected abstract void OnChangeValue();

    /// <summary>Whether the change is over, so that no more steps are needed.</summary>
    protected abstract bool IsChangingOver { get; }

    /// <summary>Whether the approach also ends when a step changes nothing.</summary>
    protected virtual bool StopOnNoChange => false;

    /// <inheritdoc cref="Update"/>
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
}
