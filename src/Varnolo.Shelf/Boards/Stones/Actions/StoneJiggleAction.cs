/*
 * Makes a stone shake sideways and change size in repeating cycles. StartAction has to run first,
 * because it saves the scale and position that Execute builds on and EndAction puts back. Execute
 * only adds up time and leaves the curve to Jiggle.At, which keeps no state and depends on its
 * arguments alone.
 */
using System.Numerics;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Trembles, rests and trembles again until the action is removed.</summary>
internal sealed class StoneJiggleAction(float staggerOffset, float duration, float scaleMultiplier, float jiggleIntensity) : StoneEntityAction
{
    /// <summary>
    /// Shifts the phase of the random swing, so that stones with equal timings don't move
    /// identically.
    /// </summary>
    private readonly float _randomSeed = CosmeticRandom(0, 100);
    private Vector2 _originalScale, _originalPosition;
    private float _elapsedTime;

    public override void StartAction(StoneEntityAgent agent)
    {
        _originalScale = agent.Scale;
        _originalPosition = agent.Position;
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        if (_elapsedTime < staggerOffset) return;
        var (shift, scale) = Jiggle.At(_elapsedTime - staggerOffset, duration, scaleMultiplier, jiggleIntensity, _randomSeed);
        // Starts from the saved values, not the current ones, so that offsets don't add up over
        // calls.
        agent.Scale = _originalScale * scale;
        agent.Position = _originalPosition + new Vector2(shift, 0);
    }

    public override bool IsComplete(StoneEntityAgent agent) => false;

    public override void EndAction(StoneEntityAgent agent)
    {
        agent.Scale = _originalScale;
        agent.Position = _originalPosition;
    }
}

internal static class Jiggle
{
    private const float ActiveShare = .75f;
    private const float Frequency = 4, RandomFrequency = 10, RandomVariation = .3f;
    private const float MovementScale = .05f;

    /// <summary>Returns the sideways shift and the scale of a trembling object at a given time.</summary>
    public static (float Shift, float Scale) At(float time, float duration, float scaleMultiplier, float intensity, float seed)
    {
        // With a duration of 2, this rises from 0 to 1 in 1.5 seconds. It then exceeds 1, and the
        // stone rests for 0.5 seconds.
        var progress = time % duration / duration / ActiveShare;
        if (progress is <= 0 or > 1) return (0, 1);
        // Falls from 1 to 0 (0.875 halfway), so the shift fades out without a jump before the
        // rest.
        var damping = 1 - progress * progress * progress;
        var randomSwing = RandomVariation * MathF.Sin(seed + RandomFrequency * progress);
        var regularSwing = intensity * MathF.Sin(MathF.Tau * Frequency * progress);
        var shift = damping * (randomSwing + regularSwing) * MovementScale;
        // Zero at both ends and largest halfway, where a multiplier of 1.2 gives a scale of 1.2.
        var growth = MathF.Sin(MathF.PI * progress) * (scaleMultiplier - 1);
        return (shift, 1 + growth);
    }
}
