using Stagix;

namespace Varnolo.Sound;

/// <summary>What the game's sounds are played on. Each is struck at time 0 and rings out by itself.</summary>
internal static class Instruments
{
    /// <summary>A small block of wood: dry, gone at once.</summary>
    public static float Wood(float time, float pitch) => time < 0 ? 0
        : .62f * Tone(time, pitch, .028f) + .26f * Tone(time, pitch * 2.71f, .013f) + .1f * Tone(time, pitch * 5.15f, .006f) + .09f * Wave.Noise(time) * Wave.Ring(time, .002f);

    /// <summary>A glass stone that touches another.</summary>
    public static float Glass(float time, float pitch) => time < 0 ? 0
        : .6f * Tone(time, pitch, .055f) + .24f * Tone(time, pitch * 2.32f, .034f) + .08f * Tone(time, pitch * 4.25f, .014f);

    /// <summary>A warm bar with a soft tone above it.</summary>
    public static float Marimba(float time, float pitch) => time < 0 ? 0
        : .72f * Tone(time, pitch, .16f) + .16f * Tone(time, pitch * 4, .045f) + .05f * Tone(time, pitch * 9.2f, .012f);

    /// <summary>A bell that glitters for a while.</summary>
    public static float Bell(float time, float pitch) => time < 0 ? 0
        : .5f * Tone(time, pitch, .28f) + .22f * Tone(time, pitch * 2, .2f) + .12f * Tone(time, pitch * 3.01f, .12f) + .05f * Tone(time, pitch * 4.98f, .05f);

    /// <summary>A breath of air that swells and ebbs; the higher the pitch, the brighter.</summary>
    public static float Air(float time, float seconds, float pitch)
    {
        // Noise that holds its value for a moment is as dull as that moment is long.
        var place = time * pitch;
        var (left, share) = (MathF.Floor(place), place - MathF.Floor(place));
        var noise = float.Lerp(Wave.Noise(left / Stagix.Sound.SampleRate), Wave.Noise((left + 1) / Stagix.Sound.SampleRate), share * share * (3 - 2 * share));
        return noise * Wave.Swell(time, seconds);
    }

    /// <summary>Notes one after the other, each on the same instrument.</summary>
    public static float Play(float time, Func<float, float, float> instrument, float step, params ReadOnlySpan<float> pitches)
    {
        var sum = 0f;
        for (var i = 0; i < pitches.Length; i++)
            if (pitches[i] > 0 && time >= i * step) sum += instrument(time - i * step, pitches[i]);
        return sum;
    }

    private static float Tone(float time, float pitch, float half) => time > half * 14 ? 0 : Wave.Sine(time, pitch) * Wave.Ring(time, half);
}
