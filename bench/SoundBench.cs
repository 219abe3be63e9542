using SkiaSharp;
using Stagix;
using Varnolo.Sound;

namespace Bench;

/// <summary>
/// Renders every sound as the device gets it and tells its strongest pitch, its loudness, its peak, and how
/// loud it would go on after its end. Answers 1 when one of them is wrong.
/// </summary>
static class SoundBench
{
    private const int Rate = Sound.SampleRate, Window = Rate / 25;

    // Sounds end in a short fade. What would come after it is missed when it is louder than this beside the loudest moment.
    private const double Inaudible = -18, FullScale = 0;

    private static readonly string[] Tones = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    private sealed record Measure(string Name, double Pitch, double Loudness, double Peak, double End)
    {
        public bool IsCutOff => End > Inaudible;
        public bool IsWrong => IsCutOff || Peak >= FullScale;
    }

    public static int Run()
    {
        Measure[] all = [.. Clips.Effects.AsParallel().AsOrdered().Select(Take)];
        Console.WriteLine($"{"sound",-20}{"pitch",16}{"LUFS",8}{"peak dB",9}{"cut dB",8}");
        foreach (var one in all)
            Console.WriteLine($"{one.Name,-20}{one.Pitch,8:F1} {Name(one.Pitch),-7}{one.Loudness,8:F1}{one.Peak,9:F1}{one.End,8:F1}{(one.IsCutOff ? "  is cut off" : "")}{(one.Peak >= FullScale ? "  clips" : "")}");

        (string Rule, bool Holds)[] rules =
        [
            ("the victory is some 5 dB louder than the deal", Between(LoudnessOfClip("Victory") - LoudnessOfClip("StartMatch"), 4, 7)),
            (
                "a boost and a timeout are no louder than a capture",
                Math.Max(LoudnessOfClip("Incinerate"), LoudnessOfClip("Timeout")) <= LoudnessOfClip("Capture")),
            ("three stars sound as G4, C5, E5", ((float[])[Notes.G4, Notes.C5, Notes.E5])
                .Select((note, i) => Cents(Find($"Star{i + 1}").Pitch * (.7 + (i + 1) / 3d * .8), note))
                .All(static cents => Math.Abs(cents) % 1200 is < 15 or > 1185)),
        ];
        foreach (var (rule, holds) in rules) Console.WriteLine($"{(holds ? "yes" : "NO "),-4}{rule}");
        return all.Any(static one => one.IsWrong) || rules.Any(static rule => !rule.Holds) ? 1 : 0;

        Measure Find(string name) => all.First(one => one.Name == name);
        double LoudnessOfClip(string name) => Find(name).Loudness;
    }

    /// <summary>Draws how loud the music is, a row for each version of the first landscape.</summary>
    public static void DrawMusic(string path)
    {
        const int width = 1536, height = 160;
        AudioClip[] versions = [Music.All[0], Music.Of("Dusk", isMatch: true, isBoss: false), Music.Of("Dusk", isMatch: true, isBoss: true)];
        using var surface = SKSurface.Create(new SKImageInfo(width, height * versions.Length));
        using var wave = new SKPaint { Color = new(0xFF, 0xC8, 0x50) };
        using var border = new SKPaint { Color = new(0xFF, 0xFF, 0xFF, 0x60) };
        surface.Canvas.Clear(new(0x20, 0x14, 0x48));
        for (var row = 0; row < versions.Length; row++)
        {
            var samples = versions[row].Sound.Samples;
            Console.WriteLine($"{versions[row].Name,-12}{LoudnessOf(samples),6:F1} LUFS in its loudest moment, peak {Decibels(samples.Max(MathF.Abs)):F1} dB");
            var step = samples.Length / width;
            for (var x = 0; x < width; x++)
            {
                var half = Math.Min(height / 2f, 280 * samples.AsSpan(x * step, step).ToArray().Max(MathF.Abs));
                surface.Canvas.DrawRect(x, row * height + height / 2f - half, 1, 2 * half, wave);
            }
        }
        for (var part = 1; part < 6; part++) surface.Canvas.DrawRect(part * width / 6f, 0, 1, height * versions.Length, border);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(path, data.ToArray());
    }

    private static Measure Take(AudioClip clip)
    {
        var mixer = new Mixer();
        mixer.Play(clip.Sound);
        var samples = new float[(int)(clip.Sound.Seconds * Rate)];
        mixer.Mix(samples);
        float[] whole = [.. Enumerable.Range(0, samples.Length + Window).Select(i => clip.Sound.Recipe!(i / (float)Rate))];
        var loudest = Enumerable.Range(0, samples.Length / Window).Max(i => Power(whole, i * Window));
        return new(
            clip.Name, PitchOf(samples), LoudnessOf(samples), Decibels(samples.Max(MathF.Abs)),
            10 * Math.Log10((Power(whole, samples.Length) + 1e-12) / loudest));
    }

    /// <summary>The loudest 400 ms, weighted as an ear does.</summary>
    private static double LoudnessOf(float[] samples) => Loudness(Moments(samples).Max());

    /// <summary>All of a long recording, without its pauses.</summary>
    internal static double OverallLoudness(float[] samples)
    {
        // Every tenth of a second a moment of 400 ms: first silence is left out, then what lies 10 below the rest.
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

    /// <summary>The strongest frequency, to a twentieth of a semitone.</summary>
    private static double PitchOf(float[] samples)
    {
        var best = 0d;
        var most = 0d;
        for (var pitch = 90d; pitch < 4500; pitch *= Math.Pow(2, 1 / 240d))
        {
            var turn = 2 * Math.Cos(Math.Tau * pitch / Rate);
            var one = 0d;
            var two = 0d;
            foreach (var sample in samples) (one, two) = (sample + turn * one - two, one);
            var power = one * one + two * two - turn * one * two;
            if (power > most)
            {
                best = pitch;
                most = power;
            }
        }
        return best;
    }

    private static string Name(double pitch)
    {
        var semitones = 12 * Math.Log2(pitch / Notes.C4);
        var nearest = (int)Math.Round(semitones);
        return $"{Tones[(nearest + 48) % 12]}{4 + (int)Math.Floor(nearest / 12d)}{100 * (semitones - nearest),4:+0;-0;0}";
    }

    private static double Power(float[] samples, int from) => samples.Skip(Math.Max(0, from)).Take(Window).Average(static sample => (double)sample * sample);

    private static double Cents(double pitch, double other) => 1200 * Math.Log2(pitch / other);

    private static double Decibels(double peak) => 20 * Math.Log10(peak + 1e-9);

    private static bool Between(double value, double least, double most) => value >= least && value <= most;
}
