using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>
/// Short tunes for the events of a match. They rise for good events and fall when something ends. The sounds for the end of the match
/// are by far the loudest. The player's actions sound more prominent than the opponent's.
/// </summary>
internal static class MatchSounds
{
    private const float Reverb = .8f;

    /// <summary>An opponent has been found. All instruments play together.</summary>
    public static readonly AudioClip Found = new(
        "Found", new(seconds: 1.5f, time =>
            .3f * Wood(time, G4) + .13f * (Marimba(time, C4) + Marimba(time, G4) + Marimba(time, C5)) + .07f * Bell(time, C6), Reverb));

    public static readonly AudioClip StartMatch = new(
        "StartMatch", new(seconds: 1.7f, time => .087f * Play(time, Marimba, .11f, C4, E4, G4, C5) + .031f * Bell(time - .33f, C6), Reverb));

    // Starts slightly late, because it follows the sound for the end of the last round or the start of the match.
    public static readonly AudioClip StartRound = new("StartRound", new(seconds: 1.4f, time => .062f * Play(time - .19f, Marimba, .11f, G4, C5), Reverb));

    /// <summary>The player's turn begins.</summary>
    public static readonly AudioClip StartTurn = new("StartTurn", new(seconds: 1, time => .16f * Play(time, Bell, .08f, G5, C6), Reverb));

    public static readonly AudioClip EndRound = new("EndRound", new(seconds: 1.4f, time => .08f * Play(time, Marimba, .03f, G3, C4, G4), Reverb));

    public static readonly AudioClip EndMatch = new(
        "EndMatch", new(seconds: 1.8f, time => .09f * Play(time, Marimba, .03f, C4, E4, G4) + .06f * Bell(time - .1f, C5), Reverb));

    public static readonly AudioClip ExtraMove = new(
        "ExtraMove", new(seconds: 1.3f, time => .155f * Play(time, Marimba, .09f, C5, E5) + .047f * Bell(time - .09f, E6), Reverb));

    public static readonly AudioClip ExtraTurn = new("ExtraTurn", new(seconds: .8f, time => .2f * Play(time, Glass, .07f, E6, G6), Reverb));

    public static readonly AudioClip OpponentExtraMove = new("OpponentExtraMove", new(seconds: 1, time => .15f * Play(time, Marimba, .09f, E4, G4), Reverb));

    public static readonly AudioClip Capture = new("Capture", new(seconds: 1.4f, time => .115f * Play(time, Marimba, .08f, G4, C5, E5, G5), Reverb));

    public static readonly AudioClip OpponentCapture = new("OpponentCapture", new(seconds: 1.2f, time => .14f * Play(time, Marimba, .1f, C4, E4, C4), Reverb));

    public static readonly AudioClip Victory = new("Victory", new(seconds: 2.8f, time =>
        .23f * Play(time, Marimba, .13f, C5, E5, G5, 0, E5, C6)
            + .14f * Play(time, Bell, .13f, 0, 0, 0, 0, 0, C6)
            + .14f * Play(time, Marimba, .26f, C4, G4, C4), Reverb))
        {
            MusicReturnSeconds = 1.2f,
        };

    /// <summary>A falling tune that ends in a warm, consoling chord.</summary>
    public static readonly AudioClip Defeat = new("Defeat", new(seconds: 2.4f, time =>
        .17f * Play(time, Marimba, .19f, G4, E4, D4, C4) + .1f * Play(time - .57f, Marimba, .03f, C4, E4, G4), Reverb)) { MusicReturnSeconds = 2.5f };

    public static readonly AudioClip Draw = new("Draw", new(seconds: 1.3f, time => .165f * Play(time, Marimba, .16f, D5, D5, A4), Reverb));

    public static readonly AudioClip Timeout = new("Timeout", new(seconds: 1.2f, time =>
        .156f * Play(time, Marimba, .17f, G4, D4) + .096f * Wood(time, 294), Reverb));

    /// <summary>The sounds for the last five seconds of the player's turn. The first is for the last second, with the highest and fastest knocks.</summary>
    public static readonly AudioClip[] LastSeconds =
    [
        BuildSecond(1, .34f, .25f, E5, E5, E5, E5),
        BuildSecond(2, .37f, .5f, D5, D5),
        BuildSecond(3, .34f, .5f, C5, C5),
        BuildSecond(4, .3f, 1, A4),
        BuildSecond(5, .27f, 1, G4),
    ];

    public static readonly AudioClip[] All =
    [
        Found, StartMatch, StartRound, StartTurn, EndRound, EndMatch, ExtraMove, OpponentExtraMove, ExtraTurn, Capture, OpponentCapture, Victory, Defeat, Draw,
        Timeout, .. LastSeconds,
    ];

    private static AudioClip BuildSecond(int secondsLeft, float loudness, float step, params float[] knocks) =>
        new($"LastSecond{secondsLeft}", new(seconds: 1.3f, time => loudness * Play(time, Block, step, knocks)));
}
