using System.Globalization;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Essentials;

/// <summary>The latest samples of a measured value, with statistics.</summary>
internal sealed class ValueSamples
{
    private float[] _values = [];
    private int _next;
    private double _total, _squaredTotal;

    public ValueSamples(int maxSamples = 128) => MaxSamples = maxSamples;

    /// <summary>The maximum number of samples. Changing it deletes all samples.</summary>
    public int MaxSamples
    {
        get;
        set
        {
            field = Math.Max(1, value);
            Clear();
        }
    }

    public int CollectedSamples { get; private set; }
    public float Current { get; private set; }
    public float Average { get; private set; }

    /// <summary>The average, with more weight on newer values.</summary>
    public float WeightedAverage { get; private set; }
    public float WeightScale { get; set; } = .666f;

    /// <summary>The lowest of the <see cref="Values"/>. Until the buffer is full, it also contains zeros.</summary>
    public float Minimum { get; private set; }

    /// <summary>The highest of the <see cref="Values"/>. Until the buffer is full, it also contains zeros.</summary>
    public float Maximum { get; private set; }
    public float Range => Maximum - Minimum;

    /// <summary>The buffer of the latest samples, which starts with <see cref="MaxSamples"/> zeros. It isn't in the order of time.</summary>
    public IReadOnlyList<float> Values => _values;

    /// <summary>The root mean square.</summary>
    public float RMS => CollectedSamples == 0 ? 0 : (float)Math.Sqrt(_squaredTotal / CollectedSamples);

    /// <summary>
    /// A rough measure of how much the samples vary: the root mean square minus the average. The real standard deviation is a different number.
    /// </summary>
    public float StandardDeviation => RMS - Average;

    public void Clear()
    {
        _values = new float[MaxSamples];
        _next = 0;
        _total = 0;
        _squaredTotal = 0;
        CollectedSamples = 0;
    }

    public void AddValue(float value)
    {
        CollectedSamples = Math.Min(CollectedSamples + 1, MaxSamples);
        var replacedValue = _values[_next];
        _total = _total + value - replacedValue;
        _squaredTotal = _squaredTotal + (double)value * value - (double)replacedValue * replacedValue;
        _values[_next] = value;
        Current = value;
        _next = (_next + 1) % MaxSamples;
        Average = (float)(_total / CollectedSamples);
        Minimum = _values.Min();
        Maximum = _values.Max();
        WeightedAverage = CalculateWeightedAverage();
    }

    /// <summary>Returns one sample, by age: 0 is the newest, 1 the one before it.</summary>
    public float GetOrderedValues(int index) => _values[(_next - 1 - index).Cycle(MaxSamples)];

    /// <summary>Returns the average change from one value to the next.</summary>
    public float AverageDifference()
    {
        if (CollectedSamples < 2) return 0;
        var oldest = GetOrderedValues(CollectedSamples - 1);
        var newest = GetOrderedValues(0);
        return (newest - oldest) / (CollectedSamples - 1);
    }

    public float GetTotal() => (float)_total;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"~{Average:0.00}  {Minimum:0.00} -> {Maximum:0.00}");

    private float CalculateWeightedAverage()
    {
        var total = Current;
        var totalWeight = 1f;
        var weight = WeightScale;
        for (var age = 1; age < CollectedSamples; age++)
        {
            total += weight * GetOrderedValues(age);
            totalWeight += weight;
            // Squared, so that only the newest values matter.
            weight *= weight;
        }
        return total / totalWeight;
    }
}
