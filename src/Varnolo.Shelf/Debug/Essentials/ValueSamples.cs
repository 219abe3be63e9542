using System.Globalization;
using System.Numerics;

namespace Varnolo.Debug.Essentials;

/// <summary>The latest values of something that is measured, and what they have in common.</summary>
internal sealed class ValueSamples
{
    private float[] _values = [];
    private int _next;
    private double _total, _squaredTotal;

    public ValueSamples(int maxSamples = 128) => MaxSamples = maxSamples;

    /// <summary>A new size begins anew.</summary>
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

    /// <summary>The newest value counts most.</summary>
    public float WeightedAverage { get; private set; }
    public float WeightScale { get; set; } = .666f;
    public float Minimum { get; private set; }
    public float Maximum { get; private set; }
    public float Range => Maximum - Minimum;

    /// <summary>In the order of their places, not of time. Places that were never filled hold 0 and count for the extremes.</summary>
    public IReadOnlyList<float> Values => _values;

    public float RMS => CollectedSamples == 0 ? 0 : (float)Math.Sqrt(_squaredTotal / CollectedSamples);

    /// <summary>How far the root mean square lies above the average.</summary>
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
        var old = _values[_next];
        _total = _total + value - old;
        _squaredTotal = _squaredTotal + (double)value * value - (double)old * old;
        _values[_next] = value;
        Current = value;
        _next = (_next + 1) % MaxSamples;
        Average = (float)(_total / CollectedSamples);
        Minimum = _values.Min();
        Maximum = _values.Max();
        WeightedAverage = Weigh();
    }

    /// <summary>0 is the newest value, 1 the one before.</summary>
    public float GetOrderedValues(int index) => _values[((_next - 1 - index) % MaxSamples + MaxSamples) % MaxSamples];

    /// <summary>How much a value differs from the one before, on average.</summary>
    public float AverageDifference() => CollectedSamples < 2 ? 0 : (GetOrderedValues(0) - GetOrderedValues(CollectedSamples - 1)) / (CollectedSamples - 1);

    public float GetTotal() => (float)_total;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"~{Average:0.00}  {Minimum:0.00} -> {Maximum:0.00}");

    private float Weigh()
    {
        var total = Current;
        var weights = 1f;
        var weight = WeightScale;
        for (var i = 1; i < CollectedSamples; i++, weight *= weight)
        {
            total += weight * GetOrderedValues(i);
            weights += weight;
        }
        return total / weights;
    }
}

/// <summary>Whether a drag was a flick, and where it went.</summary>
/// <param name="threshold">The speed from which it is one.</param>
internal sealed class Flick(float threshold, int numSamples)
{
    private readonly ValueSamples _speed = new(numSamples), _x = new(numSamples), _y = new(numSamples);
    private Vector2 _lastPosition;

    public float Threshold { get; set; } = threshold;

    public int SampleCount
    {
        get => _speed.MaxSamples;
        set => _speed.MaxSamples = _x.MaxSamples = _y.MaxSamples = value;
    }

    public bool IsFlick => _speed.Maximum >= Threshold;
    public float GetSpeed() => _speed.Maximum;
    public int GetNumValues() => _speed.CollectedSamples;

    public void Reset(Vector2 position)
    {
        SampleCount = SampleCount;
        _lastPosition = position;
    }

    /// <summary>Call it once a frame while something is dragged.</summary>
    public void MoveTo(Vector2 position, float deltaTime)
    {
        var way = _lastPosition - position;
        var isResting = way.LengthSquared() < 1e-10f;
        var direction = isResting ? new(_x.Current, _y.Current) : Vector2.Normalize(way);
        _speed.AddValue(isResting ? 0 : way.Length() / deltaTime);
        _x.AddValue(direction.X);
        _y.AddValue(direction.Y);
        _lastPosition = position;
    }

    /// <summary>Clockwise from +y: 90 is towards +x.</summary>
    public float GetAngle()
    {
        var heading = new Vector2(-_x.WeightedAverage, -_y.WeightedAverage);
        return heading.Length() < 1e-5f ? 0 : (MathF.Atan2(heading.X, heading.Y) * 180 / MathF.PI + 360) % 360;
    }

    public static Vector2 ConvertPointToSpace(
        float pointX, float pointY, float pointSpaceWidth, float pointSpaceHeight, float targetSpaceWidth, float targetSpaceHeight) =>
        new(pointX / pointSpaceWidth * targetSpaceWidth, pointY / pointSpaceHeight * targetSpaceHeight);

    /// <summary>The width and height of a screen in the unit of its diagonal.</summary>
    public static Vector2 PhysicalDiagonalToHeight(int pixelsWidth, int pixelsHeight, float diagonal) =>
        new Vector2(pixelsWidth, pixelsHeight) * (diagonal / new Vector2(pixelsWidth, pixelsHeight).Length());
}

/// <summary>The share of its processors that the program has used since it was asked last.</summary>
internal static class CpuUsage
{
    private static (long Time, TimeSpan Work) _last = (Environment.TickCount64, default);

    public static float GetUsage()
    {
        var now = (Time: Environment.TickCount64, Work: Environment.CpuUsage.TotalTime);
        var passed = (now.Time - _last.Time) * Environment.ProcessorCount;
        var usage = passed <= 0 ? 0 : (float)((now.Work - _last.Work).TotalMilliseconds / passed);
        _last = now;
        return usage;
    }
}
