using Stagix;
using Varnolo.Sound;

namespace Bench;

/// <summary>Measures pitch, loudness and length of samples as a listener would perceive them.</summary>
static class Ear
{
    private const int Rate = Sound.SampleRate;

    private static readonly string[] Tones = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    /// <summary>The loudness of the loudest 400 ms, weighted for human hearing.</summary>
    public static double LoudnessOf(float[] samples) => Loudness(Moments(samples).Max());

    /// <summary>The loudness of a long recording, without its pauses.</summary>
    public static double OverallLoudness(float[] samples)
    {
        // Measure 400 ms windows every tenth of a second. First exclude silence, then windows more than 10 below the average of the rest.
        double[] moments = [.. Moments(samples).Where(static (_, i) => i % (Rate / 10) == 0).Where(static power => Loudness(power) > -70)];
        if (moments.Length == 0) return double.NegativeInfinity;
        var gate = Loudness(moments.Average()) - 10;
        return Loudness(moments.Where(power => Loudness(power) > gate).Average());
    }

    private static double Loudness(double power) => -.691 + 10 * Math.Log10(power + 1e-12);

    private static IEnumerable<double> Moments(float[] samples)
    {
        var heard = Filter(Filter([.. samples.Select(static sample => (double)sample)],
            [1.53512485958697, -2.69169618940638, 1.19839281085285], [-1.69065929318241, .73248077421585]), [1, -2, 1], [-1.99004745483398, .99007225036621]);
        var window = Rate * 2 / 5;
        var sum = 0d;
        for (var i = 0; i < heard.Length; i++)
        {
            sum += heard[i] * heard[i] - (i >= window ? heard[i - window] * heard[i - window] : 0);
            yield return sum / window;
        }
    }

    private static double[] Filter(double[] samples, double[] ahead, double[] back)
    {
        var result = new double[samples.Length];
        for (var i = 0; i < samples.Length; i++)
            result[i] = ahead[0] * samples[i]
                + (i > 0 ? ahead[1] * samples[i - 1] - back[0] * result[i - 1] : 0)
                + (i > 1 ? ahead[2] * samples[i - 2] - back[1] * result[i - 2] : 0);
        return result;
    }

    /// <summary>What small loudspeakers reproduce of the samples. They cut off at about 350 Hz.</summary>
    public static float[] OnLaptop(float[] samples) => [.. PassAbove(samples, 350).Select(static sample => (float)sample)];

    /// <summary>The share of the samples' power above a frequency.</summary>
    public static double ShareAbove(float[] samples, double pitch) =>
        PassAbove(samples, pitch).Sum(static sample => sample * sample) / samples.Sum(static sample => (double)sample * sample);

    /// <summary>Applies two high-pass filters in series. Together they have a flat passband and fall by 24 dB per octave.</summary>
    private static double[] PassAbove(float[] samples, double pitch) =>
        PassAbove(PassAbove([.. samples.Select(static sample => (double)sample)], pitch, .541), pitch, 1.307);

    private static double[] PassAbove(double[] samples, double pitch, double steepness)
    {
        var turn = Math.Tau * pitch / Rate;
        var width = Math.Sin(turn) / (2 * steepness);
        var whole = 1 + width;
        var middle = (1 + Math.Cos(turn)) / whole;
        return Filter(samples, [middle / 2, -middle, middle / 2], [-2 * Math.Cos(turn) / whole, (1 - width) / whole]);
    }

    /// <summary>Returns the strongest frequency, to a twentieth of a semitone, after subtracting the power of earlier samples.</summary>
    public static double PitchOf(ReadOnlySpan<float> samples, ReadOnlySpan<float> before = default)
    {
        var best = 0d;
        var most = 0d;
        for (var pitch = 90d; pitch < 4500; pitch *= Math.Pow(2, 1 / 240d))
        {
            var power = Sensitivity(pitch) * (PowerAt(pitch, samples) - PowerAt(pitch, before));
            if (power > most)
            {
                best = pitch;
                most = power;
            }
        }
        return best;
    }

    /// <summary>How sensitive the ear is to this frequency at low volume (A-weighting).</summary>
    private static double Sensitivity(double pitch)
    {
        var square = pitch * pitch;
        var above = square * square * 12194 * 12194;
        var below = (square + 20.6 * 20.6) * Math.Sqrt((square + 107.7 * 107.7) * (square + 737.9 * 737.9)) * (square + 12194 * 12194);
        return above / below * (above / below);
    }

    private static double PowerAt(double pitch, ReadOnlySpan<float> samples)
    {
        var turn = 2 * Math.Cos(Math.Tau * pitch / Rate);
        var one = 0d;
        var two = 0d;
        foreach (var sample in samples) (one, two) = (sample + turn * one - two, one);
        return one * one + two * two - turn * one * two;
    }

    /// <summary>The number of seconds until the sound stays 20 dB below its loudest moment.</summary>
    public static double LengthOf(float[] samples)
    {
        const int window = Rate / 50;
        double[] powers = [.. samples.Chunk(window).Select(static part => part.Average(static sample => (double)sample * sample))];
        return (Array.FindLastIndex(powers, power => power >= powers.Max() / 100) + 1) * window / (double)Rate;
    }

    public static string Name(double pitch)
    {
        var semitones = 12 * Math.Log2(pitch / Notes.C4);
        var nearest = (int)Math.Round(semitones);
        return $"{Tones[(nearest + 48) % 12]}{4 + (int)Math.Floor(nearest / 12d)}{100 * (semitones - nearest),4:+0;-0;0}";
    }

    public static double Decibels(double peak) => 20 * Math.Log10(peak + 1e-9);
}
