using Stagix;
using static Varnolo.Sound.Instruments;

namespace Varnolo.Sound;

/// <summary>
/// The game's only piece of music: six parts of eight bars in C, at 90 beats per minute. Its versions only differ in lead instrument
/// and rhythm, so the game can switch between them at any point. The last notes ring on into the beginning, so that it loops seamlessly.
/// </summary>
internal static class Score
{
    private const int Step = 16000, Bar = 8 * Step, Parts = 6, BarsInPart = 8;

    public const float Seconds = (float)Parts * BarsInPart * Bar / Stagix.Sound.SampleRate;

    // Each word is a bar of eight steps. The letters c, d, e, g and a begin at C4. Capital letters are an octave higher.
    private const string Melody =
        "g..aC... E.D.C.a. a..Ca.g. g.....de g..aC... E.G.E.D. C..aC... D....... " +
        "g..aC.E. E.D.C.a. C..ag.e. g....... a..CD... E..DC.a. a.C.D... C....... " +
        "aC..E... D.C.g... aC..D... C.a.e... aC..E.G. E.D.C... D..a..C. D....... " +
        "........ ....e.g. ........ ....d.g. ........ ....g.a. ........ ........ " +
        "e....... a...g... g....... d...e.g. a....... C...a... D...C... ........ " +
        "g..aC.E. E.D.C.a. C..ag.e. g....... a..CD... E..DC.a. a.g.d... c.......";

    private const string Chords = "CAFGCEFG CAFGFAGC FMDAFMDG CAFGCEFG AFCGAFDG CAFGFAGC";

    // The notes of each chord in semitones from C4: the bass, which plays an octave lower, and three strings. No chord contains
    // a B, which would clash with the game's sound effects.
    private static readonly Dictionary<char, int[]> ChordTones = new()
    {
        ['C'] = [0, -5, 0, 4], ['A'] = [-3, -5, 0, 4], ['F'] = [-7, -3, 0, 4], ['G'] = [-5, -5, 0, 2], ['E'] = [4, -5, 2, 4], ['D'] = [2, -3, 0, 2],
        ['M'] = [4, -5, 0, 4],
    };

    private static readonly int[] Arpeggio = [0, 1, 2, 3, 0, 2, 3, 2];
    private static readonly float[] StepLoudness = [1, .7f, .85f, .75f, .95f, .7f, .85f, .7f], PartLoudness = [.9f, 1, 1.1f, .85f, .95f, 1.15f];

    /// <summary>The instrument that plays the melody in each landscape.</summary>
    public static readonly (string Landscape, Func<float, float, float> Instrument, float Loudness)[] Leads =
    [
        ("Dusk", static (t, p) => Marimba(t, p) + .12f * Ring(t, p * 2, .22f), .12f),
        ("Forest", static (t, p) => (Wave.Sine(t, p) + .25f * Wave.Sine(t, p * 2) + .08f * Wave.Sine(t, p * 3)) * Wave.Rise(t, .05f) * Wave.Ring(t, .25f), .06f),
        ("Reef", static (t, p) => .5f * Ring(t, p, .35f) + .25f * Ring(t, p * 1.004f, .3f) + .12f * Ring(t, p * 2.32f, .08f), .1f),
        ("Snow", static (t, p) => Bell(t, p) + .4f * Bell(t, p * 2), .12f),
        ("Desert", static (t, p) => .6f * Ring(t, p, .22f) + .3f * Ring(t, p * 2, .15f) + .2f * Ring(t, p * 3, .1f) + .12f * Ring(t, p * 4, .07f) + .08f * Ring(t, p * 5, .05f), .1f),
        ("Garden", static (t, p) => .4f * Ring(t, p, .3f) + .4f * Ring(t, p * 2, .25f) + .08f * Ring(t, p * 6.3f, .03f), .11f),
    ];

    /// <param name="isMatch">Leaves out the melody in four parts and plays it quietly in the others, so that the player can concentrate.</param>
    /// <param name="isBoss">Adds a bass note on every beat, and low wooden knocks.</param>
    public static float[] Render(Func<float, float, float> lead, float loudness, bool isMatch, bool isBoss = false)
    {
        var melody = Melody.Split(' ');
        var chords = Chords.Replace(" ", "");
        var samples = new float[chords.Length * Bar];
        Func<float, float, float> melodyInstrument = (time, pitch) => lead(time, pitch) + .25f * StrikeNoise(time);
        Dictionary<(Func<float, float, float>, int), float[]> renderedNotes = [];
        for (var bar = 0; bar < chords.Length; bar++)
        {
            var part = bar / BarsInPart;
            var tones = ChordTones[chords[bar]];
            var partLoudness = PartLoudness[part];
            foreach (var tone in tones[1..]) AddStrings(samples, bar, Wave.Up(Notes.C4, tone), .009f * partLoudness);
            for (var step = 0; step < 8; step++)
            {
                var stepLoudness = partLoudness * StepLoudness[step] * (1 + .12f * Wave.Noise(bar * 8 + step));
                if (step == 0 || isBoss && step % 2 == 0) Strike(Bass, tones[0] - 12, .085f * partLoudness);
                if (isBoss && step % 3 == 0) Strike(Wood, -17, .09f);
                if (Arpeggio[step] > 0 && (part != 3 || step % 2 == 1)) Strike(Kalimba, tones[Arpeggio[step]] + 12, .047f * stepLoudness);
                if (bar % 4 == 3 && step is >= 4 and < 7) Strike(Bell, new[] { 28, 31, 36 }[step - 4], .016f);
                var note = "c.d.e..g.a..C.D.E..G.A".IndexOf(melody[bar][step]);
                if (melody[bar][step] != '.' && (!isMatch || part is 1 or 5)) Strike(melodyInstrument, note, loudness * stepLoudness * (isMatch ? .5f : 1));

                // Renders each note only once, and copies it to every place where it is played.
                void Strike(Func<float, float, float> instrument, int tone, float volume)
                {
                    if (!renderedNotes.TryGetValue((instrument, tone), out var sound))
                    {
                        sound = RenderNote(instrument, Wave.Up(Notes.C4, tone));
                        renderedNotes[(instrument, tone)] = sound;
                    }
                    // Start notes up to 8 ms early or late, as a musician would.
                    var start = samples.Length + (bar * 8 + step) * Step + (int)(400 * Wave.Noise(tone + step * 31 + bar));
                    for (var i = 0; i < sound.Length; i++) samples[(start + i) % samples.Length] += volume * sound[i];
                }
            }
        }
        return samples;
    }

    private static float Kalimba(float time, float pitch) => .7f * Ring(time, pitch, .16f) + .2f * Ring(time, pitch * 5.4f, .03f) + .4f * StrikeNoise(time);

    // Half of the volume comes from overtones, because small speakers can't play the bass note itself.
    private static float Bass(float time, float pitch) =>
        (.5f * Wave.Sine(time, pitch) + .4f * Wave.Sine(time, pitch * 2) + .2f * Wave.Sine(time, pitch * 3)) * Wave.Ring(time, .35f) * Wave.Rise(time, .012f);

    private static float Ring(float time, float pitch, float halfLife) => Wave.Sine(time, pitch) * Wave.Ring(time, halfLife) * Wave.Rise(time, .003f);

    private static float[] RenderNote(Func<float, float, float> instrument, float pitch)
    {
        const float seconds = 1.8f;
        var sound = new float[(int)(seconds * Stagix.Sound.SampleRate)];
        for (var i = 0; i < sound.Length; i++)
        {
            var time = i / (float)Stagix.Sound.SampleRate;
            sound[i] = instrument(time, pitch) * Math.Min(1, (seconds - time) * 10);
        }
        return sound;
    }

    // Plays two slightly detuned strings, which fade in at the start of the bar and fade out in the first half of the next.
    private static void AddStrings(float[] samples, int bar, float pitch, float loudness)
    {
        for (var i = 0; i < Bar * 3 / 2; i++)
        {
            var time = i / (float)Stagix.Sound.SampleRate;
            var secondsLeft = (Bar * 3 / 2 - i) / (float)Stagix.Sound.SampleRate;
            samples[(bar * Bar + i) % samples.Length] += loudness
                * Wave.Rise(time, .9f)
                * Wave.Rise(secondsLeft, 1.3f)
                * (Wave.Sine(time, pitch * .9985f) + Wave.Sine(time, pitch * 1.0015f) + .3f * Wave.Sine(time, pitch * 2));
        }
    }
}
