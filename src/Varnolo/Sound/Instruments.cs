using Stagix;

namespace Varnolo.Sound;

/// <summary>Returns the sample of a note at a time after its start.</summary>
/// <param name="time">In seconds.</param>
/// <param name="pitch">In hertz.</param>
internal delegate float Instrument(float time, float pitch);

/// <summary>
/// The instruments of the game's sounds. Each is struck at time 0 and fades by itself. Times are in seconds and pitches in hertz. A sound adds up
/// its instruments, each multiplied by its volume.
/// </summary>
internal static class Instruments
{
    /// <summary>A small wooden block, tapped softly: dry and very short.</summary>
    public static float Wood(float time, float pitch) => time < 0 ? 0
        : .62f * Wave.Glide(time, pitch * 1.3f, pitch, .016f) * Strike(time, .028f, .0025f)
        + .2f * Tone(time, pitch * 2.71f, .012f)
        + .06f * Tone(time, pitch * 4.9f, .006f)
        + .14f * Hiss(time, 2400) * Strike(time, .005f, .001f);

    /// <summary>A hollow wooden block: dry and short, with a clear pitch.</summary>
    public static float Block(float time, float pitch) => time < 0 ? 0
        : .7f * Tone(time, pitch, .06f) + .22f * Tone(time, pitch * 2.71f, .018f) + .1f * StrikeNoise(time);

    /// <summary>A glass stone touching another one.</summary>
    public static float Glass(float time, float pitch) => time < 0 ? 0
        : .4f * Tone(time, pitch, .06f)
            + .2f * Tone(time, pitch * 1.004f, .05f)
            + .2f * Tone(time, pitch * 2.32f, .026f)
            + .12f * Tone(time, pitch * 4.25f, .012f)
            + .07f * Tone(time, pitch * 6.63f, .007f);

    /// <summary>A warm wooden bar with a soft overtone.</summary>
    public static float Marimba(float time, float pitch) => time < 0 ? 0
        : .72f * Tone(time, pitch, .14f, .004f) + .15f * Tone(time, pitch * 4, .04f) + .04f * Tone(time, pitch * 9.2f, .01f);

    /// <summary>A bright bell with a long ring.</summary>
    public static float Bell(float time, float pitch) => time < 0 ? 0
        : .3f * Tone(time, pitch, .26f)
            + .2f * Tone(time, pitch * 1.003f, .24f)
            + .2f * Tone(time, pitch * 2, .18f)
            + .1f * Tone(time, pitch * 3.01f, .1f)
            + .04f * Tone(time, pitch * 4.98f, .05f)
            + .03f * Tone(time, pitch * 7.9f, .03f)
            + .15f * StrikeNoise(time);

    /// <summary>The noise of the stroke. It is higher than any tone, and makes the instruments sound less muffled.</summary>
    public static float StrikeNoise(float time) => time is < 0 or > .2f ? 0 : Hiss(time, 15000) * Strike(time, .012f, .003f);

    /// <summary>A rush of air that swells and fades. A higher pitch makes it brighter.</summary>
    public static float Air(float time, float seconds, float pitch) => Hiss(time, pitch) * Wave.Swell(time, seconds);

    /// <summary>Plays notes one after another on the same instrument. A pitch of 0 is a rest.</summary>
    /// <param name="step">The time from one note to the next.</param>
    public static float Play(float time, Instrument instrument, float step, params ReadOnlySpan<float> pitches)
    {
        var sum = 0f;
        for (var i = 0; i < pitches.Length; i++)
            if (pitches[i] > 0 && time >= i * step) sum += instrument(time - i * step, pitches[i]);
        return sum;
    }

    private static float Tone(float time, float pitch, float halfLife, float rise = .002f) =>
        time > halfLife * 14 ? 0 : Wave.Sine(time, pitch) * Strike(time, halfLife, rise);

    /// <summary>The volume of a stroke over time. It starts softly, because an abrupt start would click.</summary>
    private static float Strike(float time, float halfLife, float rise) => Wave.Ring(time, halfLife) * Wave.Rise(time, rise);

    private static float Hiss(float time, float pitch)
    {
        // The pitch is the number of random values per second. Fewer values make the noise sound duller.
        var position = Math.Max(0, time) * pitch;
        var step = (int)position;
        return float.Lerp(Grain(step), Grain(step + 1), Wave.Rise(position - step, 1));

        // Subtracting the previous value removes low rumble.
        static float Grain(int step) => .7f * (Wave.Noise(step) - Wave.Noise(step - 1));
    }
}
