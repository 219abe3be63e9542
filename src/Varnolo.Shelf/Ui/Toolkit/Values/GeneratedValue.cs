/*
 * GetValue chooses by Type between the fixed constant and Draw, which each subclass implements for
 * its own number type. MinValue and MaxValue follow the same setting but return the limits as they
 * were set, without drawing.
 */
using System.Numerics;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>A number that is either constant or drawn from a range each time.</summary>
internal abstract class GeneratedValue<TNumber> where TNumber : struct, INumber<TNumber>
{
    public GeneratedValueType Type { get; set; }
    public TNumber Constant { get; set; }
    public TNumber RandomMin { get; set; }
    public TNumber RandomMax { get; set; }

    public TNumber MinValue => Type == GeneratedValueType.Constant ? Constant : RandomMin;
    public TNumber MaxValue => Type == GeneratedValueType.Constant ? Constant : RandomMax;

    public TNumber GetValue() => Type switch
    {
        GeneratedValueType.Constant => Constant,
        GeneratedValueType.Random => Draw(),
        _ => TNumber.Zero,
    };

    /// <summary>Draws a number from the range, including both limits.</summary>
    protected abstract TNumber Draw();
}

internal enum GeneratedValueType { Constant = 0, Random = 1 }

internal sealed class IntGeneratedValue : GeneratedValue<int>
{
    /// <summary>
    /// Builds a new object on each access, because instances can be changed and a shared one would
    /// pass changes on.
    /// </summary>
    public static IntGeneratedValue Zero => Of(0);

    /// <summary>
    /// Type keeps its default, which is Constant because that member is 0.
    /// </summary>
    public static IntGeneratedValue Of(int value) => new() { Constant = value };

    /// <summary>
    /// Limits of 2 and 5 call Range(2, 6). A maximum below the minimum is raised to it, so 5 and 2
    /// call Range(5, 6).
    /// </summary>
    protected override int Draw() => Random.Range(RandomMin, Math.Max(RandomMin, RandomMax) + 1);
}

internal sealed class FloatGeneratedValue : GeneratedValue<float>
{
    protected override float Draw() => Random.Range(RandomMin, RandomMax);
}
