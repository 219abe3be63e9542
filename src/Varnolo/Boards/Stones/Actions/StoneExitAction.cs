using System.Numerics;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Removes the stone from the board in one movement. Its slot has already released it.</summary>
/// <param name="delay">In seconds.</param>
/// <param name="duration">In seconds.</param>
public abstract class StoneExitAction(float delay, float duration) : StoneEntityAction
{
    private Vector2 _start;
    private float _time;

    public sealed override void StartAction(StoneEntityAgent agent)
    {
        _start = agent.Position;
        _time = -delay;
        agent.StoneSkin?.DisableShadow();
    }

    public sealed override void Execute(StoneEntityAgent agent)
    {
        _time += agent.DeltaTime;
        var (position, scale) = Move(_start, progress: Math.Clamp(_time / duration, 0, 1));
        agent.Position = position;
        agent.Scale = new(scale);
    }

    public sealed override bool IsComplete(StoneEntityAgent agent) => _time >= duration;

    public override void EndAction(StoneEntityAgent agent) => agent.FlagForRelease = true;

    /// <summary>Returns the stone's position and scale at a given point in the movement.</summary>
    /// <param name="progress">From 0 to 1.</param>
    protected abstract (Vector2 Position, float Scale) Move(Vector2 start, float progress);
}

/// <summary>Removes a stone at the end of a round: it rises and shrinks to nothing.</summary>
/// <param name="delay">The delay of the stone's row, in seconds.</param>
internal sealed class StoneLeaveAction(float delay) : StoneExitAction(delay, Seconds)
{
    public const float Seconds = .17f;

    private const float Rise = .7f;

    protected override (Vector2 Position, float Scale) Move(Vector2 start, float progress) =>
        (start + new Vector2(0, Rise * progress * progress), 1 - progress * progress);
}

/// <summary>Makes the stone fly to a target that absorbs it.</summary>
/// <param name="delay">In seconds.</param>
public sealed class StoneAbsorbAction(Vector2 target, float delay) : StoneExitAction(delay, Seconds)
{
    private const float Seconds = .45f, Height = 1.6f, EndScale = .35f;

    protected override (Vector2 Position, float Scale) Move(Vector2 start, float progress)
    {
        var lift = new Vector2(0, Height * MathF.Sin(progress * MathF.PI));
        var position = Vector2.Lerp(start, target, progress * progress) + lift;
        return (position, float.Lerp(1, EndScale, progress));
    }
}

/// <summary>Makes the stone fly straight to the point where it collides with another one, and disappear there.</summary>
/// <param name="delay">In seconds.</param>
internal sealed class StoneCollideAction(Vector2 collisionPoint, float delay) : StoneExitAction(delay, Seconds)
{
    private const float Seconds = .4f;

    public required Action Collided { get; init; }

    public override void EndAction(StoneEntityAgent agent)
    {
        base.EndAction(agent);
        Collided();
    }

    protected override (Vector2 Position, float Scale) Move(Vector2 start, float progress) => (Vector2.Lerp(start, collisionPoint, progress * progress), 1);
}
