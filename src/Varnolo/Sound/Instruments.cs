using Stagix;

namespace Varnolo.Sound;

/// <summary>What the game's sounds are played on. Each is struck at time 0 and rings out by itself.</summary>
internal static class Instruments
{
    /// <summary>A small block of wood under a soft finger: dry, gone at once.</summary>
    public static float Wood(float time, float pitch) => time < 0 ? 0
        : .62f * Wave.Glide(time, pitch * 1.3f, pitch, .016f) * Strike(time, .028f, .0025f)
        + .2f * Tone(time, pitch * 2.71f, .012f)
        + .06f * Tone(time, pitch * 4.9f, .006f)
        + .14f * Hiss(time, 2400) * Strike(time, .005f, .001f);

    /// <summary>Hollow wood: as dry, but one hears which tone it has.</summary>
    public static float Block(float time, float pitch) => time < 0 ? 0
        : .7f * Tone(time, pitch, .06f) + .22f * Tone(time, pitch * 2.71f, .018f) + .1f * Touch(time);

    /// <summary>A glass stone that touches another.</summary>
    public static float Glass(float time, float pitch) => time < 0 ? 0
        : .4f * Tone(time, pitch, .06f)
            + .2f * Tone(time, pitch * 1.004f, .05f)
            + .2f * Tone(time, pitch * 2.32f, .026f)
            + .12f * Tone(time, pitch * 4.25f, .012f)
            + .07f * Tone(time, pitch * 6.63f, .007f);

    /// <summary>A warm bar with a soft tone above it.</summary>
    public static float Marimba(float time, float pitch) => time < 0 ? 0
        : .72f * Tone(time, pitch, .14f, .004f) + .15f * Tone(time, pitch * 4, .04f) + .04f * Tone(time, pitch * 9.2f, .01f);

    /// <summary>A bell that glitters for a while.</summary>
    public static float Bell(float time, float pitch) => time < 0 ? 0
        : .3f * Tone(time, pitch, .26f)
            + .2f * Tone(time, pitch * 1.003f, .24f)
            + .2f * Tone(time, pitch * 2, .18f)
            + .1f * Tone(time, pitch * 3.01f, .1f)
            + .04f * Tone(time, pitch * 4.98f, .05f)
            + .03f * Tone(time, pitch * 7.9f, .03f)
            + .15f * Touch(time);

    /// <summary>The air that a hand stirs as it strikes. It lies above all tones, and without it they sound as through a wall.</summary>
    public static float Touch(float time) => time is < 0 or > .2f ? 0 : Hiss(time, 15000) * Strike(time, .012f, .003f);

    /// <summary>A breath of air that swells and ebbs; the higher the pitch, the brighter.</summary>
    public static float Air(float time, float seconds, float pitch) => Hiss(time, pitch) * Wave.Swell(time, seconds);

    /// <summary>Notes one after the other, each on the same instrument; 0 is a rest.</summary>
    public static float Play(float time, Func<float, float, float> instrument, float step, params ReadOnlySpan<float> pitches)
    {
        var sum = 0f;
        for (var i = 0; i < pitches.Length; i++)
            if (pitches[i] > 0 && time >= i * step) sum += instrument(time - i * step, pitches[i]);
        return sum;
    }

    private static float Tone(float time, float pitch, float half, float rise = .002f) =>
        time > half * 14 ? 0 : Wave.Sine(time, pitch) * Strike(time, half, rise);

    /// <summary>Whatever strikes is a little soft: a wave that stands there at once clicks.</summary>
    private static float Strike(float time, float half, float rise) => Wave.Ring(time, half) * Wave.Rise(time, rise);

    private static float Hiss(float time, float pitch)
    {
        // Noise that holds its value for a moment is as dull as that moment is long.
        var place = Math.Max(0, time) * pitch;
        var step = (int)place;
        return float.Lerp(Grain(step), Grain(step + 1), Wave.Rise(place - step, 1));

        // The difference of two has no rumble in it.
        static float Grain(int step) => .7f * (Wave.Noise(step) - Wave.Noise(step - 1));
    }
}
