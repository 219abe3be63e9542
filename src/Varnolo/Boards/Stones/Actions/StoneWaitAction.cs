/*
 * Sways a stone on two sine waves around the place where it was when the action started, until the
 * duration has passed, and then puts it back exactly there.
 */
using System.Numerics;
using Varnolo.Core.Utilities;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Hovers in the air, glowing.</summary>
internal sealed class StoneWaitAction(float duration) : StoneEntityAction
{
    private const float HoverAmplitude = .05f, HoverFrequency = 2;
    private const float DriftAmplitude = .02f, DriftFrequency = .7f;

    // The hovering fades in and out. Otherwise, the stone would jump at the start and end.
    private const float FadeSeconds = .15f;

    /// <summary>
    /// A random phase keeps stones that wait at the same time from swaying in step.
    /// </summary>
    private readonly float _phaseOffset = CoreU.CosmeticRandom(0, MathF.Tau);
    private Vector2 _basePosition;
    private float _elapsedTime;

    public override void StartAction(StoneEntityAgent agent)
    {
        _basePosition = agent.Position;
        agent.StoneSkin?.DisableShadow();
        agent.StoneSkin?.SetCaptureGlowAlpha(1);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        // The shorter of the time passed and the time left sets the strength. With a duration of
        // 1, it's .5 after .075 seconds, 1 from .15 to .85, and 0 at the end. A wait under .3
        // seconds never reaches full strength.
        var strength = Math.Clamp(Math.Min(_elapsedTime, duration - _elapsedTime) / FadeSeconds, 0, 1);
        agent.Position = _basePosition + strength * new Vector2(
            DriftAmplitude * MathF.Sin(_phaseOffset + _elapsedTime * DriftFrequency),
            HoverAmplitude * MathF.Sin(_phaseOffset + _elapsedTime * HoverFrequency));
    }

    public override bool IsComplete(StoneEntityAgent agent) => _elapsedTime >= duration;

    public override void EndAction(StoneEntityAgent agent) => agent.Position = _basePosition;
}
