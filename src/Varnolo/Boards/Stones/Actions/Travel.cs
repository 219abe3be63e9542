namespace Varnolo.Boards.Stones.Actions;

/// <summary>How far a stone has come on its way, at a steady speed.</summary>
/// <param name="length">In scene units.</param>
/// <param name="speed">In scene units a second. Without any, the stone is there at once: the match waits for it.</param>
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
