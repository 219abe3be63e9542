using System.Runtime.Serialization;
using Stagix;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>Calculates a value that grows with the level.</summary>
public abstract class ValueScaler
{
    public float BaseValue { get; set; }

    public abstract float ScaleTo(float level);
}

/// <summary>Follows a curve from the base value to the maximum over a number of levels.</summary>
public class CurveValueScaler : ValueScaler
{
    public Curve Curve { get; set; } = Curve.Linear;
    public float MaxValue { get; set; }
    public int Steps { get; set; } = 10;

    /// <summary>Another way to specify the range in a table. When the table has been read, the range is copied from here, and this becomes null.</summary>
    public SerializedCurveValueScaler? Scaler { get; set; }

    public static float ScaleTo(float level, float baseValue, Curve curve, float maxValue, int steps) =>
        new CurveValueScaler { BaseValue = baseValue, Curve = curve, MaxValue = maxValue, Steps = steps }.ScaleTo(level);

    public override float ScaleTo(float level)
    {
        // Without steps, every level is at the end of the curve.
        var progress = Steps == 0 ? 1 : level / Steps;
        return BaseValue + (MaxValue - BaseValue) * Math.Clamp(Curve.Evaluate(progress), 0, 1);
    }

    [OnDeserialized]
    internal void OnDeserialized(StreamingContext context)
    {
        Scaler?.Apply(this);
        Scaler = null;
    }
}

/// <summary>
/// The range of a <see cref="CurveValueScaler"/>, given as levels with their values. Only the lowest and the highest ones count, because the scaler has its own
/// curve between them.
/// </summary>
public sealed class SerializedCurveValueScaler
{
    /// <param name="Type">Has no effect. It only exists because the keys of a <see cref="SerializedCurve"/> have it, too.</param>
    public sealed record Key(int Level, float Value, SerializedCurve.Type Type);

    public List<Key> Keys { get; set; } = [];

    /// <summary>Sets the scaler's range. Does nothing if the list is empty.</summary>
    public void Apply(CurveValueScaler scaler)
    {
        if (Keys.Count == 0) return;
        scaler.BaseValue = Keys.Min(static key => key.Value);
        scaler.MaxValue = Keys.Max(static key => key.Value);
        scaler.Steps = Keys.Max(static key => key.Level) - Keys.Min(static key => key.Level) + 1;
    }

    /// <summary>Converts this range to a scaler with a linear curve.</summary>
    public CurveValueScaler Parse()
    {
        var scaler = new CurveValueScaler();
        Apply(scaler);
        return scaler;
    }
}
