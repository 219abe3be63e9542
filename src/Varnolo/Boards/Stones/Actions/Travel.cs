namespace Varnolo.Boards.Stones.Actions;

/// <summary>A stone's progress along its path at constant speed.</summary>
/// <param name="length">In scene units.</param>
/// <param name="speed">In scene units per second. If 0, the stone arrives at once, because otherwise the match would
/// wait for it forever.</param>
internal struct Travel(float length, float speed)
{
    private float _distance;

    /// <summary>From 0 at the start to 1 at the end.</summary>
    public float Progress { get; private set; }

    public readonly bool HasArrived => Progress >= 1;

    public void Advance(float seconds)
    {
        _distance += speed * seconds;
        Progress = speed > 0 && _distance < length ? _distance / length : 1;
    }
}
