using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>How others learn of changes: through events or, if they implement <see cref="ApproachListener"/>, as listeners.</summary>
public abstract partial class Approacher
{
    /// <summary>For displays that read the values of their approacher themselves.</summary>
    public interface ApproachListener
    {
        void OnStartApproach();
        void OnValueChange();
        void OnFinishApproach();
    }

    // Listeners of the first kind are notified of every change, those of the second kind only when the rounded value changes.
    private readonly List<ApproachListener> _floatApproachListeners = [], _intApproachListeners = [];

    /// <summary>Raised when the displayed value begins to change.</summary>
    public event Action? ApproachStarted;

    /// <summary>Raised whenever <see cref="DisplayValue"/> has changed.</summary>
    public event Action<float>? FloatValueUpdated;

    /// <summary>Raised whenever <see cref="DisplayValueInt"/> has changed.</summary>
    public event Action<int>? IntValueUpdated;

    /// <summary>Raised when the displayed value has arrived.</summary>
    public event Action? ApproachCompleted;

    /// <summary>Adds a listener for every change of <see cref="DisplayValue"/>.</summary>
    public void AddFloatApproachListener(ApproachListener listener) => _floatApproachListeners.AddUnique(listener);

    /// <summary>Adds a listener for every change of <see cref="DisplayValueInt"/>.</summary>
    public void AddIntApproachListener(ApproachListener listener) => _intApproachListeners.AddUnique(listener);

    public void RemoveApproachListener(ApproachListener listener)
    {
        _floatApproachListeners.Remove(listener);
        _intApproachListeners.Remove(listener);
    }

    private void RemoveEventHandlers()
    {
        ApproachStarted = null;
        FloatValueUpdated = null;
        IntValueUpdated = null;
        ApproachCompleted = null;
    }

    private void ReportStart()
    {
        foreach (var listener in CopyAllListeners()) listener.OnStartApproach();
        ApproachStarted?.Invoke();
    }

    private void ReportFloatChange()
    {
        foreach (var listener in _floatApproachListeners.ToArray()) listener.OnValueChange();
        FloatValueUpdated?.Invoke(DisplayValue);
    }

    private void ReportIntChange()
    {
        foreach (var listener in _intApproachListeners.ToArray()) listener.OnValueChange();
        IntValueUpdated?.Invoke(DisplayValueInt);
    }

    private void ReportArrival()
    {
        foreach (var listener in CopyAllListeners()) listener.OnFinishApproach();
        ApproachCompleted?.Invoke();
    }

    /// <summary>Returns a copy, because listeners may remove themselves when they are notified.</summary>
    private ApproachListener[] CopyAllListeners() => [.. _floatApproachListeners, .. _intApproachListeners];
}
