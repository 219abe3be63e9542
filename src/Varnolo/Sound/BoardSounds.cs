using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>
/// The sounds of stones, pits and stores. Many of them play dozens of times per minute, so they are quiet, short and soft. Each sound adds up several
/// <see cref="Instruments"/>, multiplied by their volumes. Subtracting from the time delays an instrument.
/// </summary>
internal static class BoardSounds
{
    private const float Reverb = .35f;

    public static readonly AudioClip StoneLanding = new(
        "StoneLanding", new(seconds: .35f, time => .24f * Wood(time, G4) + .1f * Marimba(time, G4) + .035f * Glass(time, G6), Reverb));

    public static readonly AudioClip ManyStonesLanding = new("ManyStonesLanding", new(seconds: .4f, time =>
        .14f * Wood(time, G4) + .08f * Marimba(time, G4) + .1f * Glass(time, G6) + .05f * Glass(time - .014f, C7), Reverb));

    public static readonly AudioClip StoreLanding = new("StoreLanding", new(seconds: .6f, time =>
        .06f * Wood(time, G4) + .1f * Marimba(time, G4) + .17f * Glass(time, G5) + .08f * Glass(time - .012f, G6), Reverb));

    public static readonly AudioClip SowPlay = new("SowPlay", new(seconds: .4f, time => .3f * Wood(time, 330) + .1f * Air(time, .26f, 3000), Reverb));

    public static readonly AudioClip StoneLaunch = new("StoneLaunch", new(seconds: .11f, time =>
        .07f * Wave.Glide(time, 480, 830, .08f) * Wave.Swell(time, .1f)));

    // No reverb, so that there is silence between this sound and CaptureEnd, while the stones gather.
    public static readonly AudioClip CaptureStart = new("CaptureStart", new(seconds: .3f, time =>
        .12f * Wave.Glide(time, 262, 659, .3f) * Wave.Swell(time, .3f) + .08f * Air(time, .3f, 3600)));

    // Plays at the same time as the tune for the capture, and follows its notes.
    public static readonly AudioClip CaptureEnd = new("CaptureEnd", new(seconds: .9f, time =>
        .105f * Play(time, Glass, .08f, C6, E6, G6, E6) + .07f * Play(time, Marimba, .16f, C5, G5), Reverb));

    public static readonly AudioClip Incinerate = new("Incinerate", new(seconds: 1.1f, time =>
        .1f * Air(time, .9f, 2400) + .04f * Air(time, .5f, 6000) + .07f * Wave.Glide(time, 330, 110, .5f) * Wave.Swell(time, .7f), Reverb));

    public static readonly AudioClip Swap = new("Swap", new(seconds: .8f, time =>
        .1f * Wave.Glide(time, 330, 784, .24f) * Wave.Swell(time, .26f)
            + .1f * Wave.Glide(time - .16f, 784, 330, .24f) * Wave.Swell(time - .16f, .3f)
            + .06f * Air(time, .46f, 3000), Reverb));

    public static readonly AudioClip BackOne = new("BackOne", new(seconds: .55f, time =>
        .12f * Wave.Glide(time, 784, 330, .26f) * Wave.Swell(time, .3f) + .25f * Wood(time - .24f, A4), Reverb));

    public static readonly AudioClip TakeOne = new("TakeOne", new(seconds: 1, time => .22f * Marimba(time, G4) + .15f * Glass(time - .11f, E6), Reverb));

    public static readonly AudioClip EmptyBoardSide = new("EmptyBoardSide", new(seconds: 1.1f, time =>
        .32f * Play(time, Wood, .1f, 784, 659, 587, 523, 440, 392) + .1f * Play(time, Glass, .1f, 0, E6, 0, D6, 0, C6), Reverb));

    public static readonly AudioClip Hazard = new("Hazard", new(seconds: 1.2f, time =>
        .48f * Play(time, Wood, .13f, 330, 262) + .17f * Play(time, Marimba, .13f, 247, 233), Reverb));

    /// <summary>A dull knock on the wood beside the pit, for a tap that has no effect.</summary>
    public static readonly AudioClip Refusal = new("Refusal", new(seconds: .28f, time =>
        .28f * Wood(time, C4) + .1f * Wood(time - .07f, A3))) { IsRefusal = true };

    public static readonly AudioClip[] All =
    [
        StoneLanding, ManyStonesLanding, StoreLanding, SowPlay, StoneLaunch, CaptureStart, CaptureEnd, Incinerate, Swap, BackOne, TakeOne, EmptyBoardSide,
        Hazard, Refusal,
    ];
}
