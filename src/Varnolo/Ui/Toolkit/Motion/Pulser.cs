using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Makes properties of its node swing between two values while it is enabled.</summary>
public sealed partial class Pulser(params Pulser.Pulse[] pulses) : Stagelet
{
    /// <summary>
    /// A property of the node. Position, scale and pivot take vectors, and the transform takes a <see cref="TransformState"/>. Rotation, opacity and
    /// <see cref="ScaleValue"/>, which scales both axes alike, take numbers.
    /// </summary>
    public enum AffectType { None = 0, Position = 1, Rotation = 2, Scale = 3, ScaleValue = 4, Transform = 5, Alpha = 6, Pivot = 7 }

    /// <summary>How a pulse gets from its minimum to its maximum: back and forth, in a straight line that starts again, or along a curve.</summary>
    public enum PulseType { Sin = 0, Linear = 1, Custom = 2 }

    /// <summary>The value of a property: a number, a vector or a transform state, depending on the property. The other two are empty.</summary>
    public readonly record struct SettableValue(float Value, Vector2 Vector, TransformState Transform)
    {
        public static implicit operator SettableValue(float value) => new(value, default, default);
        public static implicit operator SettableValue(Vector2 vector) => new(0, vector, default);
        public static implicit operator SettableValue(TransformState transform) => new(0, default, transform);

        /// <summary>Interpolates between two values, or extrapolates beyond them.</summary>
        public static SettableValue GetValue(SettableValue min, SettableValue max, float ratio) => new(
            min.Value + (max.Value - min.Value) * ratio,
            min.Vector + (max.Vector - min.Vector) * ratio,
            TransformState.Lerp(min.Transform, max.Transform, ratio));
    }

    /// <summary>Makes one property swing between two values, which must be of the kind that the property takes.</summary>
    public sealed record Pulse(AffectType Affect, SettableValue Min, SettableValue Max)
    {
        /// <summary>Seconds per cycle. At 0 the pulse stands still.</summary>
        public float Period { get; init; } = 1;

        /// <summary>The offset of the pulse, as a fraction of a cycle.</summary>
        public float Phase { get; init; }
        public PulseType PulseType { get; init; }

        /// <summary>The curve of a custom pulse.</summary>
        public Curve? Value { get; init; }
    }

    /// <summary>How far each pulse is, as a fraction of a cycle.</summary>
    private readonly float[] _times = new float[pulses.Length];

    public void UpdatePulse(float seconds)
    {
        for (var i = 0; i < pulses.Length; i++)
        {
            var pulse = pulses[i];
            if (pulse.Period <= 0) continue;
            _times[i] = (_times[i] + seconds / pulse.Period) % 1;
            var ratio = GetRatio(pulse, phase: _times[i] + pulse.Phase + _phaseOffsets[i]);
            var value = SettableValue.GetValue(pulse.Min, pulse.Max, ratio);
            Set(pulse.Affect, value);
        }
    }

    protected override void Update()
    {
        var seconds = Stage.Clock.Delta;
        if (_nudge != null) UpdateNudge(_nudge, seconds);
        UpdatePulse(seconds);
    }

    /// <summary>Returns where the pulse is: 0 at its minimum and 1 at its maximum. With a phase offset, a linear pulse also goes beyond them.</summary>
    private static float GetRatio(Pulse pulse, float phase) => pulse.PulseType switch
    {
        PulseType.Sin => (MathF.Sin(MathF.Tau * phase) + 1) / 2,
        PulseType.Linear => phase,
        _ => pulse.Value?.Evaluate(phase) ?? 0,
    };

    private void Set(AffectType affect, SettableValue value)
    {
        switch (affect)
        {
            case AffectType.Position: Node.Position = value.Vector; break;
            case AffectType.Rotation: Node.Rotation = value.Value; break;
            case AffectType.Scale: Node.Scale = value.Vector; break;
            case AffectType.ScaleValue: Node.Scale = new(value.Value); break;
            case AffectType.Transform: value.Transform.Apply(Node, TransformStateAffect.Full); break;
            case AffectType.Alpha: ClipProperty.Alpha.Set(Node, value.Value); break;
            case AffectType.Pivot: Node.Pivot = value.Vector; break;
        }
    }
}
