using System.Globalization;
using System.Numerics;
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

    /// <summary>The lowest of the <see cref="Values"/>.</summary>
    public float Minimum { get; private set; }

    /// <summary>The highest of the <see cref="Values"/>.</summary>
    public float Maximum { get; private set; }
    public float Range => Maximum - Minimum;

    /// <summary>The buffer of the latest samples, which starts with <see cref="MaxSamples"/> zeros. It isn't in the order of time.</summary>
    public IReadOnlyList<float> Values => _values;

    /// <summary>The root mean square.</summary>
    public float RMS => CollectedSamples == 0 ? 0 : (float)Math.Sqrt(_squaredTotal / CollectedSamples);

    /// <summary>How much the samples vary, in simplified form: the root mean square minus the average. 0 if all samples are equal.</summary>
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

    /// <summary>Returns a sample by age: 0 is the newest, 1 the one before it.</summary>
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

/// <summary>Detects whether a drag was a flick, and in which direction.</summary>
/// <param name="threshold">The minimum speed of a flick.</param>
internal sealed class Flick(float threshold, int numSamples)
{
    /// <summary>Shorter movements count as resting, and shorter average directions as having no direction.</summary>
    private const float MinMovement = 1e-5f;

    private readonly ValueSamples _speed = new(numSamples), _x = new(numSamples), _y = new(numSamples);
    private Vector2 _lastPosition;

    public float Threshold { get; set; } = threshold;

    public int SampleCount
    {
        get => _speed.MaxSamples;
        set
        {
            _speed.MaxSamples = value;
            _x.MaxSamples = value;
            _y.MaxSamples = value;
        }
    }

    public bool IsFlick => _speed.Maximum >= Threshold;
    public float GetSpeed() => _speed.Maximum;
    public int GetNumValues() => _speed.CollectedSamples;

    public void Reset(Vector2 position)
    {
        _speed.Clear();
        _x.Clear();
        _y.Clear();
        _lastPosition = position;
    }

    /// <summary>Records the position of the pointer. Must be called once per frame during a drag.</summary>
    public void MoveTo(Vector2 position, float deltaTime)
    {
        var movement = position - _lastPosition;
        var isResting = movement.LengthSquared() < MinMovement * MinMovement;
        var direction = isResting ? new Vector2(_x.Current, _y.Current) : Vector2.Normalize(movement);
        _speed.AddValue(isResting ? 0 : movement.Length() / deltaTime);
        _x.AddValue(direction.X);
        _y.AddValue(direction.Y);
        _lastPosition = position;
    }

    /// <summary>Returns the direction in degrees, clockwise from +y, so that 90 is towards +x.</summary>
    public float GetAngle()
    {
        var heading = new Vector2(_x.WeightedAverage, _y.WeightedAverage);
        if (heading.Length() < MinMovement) return 0;
        var degrees = MathF.Atan2(heading.X, heading.Y) * 180 / MathF.PI;
        return (degrees + 360) % 360;
    }

    /// <summary>Converts a point on one screen to the corresponding point on a screen of another size.</summary>
    public static Vector2 ConvertPointToSpace(
        float pointX, float pointY, float pointSpaceWidth, float pointSpaceHeight, float targetSpaceWidth, float targetSpaceHeight) =>
        new(pointX / pointSpaceWidth * targetSpaceWidth, pointY / pointSpaceHeight * targetSpaceHeight);

    /// <summary>Returns a screen's physical width and height, in the same unit as its diagonal.</summary>
    public static Vector2 PhysicalDiagonalToHeight(int pixelsWidth, int pixelsHeight, float diagonal)
    {
        var pixels = new Vector2(pixelsWidth, pixelsHeight);
        return pixels * (diagonal / pixels.Length());
    }
}

/// <summary>Measures the fraction of the total processor time that the program has used since the previous call.</summary>
internal static class CpuUsage
{
    private static long _lastCallTime = Environment.TickCount64;
    private static TimeSpan _lastProcessorTime;

    public static float GetUsage()
    {
        var now = Environment.TickCount64;
        var processorTime = Environment.CpuUsage.TotalTime;
        var usedMilliseconds = (processorTime - _lastProcessorTime).TotalMilliseconds;
        var availableMilliseconds = (now - _lastCallTime) * Environment.ProcessorCount;
        _lastCallTime = now;
        _lastProcessorTime = processorTime;
        return availableMilliseconds <= 0 ? 0 : (float)(usedMilliseconds / availableMilliseconds);
    }
}
