using Stagix;
using Varnolo.Sound;

namespace Bench;

/// <summary>Measures pitch, loudness and length of samples as a listener would perceive them.</summary>
static class SoundAnalysis
{
    private const int Rate = Sound.SampleRate;

    private static readonly string[] NoteNames = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    /// <summary>The loudness of the loudest 400 ms in LUFS, weighted for human hearing.</summary>
    public static double LoudnessOf(float[] samples) => Loudness(GetWindowPowers(samples).Max());

    /// <summary>The loudness of a long recording without its pauses, in LUFS.</summary>
    public static double OverallLoudness(float[] samples)
    {
        // Measure 400 ms windows every tenth of a second. First exclude silence, then windows more than 10 dB below the average of the rest.
        double[] powers = [.. GetWindowPowers(samples).Where(static (_, i) => i % (Rate / 10) == 0).Where(static power => Loudness(power) > -70)];
        if (powers.Length == 0) return double.NegativeInfinity;
        var gate = Loudness(powers.Average()) - 10;
        return Loudness(powers.Where(power => Loudness(power) > gate).Average());
    }

    private static double Loudness(double power) => -.691 + 10 * Math.Log10(power + 1e-12);

    private static IEnumerable<double> GetWindowPowers(float[] samples)
    {
        // K-weighting: the two filters of ITU-R BS.1770 for 48 kHz.
        var weighted = Filter(Filter([.. samples.Select(static sample => (double)sample)],
            [1.53512485958697, -2.69169618940638, 1.19839281085285], [-1.69065929318241, .73248077421585]), [1, -2, 1], [-1.99004745483398, .99007225036621]);
        var window = Rate * 2 / 5;
        var sum = 0d;
        for (var i = 0; i < weighted.Length; i++)
        {
            sum += weighted[i] * weighted[i] - (i >= window ? weighted[i - window] * weighted[i - window] : 0);
            yield return sum / window;
        }
    }

    private static double[] Filter(double[] samples, double[] feedforward, double[] feedback)
    {
        var result = new double[samples.Length];
        for (var i = 0; i < samples.Length; i++)
            result[i] = feedforward[0] * samples[i]
                + (i > 0 ? feedforward[1] * samples[i - 1] - feedback[0] * result[i - 1] : 0)
                + (i > 1 ? feedforward[2] * samples[i - 2] - feedback[1] * result[i - 2] : 0);
        return result;
    }

    /// <summary>Removes the frequencies below about 350 Hz, which small loudspeakers can't reproduce.</summary>
    public static float[] OnLaptop(float[] samples) => [.. HighPass(samples, 350).Select(static sample => (float)sample)];

    /// <summary>The fraction of the samples' power above a frequency, from 0 to 1.</summary>
    public static double ShareAbove(float[] samples, double frequency) =>
        HighPass(samples, frequency).Sum(static sample => sample * sample) / samples.Sum(static sample => (double)sample * sample);

    /// <summary>Applies two high-pass filters in series. Together they have a flat passband and fall by 24 dB per octave.</summary>
    private static double[] HighPass(float[] samples, double cutoff) =>
        HighPass(HighPass([.. samples.Select(static sample => (double)sample)], cutoff, .541), cutoff, 1.307);

    private static double[] HighPass(double[] samples, double cutoff, double quality)
    {
        var angle = Math.Tau * cutoff / Rate;
        var alpha = Math.Sin(angle) / (2 * quality);
        var norm = 1 + alpha;
        var gain = (1 + Math.Cos(angle)) / norm;
        return Filter(samples, [gain / 2, -gain, gain / 2], [-2 * Math.Cos(angle) / norm, (1 - alpha) / norm]);
    }

    /// <summary>Returns the strongest frequency, to a twentieth of a semitone, after subtracting the power of earlier samples.</summary>
    public static double PitchOf(ReadOnlySpan<float> samples, ReadOnlySpan<float> earlierSamples = default)
    {
        var strongest = 0d;
        var maxPower = 0d;
        for (var pitch = 90d; pitch < 4500; pitch *= Math.Pow(2, 1 / 240d))
        {
            var power = Sensitivity(pitch) * (PowerAt(pitch, samples) - PowerAt(pitch, earlierSamples));
            if (power > maxPower)
            {
                strongest = pitch;
                maxPower = power;
            }
        }
        return strongest;
    }

    /// <summary>How sensitive the ear is to this frequency at low volume (A-weighting).</summary>
    private static double Sensitivity(double pitch)
    {
        var square = pitch * pitch;
        var numerator = square * square * 12194 * 12194;
        var denominator = (square + 20.6 * 20.6) * Math.Sqrt((square + 107.7 * 107.7) * (square + 737.9 * 737.9)) * (square + 12194 * 12194);
        return numerator / denominator * (numerator / denominator);
    }

    /// <summary>Calculates the power at a single frequency with the Goertzel algorithm.</summary>
    private static double PowerAt(double pitch, ReadOnlySpan<float> samples)
    {
        var coefficient = 2 * Math.Cos(Math.Tau * pitch / Rate);
        var previous = 0d;
        var beforePrevious = 0d;
        foreach (var sample in samples) (previous, beforePrevious) = (sample + coefficient * previous - beforePrevious, previous);
        return previous * previous + beforePrevious * beforePrevious - coefficient * previous * beforePrevious;
    }

    /// <summary>How many seconds pass until the sound stays more than 20 dB below its peak.</summary>
    public static double LengthOf(float[] samples)
    {
        const int window = Rate / 50;
        double[] powers = [.. samples.Chunk(window).Select(static part => part.Average(static sample => (double)sample * sample))];
        return (Array.FindLastIndex(powers, power => power >= powers.Max() / 100) + 1) * window / (double)Rate;
    }

    /// <summary>Returns the nearest note and the deviation from it in cents, for example "A4 +12".</summary>
    public static string Name(double pitch)
    {
        var semitones = 12 * Math.Log2(pitch / Notes.C4);
        var nearest = (int)Math.Round(semitones);
        return $"{NoteNames[(nearest + 48) % 12]}{4 + (int)Math.Floor(nearest / 12d)}{100 * (semitones - nearest),4:+0;-0;0}";
    }

    public static double Decibels(double peak) => 20 * Math.Log10(peak + 1e-9);
}
