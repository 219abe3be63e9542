/*
 * Holds the stone still until its stagger offset has passed, then lifts and swells it along half a
 * sine wave, with the shadow following, and finally restores the scale and position remembered at
 * the start.
 */
using System.Numerics;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>A single hop on the spot, as a hint to move the stones.</summary>
internal sealed class StoneHopAction(float staggerOffset, float hopHeight, float hopDuration, float scaleMultiplier) : StoneEntityAction
{
    private Vector2 _originalScale, _originalPosition;
    private float _elapsedTime;

    /// <summary>
    /// Negative while the stone waits. A negative offset starts the hop partway: with -.06 and a
    /// duration of .4, the swing begins at about .45.
    /// </summary>
    private float LocalTime => _elapsedTime - staggerOffset;

    public override void StartAction(StoneEntityAgent agent)
    {
        _originalScale = agent.Scale;
        _originalPosition = agent.Position;
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        if (LocalTime <= 0) return;
        // Past the end the sine would turn negative and push the stone below its spot.
        var swing = LocalTime < hopDuration ? MathF.Sin(MathF.PI * LocalTime / hopDuration) : 0;
        agent.Scale = _originalScale * (1 + swing * (scaleMultiplier - 1));
        agent.Position = _originalPosition + new Vector2(0, swing * hopHeight);
        StoneActionHelper.ShowHeightByShadow(agent, swing * hopHeight, hopHeight);
    }

    public override bool IsComplete(StoneEntityAgent agent) => LocalTime >= hopDuration;

    public override void EndAction(StoneEntityAgent agent)
    {
        agent.Scale = _originalScale;
        agent.Position = _originalPosition;
        agent.StoneSkin?.Rest();
    }
}
