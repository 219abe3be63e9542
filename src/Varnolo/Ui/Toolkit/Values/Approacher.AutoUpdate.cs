using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>Lets the game's timer update the approacher until it has arrived.</summary>
public abstract partial class Approacher : Timer.UpdateListener, Timer.FixedUpdateListener
{
    private bool _isUpdating;

    /// <summary>Whether the approacher updates itself. A change takes effect with the next call of <see cref="Approach"/>.</summary>
    public bool AutoUpdating { get; set; }

    /// <summary>Whether the timer updates it every frame instead of every fixed step.</summary>
    protected virtual bool FrameDependentAutoUpdate => false;

    void Timer.UpdateListener.OnUpdate() => Update();

    void Timer.FixedUpdateListener.OnFixedUpdate() => Update();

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
