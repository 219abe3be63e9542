using Stagix;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>Approaches its target, but stops within a threshold instead of reaching it exactly.</summary>
internal abstract class ThresholdApproacher : Approacher
{
    public float Threshold { get; set; } = .1f;

    public bool IsWithinThreshold => Math.Abs(ActualValue - DisplayValue) <= Threshold;

    protected override bool StopOnNoChange => true;

    /// <summary>Whether the change is over.</summary>
    protected override bool IsChangingOver => IsWithinThreshold;

    public bool IsAtValue(float value) => value == ActualValue && IsWithinThreshold;
}

/// <summary>Covers a fraction of the remaining distance in each step.</summary>
internal sealed class SmoothApproacher : ThresholdApproacher
{
    public float ApproachSpeed { get; set; } = .1f;

    /// <summary>If above 0, makes the motion faster: the length of each step is doubled, but increases by no more than this.</summary>
    public float SpeedCap { get; set; }

    protected override void OnChangeValue()
    {
        var step = (ActualValue - DisplayValue) * Math.Clamp(ApproachSpeed, 0, 1);
        DisplayValue += step;
        if (SpeedCap <= 0) return;
        var extraStep = Math.Clamp(step, -SpeedCap, SpeedCap);
        DisplayValue += extraStep;
    }
}

/// <summary>Moves at a constant speed.</summary>
internal sealed class LinearApproacher : ThresholdApproacher
{
    public float StepsPerSecond { get; set; }

    protected override void OnChangeValue()
    {
        var step = Clock.FixedStep * StepsPerSecond;
        DisplayValue += Math.Clamp(ActualValue - DisplayValue, -step, step);
    }
}
