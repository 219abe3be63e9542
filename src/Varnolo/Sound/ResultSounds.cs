using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>The sounds for the results of a match and for opening chests.</summary>
internal static class ResultSounds
{
    private const float Reverb = .35f;

    /// <summary>
    /// The sounds for the first, second and third star landing. The caller raises the pitch with each star, but not by musical intervals.
    /// The pitches here compensate for that, so that the stars sound as G, C and E.
    /// </summary>
    public static readonly AudioClip[] Stars = [BuildStar(1, 405.5f), BuildStar(2, 424.3f), BuildStar(3, 439.5f)];

    public static readonly AudioClip SpecialStar = new("SpecialStar", new(seconds: 2.4f, time =>
        .2f * Play(time, Marimba, .07f, C5, E5, G5, C6) + .16f * Play(time - .14f, Bell, .07f, E5, G5, C6, E6), Reverb)) { MusicReturnSeconds = 1.2f };

    /// <summary>The player loses a life after losing a level.</summary>
    public static readonly AudioClip LifeLost = new("LifeLost", new(seconds: 1.2f, time =>
        .2f * Play(time, Marimba, .12f, E4, C4) + .1f * Wood(time, 262), Reverb));

    /// <summary>The player reaches the next league.</summary>
    public static readonly AudioClip LeagueUp = new(
        "LeagueUp", new(seconds: 2.2f, time => .2f * Play(time, Marimba, .09f, C4, E4, G4, C5, E5) + .16f * Play(time - .36f, Bell, .06f, C5, G5, C6), Reverb))
    {
        MusicReturnSeconds = 1,
    };

    /// <summary>A chest lands on its feet.</summary>
    public static readonly AudioClip ChestLand = new(
        "ChestLand", new(seconds: .6f, time => .42f * Wood(time, 131) + .16f * Play(time - .03f, Glass, .03f, E6, G6, D6), Reverb));

    /// <summary>Stones knock against the lid from the inside.</summary>
    public static readonly AudioClip ChestShake = new(
        "ChestShake", new(seconds: .5f, time => .24f * Play(time, Wood, .07f, 196, 220, 196) + .14f * Play(time, Glass, .045f, E6, D6, G6, E6, D6), Reverb));

    public static readonly AudioClip ChestOpen = new("ChestOpen", new(seconds: 2.6f, time =>
        .44f * Wood(time, A3)
            + .2f * Air(time, .5f, 2600)
            + .2f * Play(time - .1f, Bell, .07f, C5, E5, G5, C6, E6)
            + .14f * Play(time - .1f, Marimba, .07f, C4, G4, C5), Reverb))
        {
            MusicReturnSeconds = 1.2f,
        };

    /// <summary>A card leaps out of the chest.</summary>
    public static readonly AudioClip CardRise = new(
        "CardRise", new(seconds: .5f, time => .14f * Air(time, .3f, 3400) + .1f * Wave.Glide(time, 330, 780, .2f) * Wave.Swell(time, .24f), Reverb));

    /// <summary>The card lands. Callers raise the pitch for rarer cards.</summary>
    public static readonly AudioClip CardLand = new(
        "CardLand", new(seconds: 1.3f, time => .2f * Play(time, Marimba, .05f, C5, G5) + .16f * Bell(time - .05f, C6), Reverb));

    public static readonly AudioClip CardTurn = new(
        "CardTurn", new(seconds: .6f, time => .16f * Wood(time, 392) + .18f * Play(time - .12f, Glass, .06f, E6, G6), Reverb));

    public static readonly AudioClip[] All = [.. Stars, SpecialStar, LifeLost, LeagueUp, ChestLand, ChestShake, ChestOpen, CardRise, CardLand, CardTurn];

    private static AudioClip BuildStar(int number, float pitch) =>
        new($"Star{number}", new(seconds: 1.1f, time =>
            .2f * Marimba(time, pitch) + .16f * Bell(time - .02f, pitch * 2) + .1f * Glass(time, pitch * 4), Reverb));
}
