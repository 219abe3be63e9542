using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>What is heard after a match and when a chest opens.</summary>
internal static class ResultSounds
{
    private const float Near = .35f;

    /// <summary>A star lands. Whoever plays it raises the pitch from star to star.</summary>
    public static readonly AudioClip Star = new("Star", new(1.1f, time => .2f * Marimba(time, G4) + .16f * Bell(time - .02f, G5) + .1f * Glass(time, G6), Near));

    public static readonly AudioClip SpecialStar = new("SpecialStar", new(2.4f, time =>
        .2f * Play(time, Marimba, .07f, C5, E5, G5, C6) + .16f * Play(time - .14f, Bell, .07f, E5, G5, C6, E6), Near));

    /// <summary>The life that a lost level costs.</summary>
    public static readonly AudioClip LifeLost = new("LifeLost", new(.8f, time => .2f * Play(time, Marimba, .12f, E4, C4) + .1f * Wood(time, 262), Near));

    public static readonly AudioClip[] All = [Star, SpecialStar, LifeLost];
}
