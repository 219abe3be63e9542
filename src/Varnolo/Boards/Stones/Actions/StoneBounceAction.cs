/*
 * Reports the landing first, then moves the stone up and down from the position where it landed,
 * deriving the shadow from the height, and rests it there once the duration has passed.
 */
using System.Numerics;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Reports the landing and bounces on the spot until the stone rests.</summary>
internal sealed class StoneBounceAction(int landingSlotIndex, bool isLastStone, StoneSpeedConfig speedConfig) : StoneEntityAction
{
    private static readonly BounceParameters Bounce = new(.12f, 2);

    private readonly float _duration = speedConfig.GetEffectiveBounceDuration();
    private Vector2 _startPosition;
    private float _elapsedTime;

    public override void StartAction(StoneEntityAgent agent)
    {
        _startPosition = agent.Position;
        agent.FireLandingEvent(landingSlotIndex, isLastStone);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        agent.Position = StoneActionHelper.ApplyBounce(_startPosition, Math.Clamp(_elapsedTime / _duration, 0, 1), Bounce);
        // The bounce only adds a vertical offset, so the difference is the height. At .06 of .12,
        // the shadow has half its strength.
        StoneActionHelper.ShowHeightByShadow(agent, agent.Position.Y - _startPosition.Y, Bounce.Height);
    }

    public override bool IsComplete(StoneEntityAgent agent) => _elapsedTime >= _duration;

    public override void EndAction(StoneEntityAgent agent)
    {
        // The last frame can leave the stone at another height, so its exact spot is restored.
        agent.Position = _startPosition;
        agent.StoneSkin?.Rest();
    }
}
