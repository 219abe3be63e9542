using Stagix;

namespace Varnolo.Ui.Toolkit.Values;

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
