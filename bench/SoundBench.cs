using SkiaSharp;
using Stagix;
using Varnolo.Sound;

namespace Bench;

/// <summary>
/// Renders every sound as the device gets it and prints its strongest pitch, its loudness, its loudness on small loudspeakers, its peak,
/// and how loud it would still be after its end. Returns 1 if something is wrong.
/// </summary>
static class SoundBench
{
    private const int Rate = Sound.SampleRate, Window = Rate / 25;

    // A sound counts as cut off if it would still be louder than this after its end, in dB relative to its loudest moment. The short final fade hides that.
    private const double MaxCutOffLevel = -18, FullScale = 0;

    private sealed record Measure(string Name, double Pitch, double Loudness, double OnLaptop, double Peak, double End)
    {
        public bool IsCutOff => End > MaxCutOffLevel;
        public bool IsWrong => IsCutOff || Peak >= FullScale;
    }

    public static int Run()
    {
        Measure[] measures = [.. Clips.Effects.AsParallel().AsOrdered().Select(MeasureClip)];
        Console.WriteLine($"{"sound",-20}{"pitch",16}{"LUFS",8}{"laptop",8}{"peak dB",9}{"cut dB",8}");
        foreach (var measure in measures)
        {
            var fault = $"{(measure.IsCutOff ? "  is cut off" : "")}{(measure.Peak >= FullScale ? "  clips" : "")}";
            Console.WriteLine(
                $"{measure.Name,-20}{measure.Pitch,8:F1} {SoundAnalysis.Name(measure.Pitch),-7}"
                + $"{measure.Loudness,8:F1}{measure.OnLaptop,8:F1}{measure.Peak,9:F1}{measure.End,8:F1}{fault}");
        }

        Console.WriteLine($"{"music",-20}{"LUFS",8}{"laptop",8}{">4kHz %",8}");
        foreach (var music in Clips.Music)
        {
            var samples = music.Sound.Render();
            var loudness = SoundAnalysis.OverallLoudness(samples);
            var onLaptop = SoundAnalysis.OverallLoudness(SoundAnalysis.OnLaptop(samples));
            Console.WriteLine($"{music.Name,-20}{loudness,8:F1}{onLaptop,8:F1}{100 * SoundAnalysis.ShareAbove(samples, 4000),8:F3}");
        }

        (string Rule, bool Holds)[] rules =
        [
            (
                "a boost and a timeout are no louder than a capture",
                Math.Max(LoudnessOfClip("Incinerate"), LoudnessOfClip("Timeout")) <= LoudnessOfClip("Capture")),
            // The factor is the speed at which AnimatedStar plays the sound.
            ("three stars play G4, C5, E5", ((float[])[Notes.G4, Notes.C5, Notes.E5])
                .Select((note, i) => Cents(Find($"Star{i + 1}").Pitch * (.7 + (i + 1) / 3d * .8), note))
                .All(static cents => Math.Abs(cents) % 1200 is < 15 or > 1185)),
        ];
        foreach (var (rule, holds) in rules) Console.WriteLine($"{(holds ? "yes" : "NO "),-4}{rule}");
        return measures.Any(static one => one.IsWrong) || rules.Any(static rule => !rule.Holds) ? 1 : 0;

        Measure Find(string name) => measures.First(one => one.Name == name);
        double LoudnessOfClip(string name) => Find(name).Loudness;
    }

    /// <summary>Draws the loudness of the music, with a row for each version of the first landscape's music.</summary>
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
            var samples = versions[row].Sound.Render();
            var peak = SoundAnalysis.Decibels(samples.Max(MathF.Abs));
            Console.WriteLine($"{versions[row].Name,-12}{SoundAnalysis.LoudnessOf(samples),6:F1} LUFS at its loudest, peak {peak:F1} dB");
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

    private static Measure MeasureClip(AudioClip clip)
    {
        var mixer = new Mixer();
        mixer.Play(clip.Sound);
        var samples = new float[(int)(clip.Sound.Seconds * Rate)];
        mixer.Mix(samples);
        // What the sound would be like if it weren't cut off at its end.
        float[] continued = [.. Enumerable.Range(0, samples.Length + Window).Select(i => clip.Sound.Recipe!(i / (float)Rate))];
        var loudest = Enumerable.Range(0, samples.Length / Window).Max(i => Power(continued, i * Window));
        return new(
            clip.Name,
            SoundAnalysis.PitchOf(samples),
            SoundAnalysis.LoudnessOf(samples),
            OnLaptop: SoundAnalysis.LoudnessOf(SoundAnalysis.OnLaptop(samples)),
            Peak: SoundAnalysis.Decibels(samples.Max(MathF.Abs)),
            End: 10 * Math.Log10((Power(continued, samples.Length) + 1e-12) / loudest));
    }

    private static double Power(float[] samples, int start) => samples.Skip(Math.Max(0, start)).Take(Window).Average(static sample => (double)sample * sample);

    private static double Cents(double pitch, double other) => 1200 * Math.Log2(pitch / other);
}
