using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>The little tunes that tell how the match goes: up for what is good for somebody, down for what is over.</summary>
internal static class MatchSounds
{
    public static readonly AudioClip StartMatch = new("StartMatch", new(1.2f, time => .34f * Play(time, Marimba, .11f, C4, E4, G4, C5) + .1f * Bell(time - .33f, C6)));

    public static readonly AudioClip StartRound = new("StartRound", new(.7f, time => .34f * Play(time, Marimba, .12f, G4, C5)));

    public static readonly AudioClip StartTurn = new("StartTurn", new(.3f, time => .16f * Marimba(time, E5)));

    public static readonly AudioClip EndTurn = new("EndTurn", new(.15f, time => .1f * Wood(time, 300)));

    public static readonly AudioClip EndRound = new("EndRound", new(1, time => .32f * Play(time, Marimba, .13f, E5, D5, G4)));

    public static readonly AudioClip EndMatch = new("EndMatch", new(1.4f, time => .26f * (Marimba(time, C4) + Marimba(time - .03f, E4) + Marimba(time - .06f, G4)) + .12f * Bell(time - .1f, C5)));

    public static readonly AudioClip ExtraMove = new("ExtraMove", new(.7f, time => .32f * Play(time, Marimba, .09f, C5, E5) + .1f * Bell(time - .09f, E6)));

    public static readonly AudioClip ExtraTurn = new("ExtraTurn", new(.5f, time => .24f * Play(time, Glass, .07f, E6, G6)));

    public static readonly AudioClip Capture = new("Capture", new(.9f, time => .32f * Play(time, Marimba, .08f, G4, C5, E5, G5)));

    public static readonly AudioClip Victory = new("Victory", new(2, time =>
        .3f * Play(time, Marimba, .13f, C5, E5, G5, 0, E5, C6) + .16f * Play(time, Bell, .13f, 0, 0, 0, 0, 0, C6) + .14f * Play(time, Marimba, .26f, C4, G4, C4)));

    public static readonly AudioClip Draw = new("Draw", new(.8f, time => .3f * Play(time, Marimba, .16f, D5, D5, A4)));

    public static readonly AudioClip Timeout = new("Timeout", new(.7f, time => .36f * Play(time, Marimba, .17f, A3, E3) + .16f * Wood(time, 170)));

    public static readonly AudioClip[] All =
    [
        StartMatch, StartRound, StartTurn, EndTurn, EndRound, EndMatch, ExtraMove, ExtraTurn, Capture, Victory, Draw, Timeout,
    ];
}
