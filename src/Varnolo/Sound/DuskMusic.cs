/*
 * Computes a seamless loop sample by sample from two tables: a melody with one entry per step and
 * a bass with one per bar. Render adds the recent melody notes to the drone for the same moment.
 */
using Stagix;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>A calm evening tune on a marimba over slow, deep tones. Its last notes ring on into its first.</summary>
internal static class DuskMusic
{
    private const float Step = .3f;
    private const int StepsInBar = 8;
    private const int RingingSteps = 5;

    // One row a bar; 0 is a rest.
    private static readonly float[] Melody =
    [
        C5, 0, G4, 0, A4, 0, E4, 0,
        G4, 0, 0, E4, D4, 0, 0, 0,
        A4, 0, C5, 0, D5, 0, C5, 0,
        A4, 0, 0, G4, 0, 0, 0, 0,
        E5, 0, D5, 0, C5, 0, A4, 0,
        G4, 0, 0, A4, C5, 0, 0, 0,
        D5, 0, C5, A4, 0, G4, 0, E4,
        D4, 0, 0, 0, C4, 0, 0, 0,
        0, 0, E4, G4, 0, 0, A4, 0,
        C5, 0, 0, 0, A4, 0, G4, 0,
        0, 0, D4, E4, 0, 0, G4, 0,
        A4, 0, 0, 0, 0, 0, 0, 0,
        C5, 0, A4, 0, G4, 0, E4, 0,
        D4, 0, E4, 0, G4, 0, 0, 0,
        A4, 0, G4, E4, 0, D4, 0, 0,
        C4, 0, 0, 0, 0, 0, 0, 0,
    ];

    /// <summary>
    /// Needs one pitch per bar: 128 melody steps / 8 = 16. Halving a pitch lowers it by an octave.
    /// </summary>
    private static readonly float[] Bass = [C3, C3, A3 / 2, A3 / 2, C3, G3 / 2, A3 / 2, G3 / 2, C3, A3 / 2, D3, A3 / 2, C3, G3 / 2, A3 / 2, C3];

    /// <summary>
    /// Must stay below the tables, because static fields are initialized in the order of the text
    /// and Melody.Length is read here.
    /// </summary>
    public static readonly AudioClip Clip = new("Dusk", new(Melody.Length * Step, Render, isSeamless: true));

    private static float Render(float time)
    {
        var step = (int)(time / Step);
        var sum = 0f;
        for (var back = 0; back < RingingSteps; back++)
        {
            // Wraps around, so at step 0 one step back is entry 127.
            var index = (step - back + Melody.Length) % Melody.Length;
            var note = Melody[index];
            // The start time uses the unwrapped step. At 1 s the step is 3, and G4 from step 2 has
            // sounded for .4 s.
            if (note > 0) sum += .13f * Instruments.Marimba(time - (step - back) * Step, note);
        }
        return sum + .07f * Drone(time);
    }

    /// <summary>A bar of one deep tone with its fifth, fading into the next.</summary>
    private static float Drone(float time)
    {
        const float bar = Step * StepsInBar;
        // The limit keeps a time that rounds up to the very end within the last bar.
        var index = Math.Min((int)(time / bar), Bass.Length - 1);
        var pitch = Bass[index];
        var loudness = Wave.Swell(time - index * bar, bar);
        return (Wave.Sine(time, pitch) + .4f * Wave.Sine(time, pitch * 1.5f) + .2f * Wave.Sine(time, pitch * 2)) * loudness;
    }
}
