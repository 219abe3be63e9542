using System.Globalization;
using System.Numerics;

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
    public float Minimum { get; private set; }
    public float Maximum { get; private set; }
    public float Range => Maximum - Minimum;

    /// <summary>The samples in the order of the buffer, not of time. Unused entries are 0 and affect the minimum and maximum.</summary>
    public IReadOnlyList<float> Values => _values;

    public float RMS => CollectedSamples == 0 ? 0 : (float)Math.Sqrt(_squaredTotal / CollectedSamples);

    /// <summary>A rough measure of variation: the difference between the root mean square and the average, not the actual standard deviation.</summary>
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
        WeightedAverage = Weigh();
    }

    /// <summary>Returns a sample by age: 0 is the newest, 1 the one before it.</summary>
    public float GetOrderedValues(int index) => _values[((_next - 1 - index) % MaxSamples + MaxSamples) % MaxSamples];

    /// <summary>Returns the average change from one value to the next.</summary>
    public float AverageDifference() => CollectedSamples < 2 ? 0 : (GetOrderedValues(0) - GetOrderedValues(CollectedSamples - 1)) / (CollectedSamples - 1);

    public float GetTotal() => (float)_total;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"~{Average:0.00}  {Minimum:0.00} -> {Maximum:0.00}");

    private float Weigh()
    {
        var total = Current;
        var totalWeight = 1f;
        var weight = WeightScale;
        for (var i = 1; i < CollectedSamples; i++, weight *= weight)
        {
            total += weight * GetOrderedValues(i);
            totalWeight += weight;
        }
        return total / totalWeight;
    }
}

/// <summary>Detects whether a drag was a flick, and in which direction.</summary>
/// <param name="threshold">The minimum speed of a flick.</param>
internal sealed class Flick(float threshold, int numSamples)
{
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
        SampleCount = SampleCount;
        _lastPosition = position;
    }

    /// <summary>Records the position of the pointer. Must be called once per frame during a drag.</summary>
    public void MoveTo(Vector2 position, float deltaTime)
    {
        var movement = position - _lastPosition;
        var isResting = movement.LengthSquared() < 1e-10f;
        var direction = isResting ? new(_x.Current, _y.Current) : Vector2.Normalize(movement);
        _speed.AddValue(isResting ? 0 : movement.Length() / deltaTime);
        _x.AddValue(direction.X);
        _y.AddValue(direction.Y);
        _lastPosition = position;
    }

    /// <summary>Returns the direction in degrees, clockwise from +y, so that 90 is towards +x.</summary>
    public float GetAngle()
    {
        var heading = new Vector2(_x.WeightedAverage, _y.WeightedAverage);
        return heading.Length() < 1e-5f ? 0 : (MathF.Atan2(heading.X, heading.Y) * 180 / MathF.PI + 360) % 360;
    }

    public static Vector2 ConvertPointToSpace(
        float pointX, float pointY, float pointSpaceWidth, float pointSpaceHeight, float targetSpaceWidth, float targetSpaceHeight) =>
        new(pointX / pointSpaceWidth * targetSpaceWidth, pointY / pointSpaceHeight * targetSpaceHeight);

    /// <summary>Returns a screen's width and height in the same unit as its diagonal.</summary>
    public static Vector2 PhysicalDiagonalToHeight(int pixelsWidth, int pixelsHeight, float diagonal) =>
        new Vector2(pixelsWidth, pixelsHeight) * (diagonal / new Vector2(pixelsWidth, pixelsHeight).Length());
}

/// <summary>Measures the fraction of the total processor time that the program has used since the previous call.</summary>
internal static class CpuUsage
{
    private static (long Time, TimeSpan Work) _last = (Environment.TickCount64, default);

    public static float GetUsage()
    {
        var now = (Time: Environment.TickCount64, Work: Environment.CpuUsage.TotalTime);
        var availableMilliseconds = (now.Time - _last.Time) * Environment.ProcessorCount;
        var usage = availableMilliseconds <= 0 ? 0 : (float)((now.Work - _last.Work).TotalMilliseconds / availableMilliseconds);
        _last = now;
        return usage;
    }
}
