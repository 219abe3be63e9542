using Stagix;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>A calm evening tune on a marimba over slow, deep tones. Its last notes ring on into its first.</summary>
internal static class DuskMusic
{
    private const int Step = Stagix.Sound.SampleRate * 3 / 10;
    private const int StepsInBar = 8, Bar = Step * StepsInBar;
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

    private static readonly float[] Bass = [C3, C3, A3 / 2, A3 / 2, C3, G3 / 2, A3 / 2, G3 / 2, C3, A3 / 2, D3, A3 / 2, C3, G3 / 2, A3 / 2, C3];

    // In every bar: how firmly each step is struck, and which tones above the bass answer softly.
    private static readonly float[] Firmness = [1, .7f, .8f, .75f, .9f, .7f, .8f, .7f];
    private static readonly float[] Answers = [0, 0, 0, 3, 0, 0, 4, 0];

    public static readonly AudioClip Clip = new("Dusk", new((float)Melody.Length * Step / Stagix.Sound.SampleRate, Render, room: .7f, isSeamless: true));

    private static float Render(float time)
    {
        // Counted in samples: after half a minute, fractions of a second have become too coarse for a clean tone.
        var at = (int)MathF.Round(time * Stagix.Sound.SampleRate);
        var sum = 0f;
        for (var step = at / Step; step > at / Step - RingingSteps; step--) sum += Strike(step, Seconds(at - step * Step));
        for (var bar = at / Bar; bar > at / Bar - 2; bar--) sum += .03f * Drone(bar, Seconds(at - bar * Bar));
        return sum;
    }

    private static float Strike(int step, float time)
    {
        var (note, beat) = (Around(Melody, step), Around(Firmness, step));
        var answer = Around(Answers, step) * Around(Bass, (int)MathF.Floor((float)step / StepsInBar));
        return (note > 0 ? .085f * beat * Instruments.Marimba(time, note) : 0) + (answer > 0 ? .03f * Instruments.Marimba(time, answer) : 0);
    }

    /// <summary>A deep tone with its fifth. It swells for a bar and ebbs away under the next one.</summary>
    private static float Drone(int bar, float time)
    {
        var (pitch, swell) = (Around(Bass, bar), Wave.Swell(time, Seconds(2 * Bar)));
        return (Wave.Sine(time, pitch) + .4f * Wave.Sine(time, pitch * 1.5f) + .25f * Wave.Sine(time, pitch * 2)) * swell * swell;
    }

    private static float Seconds(int samples) => samples / (float)Stagix.Sound.SampleRate;

    private static float Around(float[] values, int index) => values[(index + values.Length) % values.Length];
}
