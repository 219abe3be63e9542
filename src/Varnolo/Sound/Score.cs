using Stagix;
using static Varnolo.Sound.Instruments;

namespace Varnolo.Sound;

/// <summary>
/// The game's only piece of music: six parts of eight bars in C, at 90 beats per minute. Its versions only differ in lead instrument
/// and rhythm, so the game can switch between them at any point. The last notes ring on into the beginning, so that it loops seamlessly.
/// </summary>
internal static class Score
{
    private const int SamplesPerStep = 16000, SamplesPerBar = StepsInBar * SamplesPerStep;

    private const int StepsInBar = 8, StepsInBeat = 2, BarsInPhrase = 4, BarsInPart = 8, PartCount = 6;

    public const float Seconds = (float)PartCount * BarsInPart * SamplesPerBar / Stagix.Sound.SampleRate;

    // Each chord lasts a bar, and each word of the melody is a bar of eight steps. The letters c, d, e, g and a begin at C4. Capital letters are an octave
    // higher. A dot is a step without a new note.
    private static readonly Part[] Parts =
    [
        new()
        {
            Chords = "C A F G C E F G",
            Melody = "g..aC... E.D.C.a. a..Ca.g. g.....de g..aC... E.G.E.D. C..aC... D.......",
            Loudness = .9f,
        },
        new()
        {
            Chords = "C A F G F A G C",
            Melody = "g..aC.E. E.D.C.a. C..ag.e. g....... a..CD... E..DC.a. a.C.D... C.......",
            Loudness = 1,
            HasMelodyInMatch = true,
        },
        new()
        {
            Chords = "F C/E D A F C/E D G",
            Melody = "aC..E... D.C.g... aC..D... C.a.e... aC..E.G. E.D.C... D..a..C. D.......",
            Loudness = 1.1f,
        },
        new()
        {
            Chords = "C A F G C E F G",
            Melody = "........ ....e.g. ........ ....d.g. ........ ....g.a. ........ ........",
            Loudness = .85f,
            IsCalm = true,
        },
        new()
        {
            Chords = "A F C G A F D G",
            Melody = "e....... a...g... g....... d...e.g. a....... C...a... D...C... ........",
            Loudness = .95f,
        },
        new()
        {
            Chords = "C A F G F A G C",
            Melody = "g..aC.E. E.D.C.a. C..ag.e. g....... a..CD... E..DC.a. a.g.d... c.......",
            Loudness = 1.15f,
            HasMelodyInMatch = true,
        },
    ];

    private const char NoNote = '.';

    // The letters of the melody, each at its distance from C4 in semitones.
    private const string MelodyTones = "c.d.e..g.a..C.D.E..G.A";

    private const int Octave = 12;

    // The notes of each chord in semitones from C4. No chord contains a B, which would clash with the game's sound effects.
    private static readonly Dictionary<string, (int Bass, int[] Strings)> ChordTones = new()
    {
        ["C"] = (0, [-5, 0, 4]),
        ["A"] = (-3, [-5, 0, 4]),
        ["F"] = (-7, [-3, 0, 4]),
        ["G"] = (-5, [-5, 0, 2]),
        ["E"] = (4, [-5, 2, 4]),
        ["D"] = (2, [-3, 0, 2]),
        // The chord C above the bass note E
        ["C/E"] = (4, [-5, 0, 4]),
    };

    // The string of the chord that is plucked at each step of a bar, counted from 1, or 0 for none.
    private static readonly int[] Arpeggio = [0, 1, 2, 3, 0, 2, 3, 2];

    // The bells at the end of each phrase, in semitones from C4.
    private static readonly int[] Bells = [28, 31, 36];

    private const int FirstBellStep = 4;

    // The wooden knock, in semitones from C4.
    private const int KnockTone = -17;

    // How loud each step of a bar is, compared to the first.
    private static readonly float[] Accents = [1, .7f, .85f, .75f, .95f, .7f, .85f, .7f];

    private const float StringsLoudness = .009f, BassLoudness = .085f, KnockLoudness = .09f, KalimbaLoudness = .047f, BellLoudness = .016f;

    /// <summary>The instrument that plays the melody in each landscape.</summary>
    public static readonly (string Landscape, Instrument Instrument, float Loudness)[] Leads =
    [
        ("Dusk", RingingMarimba, .12f),
        ("Forest", Flute, .06f),
        ("Reef", GlassHarp, .1f),
        ("Snow", DoubleBell, .12f),
        ("Desert", Lute, .1f),
        ("Garden", MusicBox, .11f),
    ];

    /// <param name="isMatch">Leaves out the melody in four parts and plays it quietly in the others, so that the player can concentrate.</param>
    /// <param name="isBoss">Adds a bass note on every beat, and low wooden knocks.</param>
    public static float[] Render(Instrument lead, float leadLoudness, bool isMatch, bool isBoss = false)
    {
        const int barCount = PartCount * BarsInPart;
        var recording = new Recording(barCount);
        Instrument melodyInstrument = (time, pitch) => lead(time, pitch) + .25f * StrikeNoise(time);
        for (var bar = 0; bar < barCount; bar++)
        {
            var part = Parts[bar / BarsInPart];
            var barInPart = bar % BarsInPart;
            var chord = part.Chords.Split(' ')[barInPart];
            var melody = part.Melody.Split(' ')[barInPart];
            var hasMelody = !isMatch || part.HasMelodyInMatch;
            var isEndOfPhrase = bar % BarsInPhrase == BarsInPhrase - 1;
            var (bass, strings) = ChordTones[chord];
            foreach (var tone in strings) recording.AddStrings(bar, tone, StringsLoudness * part.Loudness);

            for (var step = 0; step < StepsInBar; step++)
            {
                var isOnBeat = step % StepsInBeat == 0;
                // Each note is slightly louder or quieter than it should be, as if a musician played it.
                var noteLoudness = part.Loudness * Accents[step] * (1 + .12f * Wave.Noise(bar * StepsInBar + step));

                var hasBass = isBoss ? isOnBeat : step == 0;
                if (hasBass) recording.Strike(bar, step, Bass, bass - Octave, BassLoudness * part.Loudness);

                // Every third step, so that the knocks go against the beat.
                var hasKnock = isBoss && step % 3 == 0;
                if (hasKnock) recording.Strike(bar, step, Wood, KnockTone, KnockLoudness);

                var pluckedString = Arpeggio[step];
                var isLeftOut = part.IsCalm && isOnBeat;
                if (pluckedString > 0 && !isLeftOut)
                    recording.Strike(bar, step, Kalimba, strings[pluckedString - 1] + Octave, KalimbaLoudness * noteLoudness);

                var bell = step - FirstBellStep;
                var hasBell = isEndOfPhrase && bell >= 0 && bell < Bells.Length;
                if (hasBell) recording.Strike(bar, step, Bell, Bells[bell], BellLoudness);

                var letter = melody[step];
                if (letter == NoNote || !hasMelody) continue;
                var melodyLoudness = leadLoudness * noteLoudness * (isMatch ? .5f : 1);
                recording.Strike(bar, step, melodyInstrument, MelodyTones.IndexOf(letter), melodyLoudness);
            }
        }
        return recording.Samples;
    }

    private static float RingingMarimba(float time, float pitch) => Marimba(time, pitch) + .12f * Ring(time, pitch * 2, .22f);

    private static float Flute(float time, float pitch) =>
        (Wave.Sine(time, pitch) + .25f * Wave.Sine(time, pitch * 2) + .08f * Wave.Sine(time, pitch * 3)) * Wave.Rise(time, .05f) * Wave.Ring(time, .25f);

    private static float GlassHarp(float time, float pitch) =>
        .5f * Ring(time, pitch, .35f) + .25f * Ring(time, pitch * 1.004f, .3f) + .12f * Ring(time, pitch * 2.32f, .08f);

    private static float DoubleBell(float time, float pitch) => Bell(time, pitch) + .4f * Bell(time, pitch * 2);

    private static float Lute(float time, float pitch) =>
        .6f * Ring(time, pitch, .22f)
            + .3f * Ring(time, pitch * 2, .15f)
            + .2f * Ring(time, pitch * 3, .1f)
            + .12f * Ring(time, pitch * 4, .07f)
            + .08f * Ring(time, pitch * 5, .05f);

    private static float MusicBox(float time, float pitch) =>
        .4f * Ring(time, pitch, .3f) + .4f * Ring(time, pitch * 2, .25f) + .08f * Ring(time, pitch * 6.3f, .03f);

    private static float Kalimba(float time, float pitch) => .7f * Ring(time, pitch, .16f) + .2f * Ring(time, pitch * 5.4f, .03f) + .4f * StrikeNoise(time);

    // Half of the volume comes from overtones, because small speakers can't play the bass note itself.
    private static float Bass(float time, float pitch) =>
        (.5f * Wave.Sine(time, pitch) + .4f * Wave.Sine(time, pitch * 2) + .2f * Wave.Sine(time, pitch * 3)) * Wave.Ring(time, .35f) * Wave.Rise(time, .012f);

    private static float Ring(float time, float pitch, float halfLife) => Wave.Sine(time, pitch) * Wave.Ring(time, halfLife) * Wave.Rise(time, .003f);

    private sealed record Part
    {
        public required string Chords { get; init; }
        public required string Melody { get; init; }
        public required float Loudness { get; init; }

        /// <summary>Whether the melody is played during a match, too.</summary>
        public bool HasMelodyInMatch { get; init; }

        /// <summary>Whether half of the plucked notes are left out.</summary>
        public bool IsCalm { get; init; }
    }

    /// <summary>The samples of the whole piece, to which notes are added one by one. What goes beyond the end continues at the beginning.</summary>
    private sealed class Recording(int bars)
    {
        private const float NoteSeconds = 1.8f;
        // In samples, about 8 milliseconds.
        private const int MaxDelay = 400;

        private readonly Dictionary<(Instrument Instrument, int Tone), float[]> _renderedNotes = [];

        public float[] Samples { get; } = new float[bars * SamplesPerBar];

        /// <summary>Adds a note. Each one is only rendered once, and copied to every place where it is played.</summary>
        /// <param name="tone">In semitones from C4.</param>
        public void Strike(int bar, int step, Instrument instrument, int tone, float volume)
        {
            if (!_renderedNotes.TryGetValue((instrument, tone), out var note))
            {
                note = RenderNote(instrument, Wave.Up(Notes.C4, tone));
                _renderedNotes[(instrument, tone)] = note;
            }
            // Start each note slightly early or late, as a musician would. The factor only gives notes different random numbers.
            var delay = (int)(MaxDelay * Wave.Noise(tone + step * 31 + bar));
            var start = (bar * StepsInBar + step) * SamplesPerStep + delay;
            // If the first note starts early, it begins at the end of the piece.
            if (start < 0) start += Samples.Length;
            for (var i = 0; i < note.Length; i++) Samples[(start + i) % Samples.Length] += volume * note[i];
        }

        /// <summary>Adds two slightly detuned strings, which fade in at the start of the bar and fade out in the first half of the next.</summary>
        /// <param name="tone">In semitones from C4.</param>
        public void AddStrings(int bar, int tone, float loudness)
        {
            const int length = SamplesPerBar * 3 / 2;
            var pitch = Wave.Up(Notes.C4, tone);
            for (var i = 0; i < length; i++)
            {
                var time = i / (float)Stagix.Sound.SampleRate;
                var secondsLeft = (length - i) / (float)Stagix.Sound.SampleRate;
                Samples[(bar * SamplesPerBar + i) % Samples.Length] += loudness
                    * Wave.Rise(time, .9f)
                    * Wave.Rise(secondsLeft, 1.3f)
                    * (Wave.Sine(time, pitch * .9985f) + Wave.Sine(time, pitch * 1.0015f) + .3f * Wave.Sine(time, pitch * 2));
            }
        }

        private static float[] RenderNote(Instrument instrument, float pitch)
        {
            var note = new float[(int)(NoteSeconds * Stagix.Sound.SampleRate)];
            for (var i = 0; i < note.Length; i++)
            {
                var time = i / (float)Stagix.Sound.SampleRate;
                var fadeOut = Math.Min(1, (NoteSeconds - time) * 10);
                note[i] = instrument(time, pitch) * fadeOut;
            }
            return note;
        }
    }
}
