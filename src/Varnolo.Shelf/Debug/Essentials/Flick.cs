using System.Numerics;

namespace Varnolo.Debug.Essentials;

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
}
