namespace Varnolo.Sound;

/// <summary>The pitches that the game uses: a pentatonic scale, whose tones sound good in any order.</summary>
internal static class Notes
{
    /// <summary>The starting notes for <see cref="Climb"/>, as steps of the scale above C.</summary>
    public const int C = 0, G = 3;

    private const int StepsInOctave = 5;

    // The steps of the scale in semitones from C.
    private static readonly int[] Scale = [0, 2, 4, 7, 9];

    /// <summary>Returns the factor that raises the pitch by a number of steps on the scale, starting at C or G.</summary>
    public static float Climb(int steps, int from = C)
    {
        var octaves = (steps + from) / StepsInOctave;
        var semitones = Scale[(steps + from) % StepsInOctave] + 12 * octaves - Scale[from];
        return MathF.Pow(2, semitones / 12f);
    }

    /// <summary>Like <see cref="Climb"/>, but for progress from 0 to 1, which raises the pitch by up to an octave.</summary>
    public static float ClimbTo(float progress) => Climb((int)(Math.Clamp(progress, 0, 1) * StepsInOctave));

    public const float
        C3 = 130.81f, D3 = 146.83f, E3 = 164.81f, G3 = 196, A3 = 220,
        C4 = 261.63f, D4 = 293.66f, E4 = 329.63f, G4 = 392, A4 = 440,
        C5 = 523.25f, D5 = 587.33f, E5 = 659.26f, G5 = 783.99f, A5 = 880,
        C6 = 1046.5f, D6 = 1174.66f, E6 = 1318.51f, G6 = 1567.98f, C7 = 2093;
}
