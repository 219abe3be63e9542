/*
 * IsValid tests a value against First and, for the two range comparisons, also against Last. The
 * subclasses supply both from their own properties, widened to double, so that one set of
 * comparisons serves ints and floats.
 */
namespace Varnolo.Ui.Toolkit.Values;

/// <summary>Compares a value with one or two numbers.</summary>
internal abstract class ValueCondition
{
    public enum Comparison { Equals = 0, NotEquals = 1, LessThan = 2, LessThanOrEqual = 3, GreaterThan = 4, GreaterThanOrEqual = 5, Between = 6, NotBetween = 7 }

    public Comparison Type { get; set; }

    protected abstract double First { get; }
    protected abstract double Last { get; }

    /// <summary>
    /// Between includes both limits, and NotBetween excludes them: with 1 and 3, the value 3 is
    /// between and 3.5 is not. If First is above Last, nothing is between. An undefined Type gives
    /// false.
    /// </summary>
    public bool IsValid(double value) => Type switch
    {
        Comparison.Equals => value == First,
        Comparison.NotEquals => value != First,
        Comparison.LessThan => value < First,
        Comparison.LessThanOrEqual => value <= First,
        Comparison.GreaterThan => value > First,
        Comparison.GreaterThanOrEqual => value >= First,
        Comparison.Between => value >= First && value <= Last,
        Comparison.NotBetween => value < First || value > Last,
        _ => false,
    };
}

internal sealed class IntValueCondition : ValueCondition
{
    public int Value { get; set; }
    public int MaxValue { get; set; }

    /// <summary>
    /// A double holds each int exactly, so Equals is reliable here.
    /// </summary>
    protected override double First => Value;
    protected override double Last => MaxValue;
}

internal sealed class FloatValueCondition : ValueCondition
{
    public float Value { get; set; }
    public float MaxValue { get; set; }

    /// <summary>
    /// Widening keeps the float's rounding: a Value of 0.1f equals 0.1f passed to IsValid, but not
    /// the double 0.1.
    /// </summary>
    protected override double First => Value;
    protected override double Last => MaxValue;
}
