using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>A nudge shifts the pulses, one after another. If its curve ends at 0, they return to their old rhythm.</summary>
public sealed partial class Pulser
{
    /// <summary>How long a nudge takes for each pulse, in seconds.</summary>
    private const float NudgeSeconds = 100 * Clock.FixedStep;

    /// <summary>How far each pulse has been shifted, as a fraction of a cycle.</summary>
    private readonly float[] _phaseOffsets = new float[pulses.Length];
    private Curve? _nudge;
    private float _nudgeTime;

    /// <summary>Shifts the phase of each pulse in turn, gradually and following the curve.</summary>
    public void Nudge(Curve curve)
    {
        _nudge = curve;
        _nudgeTime = 0;
    }

    /// <summary>Shifts the pulse whose turn it is. After a long frame, that can be several pulses.</summary>
    private void UpdateNudge(Curve curve, float seconds)
    {
        var previousTime = _nudgeTime;
        _nudgeTime += seconds;
        for (var i = 0; i < pulses.Length; i++)
        {
            var start = i * NudgeSeconds;
            var end = start + NudgeSeconds;
            if (_nudgeTime < start || previousTime >= end) continue;
            var progress = Math.Min(1, (_nudgeTime - start) / NudgeSeconds);
            _phaseOffsets[i] = curve.Evaluate(progress);
        }
        if (_nudgeTime >= pulses.Length * NudgeSeconds) _nudge = null;
    }
}
