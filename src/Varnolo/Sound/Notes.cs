namespace Varnolo.Sound;

/// <summary>The pitches of the game: five tones that sound well in any order.</summary>
internal static class Notes
{
    public const float
        C3 = 130.81f, D3 = 146.83f, E3 = 164.81f, G3 = 196, A3 = 220,
        C4 = 261.63f, D4 = 293.66f, E4 = 329.63f, G4 = 392, A4 = 440,
        C5 = 523.25f, D5 = 587.33f, E5 = 659.26f, G5 = 783.99f, A5 = 880,
        C6 = 1046.5f, D6 = 1174.66f, E6 = 1318.51f, G6 = 1567.98f;
}
