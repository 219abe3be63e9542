using System.Numerics;
using Varnolo.Core.Utilities;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>A wobble along the path that fades out before the arrival.</summary>
public readonly record struct NoiseParameters(float AmplitudeX, float AmplitudeY, float FrequencyX, float FrequencyY, float Seed)
{
    public static NoiseParameters WithAmplitude(float amplitude, float frequencyX = 3, float frequencyY = 2.5f) =>
        new(amplitude, amplitude, frequencyX, frequencyY, CosmeticRandom(0, 100));
}

/// <param name="SkewFactor">If positive, the stone rises sooner and falls later than on an even arc.</param>
/// <param name="WobbleAmount">The size of an additional oscillation, as a fraction of the height.</param>
internal readonly record struct ArcParameters(float Height, float SkewFactor = 0, float WobbleAmount = 0);

internal readonly record struct BounceParameters(float Height, float Frequency);

/// <summary>The shapes of the stones' paths. Progress goes from 0 at the start to 1 at the end.</summary>
internal static class StoneActionHelper
{
    /// <summary>The share of the path in which a wobble fades in or out.</summary>
    private const float FadeShare = .1f;

    /// <summary>Shifts the vertical noise against the horizontal one, as a fraction of an oscillation.</summary>
    private const float NoiseShiftY = .4f;

    /// <summary>The wobble's initial phase, and how much the phase increases along the whole path, in radians.</summary>
    private const float WobblePhase = .7f * MathF.PI, WobbleFrequency = 6;

    /// <summary>The scale of a stone in the air, and how much lower its shadow is drawn, in scene units.</summary>
    private const float FlightScale = 1.12f, FlightShadow = .15f;

    public static Vector2 ApplyNoise(Vector2 position, float progress, in NoiseParameters noise)
    {
        if (noise.AmplitudeX == 0 && noise.AmplitudeY == 0) return position;
        var phaseX = MathF.Tau * (noise.Seed + noise.FrequencyX * progress);
        var phaseY = MathF.Tau * (noise.Seed + noise.FrequencyY * progress + NoiseShiftY);
        var offset = new Vector2(noise.AmplitudeX * MathF.Sin(phaseX), noise.AmplitudeY * MathF.Cos(phaseY));
        return position + FadeOut(progress) * offset;
    }

    public static Vector2 ApplyArc(Vector2 start, Vector2 target, float progress, in ArcParameters arc)
    {
        var straight = Vector2.Lerp(start, target, Math.Clamp(progress, 0, 1));
        if (arc.Height == 0) return straight;

        var lift = MathF.Sin(MathF.PI * Skew(progress, arc.SkewFactor)) * arc.Height;
        if (arc.WobbleAmount > 0)
        {
            var wobble = MathF.Sin(WobblePhase + WobbleFrequency * progress) * arc.WobbleAmount * arc.Height;
            var fadeIn = Math.Min(1, progress / FadeShare);
            lift += wobble * fadeIn * FadeOut(progress);
        }
        return straight + new Vector2(0, lift);
    }

    /// <summary>Moves the progress towards the middle of the path, most of all a quarter before and after it.</summary>
    private static float Skew(float progress, float factor)
    {
        if (progress is <= 0 or >= 1) return progress;
        var distanceFromMiddle = progress - .5f;
        // Negative in the first half and positive in the second, and 0 at the start, in the middle and at the end.
        var shift = 4 * progress * (1 - progress) * distanceFromMiddle * factor;
        return Math.Clamp(progress - shift, 0, 1);
    }

    public static Vector2 ApplyBounce(Vector2 ground, float progress, in BounceParameters bounce) =>
        ground + new Vector2(0, bounce.Height * Math.Clamp(Mathfx.Bounce(progress, bounce.Frequency), 0, 1));

    /// <summary>Moves the shadow away from a rising stone and fades it.</summary>
    /// <param name="maxHeight">The height at which the shadow is faintest.</param>
    public static void ShowHeightByShadow(StoneEntityAgent agent, float height, float maxHeight)
    {
        agent.StoneSkin?.SetShadowAlpha(1 - Math.Clamp(height / maxHeight, 0, 1));
        agent.StoneSkin?.OffsetShadowPosition(height);
    }

    /// <summary>Lifts the stone towards the viewer: it gets larger, and its shadow moves further away.</summary>
    /// <param name="height">From 0 on the board to 1 in the air.</param>
    public static void ShowHeightBySizeAndShadow(StoneEntityAgent agent, float height)
    {
        agent.Scale = new(1 + (FlightScale - 1) * height);
        agent.StoneSkin?.SetShadowAlpha(1 - height);
        agent.StoneSkin?.OffsetShadowPosition(FlightShadow * height);
    }

    private static float FadeOut(float progress) => progress > 1 - FadeShare ? Math.Max(0, (1 - progress) / FadeShare) : 1;
}
