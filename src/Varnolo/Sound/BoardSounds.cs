using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>What is heard of stones, pits and stores. Many of these sound dozens of times a minute, so they are quiet, short and round.</summary>
internal static class BoardSounds
{
    public static readonly AudioClip StoneLanding = new("StoneLanding", new(.22f, time => .3f * Wood(time, 410) + .1f * Glass(time, 1240)));

    public static readonly AudioClip ManyStonesLanding = new("ManyStonesLanding", new(.3f, time => .17f * Wood(time, 360) + .2f * Glass(time, 1480) + .08f * Glass(time - .012f, 1930)));

    public static readonly AudioClip SowPlay = new("SowPlay", new(.32f, time => .34f * Wood(time, 240) + .2f * Air(time, .26f, 2600)));

    public static readonly AudioClip StoneLaunch = new("StoneLaunch", new(.09f, time => .11f * Wave.Glide(time, 480, 830, .08f) * Wave.Swell(time, .09f)));

    public static readonly AudioClip CaptureStart = new("CaptureStart", new(.42f, time =>
        .2f * Wave.Glide(time, 220, 620, .4f) * Wave.Swell(time, .42f) + .16f * Air(time, .42f, 3400)));

    public static readonly AudioClip CaptureEnd = new("CaptureEnd", new(.8f, time => .34f * Play(time, Glass, .05f, C6, E6, G6, E6, G6) + .3f * Play(time, Marimba, .1f, C5, G5)));

    public static readonly AudioClip Incinerate = new("Incinerate", new(.95f, time =>
        .26f * Air(time, .9f, 1500) + .1f * Air(time, .5f, 5200) + .14f * Wave.Glide(time, 190, 60, .5f) * Wave.Swell(time, .7f)));

    public static readonly AudioClip Swap = new("Swap", new(.5f, time =>
        .15f * Wave.Glide(time, 330, 760, .24f) * Wave.Swell(time, .26f) + .15f * Wave.Glide(time - .16f, 760, 330, .24f) * Wave.Swell(time - .16f, .3f) + .12f * Air(time, .46f, 3000)));

    public static readonly AudioClip BackOne = new("BackOne", new(.4f, time =>
        .2f * Wave.Glide(time, 720, 300, .26f) * Wave.Swell(time, .3f) + .3f * Wood(time - .24f, 330)));

    public static readonly AudioClip TakeOne = new("TakeOne", new(.5f, time => .34f * Marimba(time, G4) + .24f * Glass(time - .11f, E6)));

    public static readonly AudioClip EmptyBoardSide = new("EmptyBoardSide", new(1, time => .3f * Play(time, Wood, .1f, 620, 560, 500, 440, 390, 340) + .12f * Play(time, Glass, .1f, 0, E6, 0, D6, 0, C6)));

    public static readonly AudioClip Hazard = new("Hazard", new(.5f, time => .34f * Play(time, Wood, .11f, 190, 150) + .2f * Wave.Triangle(time, 92) * Wave.Swell(time, .36f)));

    public static readonly AudioClip[] All =
    [
        StoneLanding, ManyStonesLanding, SowPlay, StoneLaunch, CaptureStart, CaptureEnd, Incinerate, Swap, BackOne, TakeOne, EmptyBoardSide, Hazard,
    ];
}
